#pragma once

#include "game/animation/AnimationManager.h"
#include "platform/Timer.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"
#include "toolkit/stage/StageSizeProcessor.h"

namespace game::ui {

/// Keeps all touches from what lies below while the game waits. When that takes longer than a moment, something turns
/// in the middle of the stage.
class WaitingScreen : public toolkit::SmartDisplayObjectContainer, public toolkit::IStageResizeListener {
public:
    static constexpr const char* STATE_IDLE = "throbber_idle";
    static constexpr const char* STATE_FINISH = "throbber_finish"; ///< Played once, when the wait is over.
    /// Of a shorter wait it would be a flash.
    static constexpr int MOMENT_MILLISECONDS = 300;

    void show();
    void hide();

    display::DisplayObject* hitTest(display::Point local, bool isForTouch = false) override;
    void handleStageResize(int width, int height) override { setPosition(width / 2.0, height / 2.0); }

protected:
    WaitingScreen() = default;
    void initInstance() override;
    void destroy() override;

private:
    void applyAnimation(const animation::AnimationPtr& animation);
    bool isTurning() const { return _animation && _animation->getView()->parent(); }
    void start();
    void stop();
    void handleFinished();

    bool _isShown = false;
    platform::Timer _moment;
    animation::AnimationPtr _animation; ///< Null until it has come.
};

} // namespace game::ui
