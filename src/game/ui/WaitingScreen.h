#pragma once

#include "game/animation/AnimationManager.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"
#include "toolkit/stage/StageSizeProcessor.h"

namespace game::ui {

/// Turns in the middle of the stage while the game waits, and keeps all touches from what lies below.
class WaitingScreen : public toolkit::SmartDisplayObjectContainer, public toolkit::IStageResizeListener {
public:
    static constexpr const char* STATE_IDLE = "throbber_idle";
    static constexpr const char* STATE_FINISH = "throbber_finish"; ///< Played once, when the wait is over.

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
    void start();
    void stop();
    void handleFinished();

    bool _isShown = false;
    animation::AnimationPtr _animation; ///< Null until it has come.
};

} // namespace game::ui
