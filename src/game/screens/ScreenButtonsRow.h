#pragma once

#include "game/screens/ScreenTabButton.h"
#include "toolkit/component/groups/HorizontalGroup.h"

#include <map>

namespace game::screens {

/// One of the buttons is active.
class ScreenButtonsRow : public toolkit::HorizontalGroup {
public:
    /// The player has picked another tab; with its name (std::string).
    static constexpr std::string_view CHANGE = "change";

    std::shared_ptr<ScreenTabButton> addButton(const std::string& tabName, const std::string& textKey);
    void setActiveTabByName(const std::string& tabName);

protected:
    ScreenButtonsRow() = default;
    void initInstance() override;

private:
    void handleTriggered(const std::string& tabName);

    std::map<std::string, std::shared_ptr<ScreenTabButton>> _buttons;
    std::string _activeTab;
};

} // namespace game::screens
