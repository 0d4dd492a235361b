#pragma once

#include "game/assets/IAnimation.h"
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
    /// One that comes while we are shown begins at once.
    void setAnimation(std::shared_ptr<assets::IAnimation> animation);

    display::DisplayObject* hitTest(display::Point local, bool isForTouch = false) override;
    void handleStageResize(int width, int height) override { setPosition(width / 2.0, height / 2.0); }

protected:
    WaitingScreen() = default;
    void initInstance() override;
    void destroy() override;

private:
    void start();
    void stop();
    void handleFinished();

    bool _isShown = false;
    std::shared_ptr<assets::IAnimation> _animation;
};

/// A picture that turns: stands in for the animation until that has been loaded.
std::shared_ptr<assets::IAnimation> createTurningPicture(const std::string& textureKey);

} // namespace game::ui
