#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/progress/HScaleProgressBar.h"

namespace game::screens {

/// Who plays: nick, level and how far it is to the next one.
class IndexUserInfo : public toolkit::SimpleGroup {
protected:
    IndexUserInfo() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void updateNick();
    void updateLevelAndExperience();

    std::shared_ptr<ui::AutoFitTextField> _nickTextField;
    std::shared_ptr<ui::GameTextField> _levelTextField;
    std::shared_ptr<toolkit::HScaleProgressBar> _experienceProgressBar;
};

} // namespace game::screens
