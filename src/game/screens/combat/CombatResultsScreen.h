#pragma once

#include "game/combat/model/CombatScreenParams.h"
#include "game/screens/BaseScreen.h"
#include "game/ui/GameImage.h"
#include "game/ui/cards/Card3D.h"
#include "game/ui/text/GameTextField.h"

namespace game::screens {

/// How a duel ended and what it brought. A tap anywhere leads on.
class BaseResultsScreen : public BaseScreen {
public:
    using Params = combat::CombatResultsScreenParams;

    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;
    void show(platform::Callback<void()> callback) override;

protected:
    BaseResultsScreen();
    void createChildren() override;
    void completeShow() override;

    virtual void goOn() = 0;
    /// Before the cards; by now the end of the duel is known.
    virtual void addPlaceholders(toolkit::Group& /*row*/) {}
    const proto::combat::GameOverEvent& gameOver() const { return _gameOver; }
    void setBottomText(const std::string& key) { _bottomText->setTextKey(key); }

private:
    void showRewards();

    proto::combat::GameOverEvent _gameOver;
    std::shared_ptr<toolkit::SimpleGroup> _light;
    std::shared_ptr<ui::GameImage> _title;
    std::shared_ptr<toolkit::Group> _rewards;
    std::shared_ptr<toolkit::Group> _rewardsRow;
    std::vector<std::shared_ptr<ui::Card3D>> _cards; ///< In the order in which they are turned up.
    std::shared_ptr<ui::GameTextField> _bottomText;
};

/// After a duel between players: on to the ratings, if they have moved, and to the race, if there is one.
class CombatResultsScreen : public BaseResultsScreen {
public:
    static constexpr const char* NAME = ScreenNames::COMBAT_RESULTS;

protected:
    CombatResultsScreen() = default;
    void initInstance() override;
    void goOn() override;
    void addPlaceholders(toolkit::Group& row) override;

private:
    void handleMiniRatings();

    std::shared_ptr<bool> _isRaceNext; ///< Asked when this screen has gone already.
};

} // namespace game::screens
