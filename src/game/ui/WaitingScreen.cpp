#include "game/ui/WaitingScreen.h"

#include "display/Tween.h"
#include "game/ui/GameImage.h"

#include <numbers>

namespace game::ui {

using assets::IAnimation;
using display::FrameClock;
using toolkit::StageSizeProcessor;

void WaitingScreen::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    StageSizeProcessor::registerListener(this);
    handleStageResize(StageSizeProcessor::width(), StageSizeProcessor::height());
}

void WaitingScreen::destroy() {
    StageSizeProcessor::unregisterListener(this);
    _animation.reset();
    SmartDisplayObjectContainer::destroy();
}

void WaitingScreen::setAnimation(std::shared_ptr<IAnimation> animation) {
    if (_animation)
        _animation->getView()->removeFromParent(true);
    _animation = std::move(animation);
    if (_isShown)
        start();
}

display::DisplayObject* WaitingScreen::hitTest(display::Point, bool) {
    return _isShown ? this : nullptr;
}

void WaitingScreen::show() {
    if (!std::exchange(_isShown, true))
        start();
}

void WaitingScreen::hide() {
    if (std::exchange(_isShown, false))
        stop();
}

void WaitingScreen::start() {
    if (!_animation)
        return;
    addChild(_animation->getView());
    _animation->start();
    _animation->playState(STATE_IDLE);
}

void WaitingScreen::stop() {
    if (_animation)
        _animation->playState(STATE_FINISH, {this, &WaitingScreen::handleFinished});
}

void WaitingScreen::handleFinished() {
    _animation->stop();
    _animation->getView()->removeFromParent();
}

namespace {

class TurningPicture : public platform::Object, public IAnimation {
public:
    const std::string& id() const override { return _textureKey; }
    std::shared_ptr<display::DisplayObject> getView() override { return _image; }

    void start(bool) override {
        stop();
        _image->setAlpha(1);
        clock().tween(_image, TURN_SECONDS).rotateTo(2 * std::numbers::pi).repeat(0);
    }
    void stop() override {
        clock().removeTweens(_image.get());
        _image->setRotation(0);
    }
    std::vector<std::string> getStates() const override {
        return {WaitingScreen::STATE_IDLE, WaitingScreen::STATE_FINISH};
    }
    void playState(const std::string& state, platform::Callback<void()> completeCallback) override {
        _fading.stop();
        const bool isFinishing = state == WaitingScreen::STATE_FINISH;
        _image->setAlpha(1);
        if (isFinishing)
            _fading = clock().tween(_image, FADE_SECONDS).fadeTo(0).onComplete(std::move(completeCallback));
    }
    void setEventCallback(platform::Callback<void(const std::string&)>) override {}
    display::Rectangle getAnimationBounds() const override { return _image->bounds(_image.get()); }

protected:
    explicit TurningPicture(std::string textureKey) : _textureKey(std::move(textureKey)) {}
    void initInstance() override {
        _image = platform::create<GameImage>(_textureKey);
        _image->setTouchable(false);
        _image->setPivotX(_image->texture()->width() / 2);
        _image->setPivotY(_image->texture()->height() / 2);
    }
    void destroy() override { _image->dispose(); }

private:
    static constexpr double TURN_SECONDS = 1.2;
    static constexpr double FADE_SECONDS = 0.2;
    /// The end of a session does not stop it: that is when it is needed.
    static FrameClock& clock() { return FrameClock::application(); }

    std::string _textureKey;
    std::shared_ptr<GameImage> _image;
    display::Scheduled _fading;
};

} // namespace

std::shared_ptr<IAnimation> createTurningPicture(const std::string& textureKey) {
    return platform::create<TurningPicture>(textureKey);
}

} // namespace game::ui
