#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// What the pages of the settings have in common: a plate with an emblem, and on it a column with a title.
class SettingsPage : public toolkit::SimpleGroup {
protected:
    SettingsPage(std::string titleKey, std::string emblemKey)
        : _titleKey(std::move(titleKey)), _emblemKey(std::move(emblemKey)) {}
    void createChildren() override;

    std::shared_ptr<toolkit::VerticalGroup> column;

private:
    std::string _titleKey;
    std::string _emblemKey;
};

} // namespace game::screens
