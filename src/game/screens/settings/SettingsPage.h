#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

/// What the pages of the settings have in common: a plate, and on it a column with a title.
class SettingsPage : public toolkit::SimpleGroup {
protected:
    explicit SettingsPage(std::string titleKey) : _titleKey(std::move(titleKey)) {}
    void createChildren() override;

    std::shared_ptr<toolkit::VerticalGroup> column;

private:
    std::string _titleKey;
};

} // namespace game::screens
