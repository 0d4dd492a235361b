#pragma once

#include "game/animation/AnimationContainer.h"
#include "game/screens/BaseScreen.h"
#include "game/screens/combat/FindOpponentAnimation.h"
#include "game/screens/combat/MatcherHintsView.h"
#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"

namespace game::combat {
struct CombatUserData;
}

namespace game::screens {

/// What the player sees while an opponent is being found: himself on the scale of ratings, the search, and then who has
/// come. It shows the state of the combat and drives nothing by itself.
class PvpMatcherScreen : public BaseScreen {
public:
    static constexpr const char* NAME = ScreenNames::PVP_MATCHER;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    void prepareForShow() override;
    bool handleBackButton() override;

protected:
    PvpMatcherScreen();
    void createChildren() override;

private:
    void addAvatars();
    std::shared_ptr<toolkit::SimpleGroup> addMark(bool isLeft);
    void addOwnMarker();
    void addOpponentMarker();
    void addNoOpponentMessage();

    void showState();
    void showOpponent(const combat::CombatUserData& opponent);
    void updateTimer();

    // By itself, for whoever wants to look.
    void demonstrateSearch();
    void demonstrateOpponent();

    std::shared_ptr<toolkit::SmartImage> _opponentAvatar;
    std::shared_ptr<toolkit::SimpleGroup> _timerPlate;
    std::shared_ptr<ui::GameTextField> _timer;
    std::shared_ptr<animation::AnimationContainer> _clash;
    std::shared_ptr<ui::GameImage> _versus;
    std::shared_ptr<ui::GameTextField> _rating;

    std::shared_ptr<toolkit::SimpleGroup> _opponentMarker;
    std::shared_ptr<toolkit::TintImage> _opponentMarkerIcon;
    std::shared_ptr<FindOpponentAnimation> _search;
    std::shared_ptr<MatcherHintsView> _hints;
    std::shared_ptr<toolkit::Group> _noOpponent;
};

} // namespace game::screens
