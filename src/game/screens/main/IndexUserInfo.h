#pragma once

#include "game/ui/RecordImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/progress/HScaleProgressBar.h"

namespace game::screens {

/// Who plays: league, nick, level and rating, and how far it is to the next of each.
class IndexUserInfo : public toolkit::SimpleGroup {
protected:
    IndexUserInfo() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void addLeague(toolkit::Group& row);
    void addLevel(toolkit::Group& column);
    void addRating(toolkit::Group& column);

    void updateLeague();
    void updateNick();
    void updateLevelAndExperience();
    void updateRating();

    std::shared_ptr<ui::RecordImage> _leagueIcon;
    std::shared_ptr<ui::AutoFitTextField> _nickTextField;
    std::shared_ptr<toolkit::SimpleGroup> _levelContainer;
    std::shared_ptr<ui::GameTextField> _levelTextField;
    std::shared_ptr<toolkit::HScaleProgressBar> _experienceProgressBar;
    std::shared_ptr<ui::GameTextField> _ratingTextField;
};

} // namespace game::screens
