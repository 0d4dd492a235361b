#pragma once

#include "game/screens/BaseScreen.h"
#include "game/screens/tournament/PlaceRewardsList.h"
#include "game/screens/tournament/PlacesList.h"
#include "game/ui/text/BottomTextPanel.h"

namespace game::screens {

/// The race of these days: who leads, what the places bring, and how long it lasts. Without one, or without the player,
/// it tells what is missing.
class MiniRatingsScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::MINI_RATINGS;

    void prepareForShow() override;
    void hide(platform::Callback<void()> callback) override;

protected:
    MiniRatingsScreen();
    void createChildren() override;
    void initInstance() override;
    void destroy() override;

private:
    static constexpr int UPDATE_INTERVAL = 10;

    void addInfo();
    void addRace();
    void handleMiniRatings();
    void askAgain();
    void showRace();
    void updateTime();

    std::shared_ptr<toolkit::SimpleGroup> _shade;
    std::shared_ptr<toolkit::SimpleGroup> _info;
    std::shared_ptr<ui::GameTextField> _infoText;
    std::shared_ptr<toolkit::VerticalGroup> _race;
    std::shared_ptr<PlacesList> _places;
    std::shared_ptr<PlaceRewardsList> _rewards;
    std::shared_ptr<ui::GameTextField> _time;
    bool _isLookedAt = false;
};

} // namespace game::screens
