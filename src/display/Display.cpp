#include "display/Display.h"

#include "display/FrameClock.h"
#include "display/Gpu.h"
#include "display/Painter.h"
#include "display/StatisticsView.h"
#include "display/TextInputField.h"
#include "platform/Application.h"
#include "platform/Loop.h"
#include "platform/device/Device.h"

#include <algorithm>
#include <cmath>

namespace display {

namespace {

Display* currentDisplay = nullptr;

// After a longer break the picture goes on where it stopped instead of jumping.
constexpr double LONGEST_STEP = 0.25;
// Some drivers follow the new size only after the next picture, and then with an empty one.
constexpr int FRAMES_AFTER_RESIZE = 3;
// Pictures travel to the GPU between frames; this much of a frame is theirs, and this much when nothing moves.
constexpr int UPLOAD_MILLISECONDS = 4;
constexpr int IDLE_UPLOAD_MILLISECONDS = 12;
// A glance at a message costs nothing; who stays away longer waits a second for the pictures.
constexpr int REST_AFTER_MILLISECONDS = 10'000;
// Who comes back sees what he left until all is there again, unless nothing more comes: a picture may have to travel
// over a line that is dead. Counted in frames, since a busy machine brings both late.
constexpr int PATIENCE_SECONDS = 2;

double now() {
    return double(platform::Loop::current().now()) / 1000;
}

} // namespace

Display::Display(std::shared_ptr<platform::Window> window)
    : _window(std::move(window)), _stage(platform::create<Stage>(_window->width(), _window->height())),
      _overlay(platform::create<Stage>(_window->width(), _window->height())), _touches(*_stage),
      _overlayTouches(*_overlay) {}

Display::~Display() {
    if (currentDisplay == this)
        currentDisplay = nullptr;
}

void Display::initInstance() {
    using platform::KeyEvent;
    using platform::PointerEvent;
    using platform::Window;

    currentDisplay = this;
    _painter = std::make_unique<Painter>();
    followWindowSize();
    _window->addEventListener(Window::FRAME, {this, &Display::handleFrame});
    _window->addEventListener(Window::RESIZE, {this, &Display::handleResize});
    for (const auto type : {Window::SHOWN, Window::FOCUS_IN, Window::EXPOSED})
        _window->addEventListener(type, {this, [this] { drawAllAgain(); }});
    for (const auto type :
        {PointerEvent::DOWN, PointerEvent::MOVE, PointerEvent::UP, PointerEvent::CANCEL, PointerEvent::LEAVE})
        _window->addEventListener(type, {this, &Display::handlePointer});
    for (const auto type : {KeyEvent::DOWN, KeyEvent::UP})
        _window->addEventListener(type, {this, &Display::handleKey});
    for (const auto type : {platform::TextInputEvent::TEXT, platform::TextInputEvent::COMPOSING})
        _window->addEventListener(type, {this, &Display::handleText});
    _overlay->addEventListener(TouchEvent::TOUCH, {this, &Display::handleOverlayTouch});
    for (const auto type : {platform::Application::ACTIVATE, platform::Application::DEACTIVATE})
        platform::Application::getInstance().addEventListener(type, {this, &Display::handleActivity});
}

void Display::destroy() {
    if (currentDisplay == this)
        currentDisplay = nullptr;
    _focus.reset();
    _stage->dispose();
    _overlay->dispose();
    _root.reset();
    _painter.reset();
    if (_contextNumber != 0)
        Gpu::endContext();
    EventDispatcher::destroy();
}

Display* Display::current() {
    return currentDisplay;
}

// --- Time ---

void Display::start() {
    if (_isStarted)
        return;
    _isStarted = true;
    _isDrawingSuspended = false;
    _settledAt = 0; // What changed meanwhile is shown now.
    skipTime();
}

/// The next step is a short one, however long we stood.
void Display::skipTime() {
    _frameTime = now() - 1 / _window->frameRate();
}

void Display::stop(bool isDrawingSuspended) {
    _isStarted = false;
    _isDrawingSuspended = isDrawingSuspended;
    _touches.cancel(); // Its release would not be heard.
}

void Display::handleFrame() {
    followContext();
    if (_isCovered && isContextValid()) {
        if (!canGoOn()) {
            showFormerPicture();
            return;
        }
        uncover();
    }
    _overlayTouches.process();
    if (_isStarted)
        advance(takeElapsed());
    if (isDisposed() || !isContextValid() || !platform::Application::getInstance().isActive())
        return; // In the background there is nothing to draw on.
    if (_statistics)
        _statistics->count(now(), _drawCalls);
    const bool isStill = DisplayObject::changeCount() == _settledAt && _outdatedFrames == 0;
    const bool hasNewPictures = Gpu::uploadPending(isStill ? IDLE_UPLOAD_MILLISECONDS : UPLOAD_MILLISECONDS);
    if (hasNewPictures)
        DisplayObject::picturesChanged();
    if (settle() || hasNewPictures || _outdatedFrames > 0)
        showPicture();
}

double Display::takeElapsed() {
    double elapsed = now() - _frameTime;
    // The clock counts whole milliseconds, the screen does not: what differs by no more is exactly one frame.
    const double frame = 1 / _window->frameRate();
    if (std::abs(elapsed - frame) < 0.0015)
        elapsed = frame;
    _frameTime += elapsed;
    return std::clamp(elapsed, 0.0, LONGEST_STEP);
}

void Display::advance(double seconds) {
    _touches.process();
    _stage->enterFrame(seconds);
    FrameClock::game().advance(seconds);
    FrameClock::application().advance(seconds);
}

// --- The picture ---

bool Display::settle() {
    const uint64_t changes = DisplayObject::lookAtChanges();
    if (changes == _settledAt)
        return false;
    _settledAt = changes;
    if (!_isDrawingSuspended)
        _stage->prerenderTree();
    _overlay->prerenderTree();
    const bool isChanged =
        _isDrawingSuspended ? _overlay->lastChange() > _drawnAt : DisplayObject::changeCount() > _drawnAt;
    if (isChanged)
        _drawnAt = DisplayObject::lookAtChanges();
    return isChanged;
}

/// Only what has changed is drawn, unless nobody knows what the window shows.
void Display::showPicture() {
    const bool isNew = draw(true, _outdatedFrames > 0 ? 0 : _window->bufferAge());
    _drawCalls = _painter->player().takeDrawCalls();
    if (isNew)
        _window->present();
    _outdatedFrames = std::max(0, _outdatedFrames - 1);
}

bool Display::draw(bool withOverlay, int bufferAge) {
    _painter->begin({.width = _window->width(),
        .height = _window->height(),
        .viewPort = _viewPort,
        .area = {0, 0, _stage->width(), _stage->height()},
        .bufferAge = bufferAge,
        .background = 0xFF000000 | _stage->color(),
        .eye = {_stage->width() / 2, _stage->height() / 2}});
    _painter->draw(*_stage);
    if (withOverlay)
        _painter->draw(*_overlay);
    return _painter->end();
}

platform::Bitmap Display::takePicture(bool withOverlay) {
    if (!isContextValid())
        return {};
    _stage->prerenderTree();
    _overlay->prerenderTree();
    draw(withOverlay, 0);
    drawAllAgain();
    auto picture = Gpu::readPixels(_window->width(), _window->height());
    // Nothing shines through a window, whatever some blend modes leave in its alpha.
    for (size_t i = 3; i < picture.pixels.size(); i += 4)
        picture.pixels[i] = 255;
    return picture;
}

// --- Size ---

void Display::setStageSize(double width, double height) {
    _hasOwnSize = true;
    _stage->resize(width, height);
    _overlay->resize(width, height);
}

void Display::setViewPort(const Rectangle& viewPort) {
    _hasOwnViewPort = true;
    _viewPort = viewPort;
    drawAllAgain();
}

void Display::followWindowSize() {
    const double width = _window->width();
    const double height = _window->height();
    if (!_hasOwnViewPort)
        _viewPort = {0, 0, width, height};
    if (!_hasOwnSize) {
        _stage->resize(width, height);
        _overlay->resize(width, height);
    }
}

void Display::handleResize() {
    followWindowSize();
    drawAllAgain(FRAMES_AFTER_RESIZE);
    _stage->dispatchEventWith(Stage::RESIZE);
    _overlay->dispatchEventWith(Stage::RESIZE);
}

Point Display::toStage(Point p) const {
    return {(p.x - _viewPort.x) * _stage->width() / _viewPort.width,
        (p.y - _viewPort.y) * _stage->height() / _viewPort.height};
}

Point Display::toWindow(Point p) const {
    return {
        _viewPort.x + p.x * _viewPort.width / _stage->width(), _viewPort.y + p.y * _viewPort.height / _stage->height()};
}

// --- The player ---

void Display::handlePointer(platform::PointerEvent& event) {
    using platform::PointerEvent;
    if (_isCovered)
        return; // Nobody can mean what he does not see.
    const Point place = toStage({event.x, event.y});
    const auto tell = [&](TouchPhase phase) {
        if (_isStarted)
            _touches.add(phase, place);
        _overlayTouches.add(phase, place);
    };
    if (event.type() == PointerEvent::DOWN) {
        tell(TouchPhase::BEGAN);
    } else if (event.type() == PointerEvent::UP) {
        tell(TouchPhase::ENDED);
        if (!event.isFinger)
            tell(TouchPhase::HOVER); // The mouse is still there.
    } else if (event.type() == PointerEvent::CANCEL) {
        cancelTouches();
    } else if (_overlayTouches.isDown()) {
        if (event.type() == PointerEvent::MOVE)
            tell(TouchPhase::MOVED);
    } else if (!event.isFinger) {
        tell(TouchPhase::HOVER);
    }
}

void Display::cancelTouches() {
    _touches.cancel();
    _overlayTouches.cancel();
}

void Display::handleKey(platform::KeyEvent& event) {
    if (_isCovered)
        return;
    if (const auto field = _focus)
        field->handleKey(event);
    if (!_isStarted)
        return;
    platform::KeyEvent copy(event.type(), event.code, event.isControlDown, event.isShiftDown);
    _stage->dispatchEvent(copy);
}

void Display::handleText(platform::TextInputEvent& event) {
    const auto field = _focus;
    if (_isCovered || !field)
        return;
    if (event.type() == platform::TextInputEvent::COMPOSING)
        field->compose(event.text);
    else
        field->type(event.text);
}

void Display::handleOverlayTouch(TouchEvent& event) {
    if (_focus && event.touch().phase == TouchPhase::BEGAN && !event.touchOn(*_focus))
        setFocus(nullptr);
}

void Display::setFocus(std::shared_ptr<TextInputField> field) {
    if (field == _focus) {
        if (field)
            _window->startTextInput(); // The player may have put the keyboard away.
        return;
    }
    const auto former = std::exchange(_focus, field);
    if (field && !former)
        _window->startTextInput();
    if (former)
        former->dispatchEventWith(TextInputField::FOCUS_OUT);
    if (field && field == _focus)
        field->dispatchEventWith(TextInputField::FOCUS_IN);
    if (!_focus && former)
        _window->stopTextInput();
    dispatchEventWith(FOCUS_CHANGED);
}

// --- The context ---

bool Display::isContextValid() const {
    return _contextNumber != 0 && _contextNumber == _window->contextNumber();
}

void Display::loseContext() {
    Gpu::endContext();
    _contextNumber = 0;
    _isContextThrownAway = true;
}

// --- The background ---

void Display::handleActivity() {
    if (platform::Application::getInstance().isActive()) {
        _restTimer.stop();
        _framesInVain = 0;
        _isCovered = !_formerPicture.isEmpty();
        drawAllAgain(FRAMES_AFTER_RESIZE);
        _returnTimer.start(0, {this, &Display::handleFrame}); // The window's next frame may be a long way off.
        return;
    }
    if (!std::exchange(_isCovered, false)) {
        cancelTouches(); // Their ends would not be heard.
        _formerPicture.keep(takePicture());
    }
    _restTimer.start(REST_AFTER_MILLISECONDS, {this, &Display::rest});
}

/// The game's time runs again, and whatever it shows has its textures.
bool Display::canGoOn() const {
    const bool isStanding = !_isStarted && _isDrawingSuspended;
    return _framesInVain >= PATIENCE_SECONDS * _window->frameRate() || (!isStanding && !Gpu::isRestoring());
}

void Display::showFormerPicture() {
    if (_outdatedFrames > 0) {
        _formerPicture.draw(*_painter, _window->width(), _window->height());
        _window->present();
        --_outdatedFrames;
    }
    ++_framesInVain;
    // Nothing else has to be done until all is there.
    if (Gpu::uploadPending(1000 / _window->frameRate() / 2)) {
        DisplayObject::picturesChanged();
        _framesInVain = 0;
    }
}

void Display::uncover() {
    _isCovered = false;
    _formerPicture.forget();
    drawAllAgain();
    skipTime();
}

void Display::rest() {
    _formerPicture.pack();
    loseContext();
    _window->deleteContext();
    platform::Device::giveBackFreeMemory();
}

void Display::followContext() {
    if (isContextValid() || !platform::Application::getInstance().isActive())
        return;
    if (std::exchange(_isContextThrownAway, false))
        _window->recreateContext();
    _contextNumber = _window->contextNumber();
    Gpu::startContext(_contextNumber);
    drawAllAgain();
    dispatchEventWith(CONTEXT_CREATED);
}

void Display::setStatisticsShown(bool isShown) {
    if (isShown == isStatisticsShown())
        return;
    if (isShown)
        _statistics = _overlay->add<StatisticsView>();
    else
        std::exchange(_statistics, nullptr)->dispose();
}

void Display::setWireFrame(bool isWireFrame) {
    _painter->player().setWireFrame(isWireFrame);
    drawAllAgain();
}

void Display::setOverdrawColor(std::optional<uint32_t> argb) {
    _painter->player().setOverdrawColor(argb);
    drawAllAgain();
}

std::string Display::driverInfo() const {
    return Gpu::driverName();
}

std::string Display::profile() const {
    return Gpu::versionName();
}

} // namespace display
