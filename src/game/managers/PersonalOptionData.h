#pragma once

#include "corelib/ServerTime.h"
#include "game/dictionary/DictionariesManager.h"

#include <optional>
#include <vector>

namespace game::managers {

/// A payment option that the server offers to this one player.
class PersonalOptionData {
public:
    PersonalOptionData(int optionId, std::optional<corelib::CountdownData> countdown)
        : _optionId(optionId), _countdown(countdown) {}

    int optionId() const { return _optionId; }
    /// None: it stays.
    const std::optional<corelib::CountdownData>& countdown() const { return _countdown; }
    bool isOver() const { return _countdown && _countdown->countdown() == 0; }
    auto getPaymentOption() const { return dic().getPaymentOption(_optionId); }
    int sortOrder() const;

private:
    int _optionId;
    std::optional<corelib::CountdownData> _countdown;
};

/// Personal offers that are shown together.
class PersonalOptionGroupData {
public:
    PersonalOptionGroupData(int groupId, std::vector<PersonalOptionData> options)
        : _groupId(groupId), _options(std::move(options)) {}

    /// Of options in their order; the groups come in that of their first options.
    static std::vector<PersonalOptionGroupData> findIn(const std::vector<PersonalOptionData>& options);

    int groupId() const { return _groupId; }
    const std::vector<PersonalOptionData>& options() const { return _options; }
    int sortOrder() const { return _options.empty() ? 0 : _options.front().sortOrder(); }

private:
    int _groupId;
    std::vector<PersonalOptionData> _options;
};

} // namespace game::managers
