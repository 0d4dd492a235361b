#pragma once

#include "game/managers/TournamentManager.h"
#include "game/ui/RecordImage.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// The tournament itself: its picture and name, how long it runs or when it begins, and the way in.
class TournamentInfoView : public toolkit::SimpleGroup {
protected:
    TournamentInfoView() = default;
    void createChildren() override;
    void initInstance() override;

private:
    void update();
    void updateTime();
    void play(platform::Event& event);

    std::shared_ptr<ui::RecordImage> _picture;
    std::shared_ptr<ui::GameTextField> _title;
    std::shared_ptr<ui::GameTextField> _time;
    std::shared_ptr<toolkit::HorizontalGroup> _series;
    std::shared_ptr<ui::GameTextField> _wins;
    std::shared_ptr<ui::GreenPriceButton> _playButton;
};

} // namespace game::screens
