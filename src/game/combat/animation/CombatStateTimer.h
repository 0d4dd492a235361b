#pragma once

#include "corelib/ServerTime.h"
#include "game/animation/AnimationManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::combat {

/// The seconds that are left for a move, and a waiting sign between the moves. Hangs below its origin and takes no
/// room.
class CombatStateTimer : public toolkit::SmartDisplayObjectContainer {
public:
    /// Time to show the player a move: once a turn of his, some seconds after its beginning.
    static constexpr std::string_view LITTLE_TIME_LEFT = "littleTimeLeft";

    void setActiveState(bool leftPlayerTurn, const corelib::CountdownData& timeLeft);
    void setInactiveState();
    void hide();

protected:
    CombatStateTimer() = default;
    void initInstance() override;
    void createChildren() override;
    void destroy() override;

private:
    void applyAnimation(const animation::AnimationPtr& animation);
    void showWaiting();
    void showTime();
    void stopTime();

    std::shared_ptr<ui::GameImage> _plate;
    std::shared_ptr<ui::GameTextField> _timeText;
    animation::AnimationPtr _waitingAnimation;
    bool _isActive = true;
    corelib::CountdownData _timeLeft;
    int _hintSecond = 0; ///< At which a move is shown; 0: never (again) in this turn.
    int _shownSeconds = -1;
    bool _isSounding = false;
};

} // namespace game::combat
