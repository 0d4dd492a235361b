#include "game/screens/shop/Wheel.h"

#include "display/FrameClock.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/offers.pb.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace game::screens {

using display::FrameClock;
using display::TransitionFunctions;
using toolkit::SmartImage;

namespace {

constexpr double SIDE = std::numbers::pi / 2; // The angle of one symbol.
constexpr double RADIUS = 70;                 // So far from the middle a symbol stands edge-on,
constexpr double EDGE_HEIGHT = 0.9;           // and so high it seems there.
constexpr double BARREL_RISE = 12;

constexpr double ACCELERATION = 5;  // A second: full speed after a fifth of one.
constexpr double MAX_SPEED = 25;    // Radians a second.
constexpr double MAX_VIBRATION = 3; // Times a second.
constexpr double MAX_TILT = 0.04;   // Radians.
constexpr double MAX_BLUR = 3;
constexpr int SIDES_FOR_STOP = 3;
constexpr double TIME_FOR_STOP = 0.4;

std::shared_ptr<SmartImage> addCentred(display::Container& wheel, const toolkit::TexturePtr& texture) {
    const auto image = wheel.add<SmartImage>(texture);
    image->setPivotX(texture->width() / 2);
    image->setPivotY(texture->height() / 2);
    return image;
}

/// On the drum's surface: (0, 1) is its front, (1, 0) its right edge.
void placeOnDrum(SmartImage& symbol, double right, double front) {
    symbol.setX(RADIUS * right);
    symbol.setScaleX(front);
    symbol.setScaleY(EDGE_HEIGHT + (1 - EDGE_HEIGHT) * front);
}

} // namespace

std::shared_ptr<const SymbolStrip> SymbolStrip::create() {
    auto strip = std::make_shared<SymbolStrip>();
    for (const auto& item : dic().slotMachineItems()) {
        strip->itemIds.push_back(item->item_id());
        strip->textures.push_back(ui::textureOfLink(item->barrel_icon()));
    }
    return strip;
}

int SymbolStrip::find(int itemId) const {
    const auto place = std::ranges::find(itemIds, itemId);
    return place == itemIds.end() ? -1 : int(place - itemIds.begin());
}

void Wheel::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    addCentred(*this, ui::textureOf("slots.barrel"))->setY(-BARREL_RISE);
    if (_strip->size() == 0)
        return;
    _currentImage = addCentred(*this, _strip->textures.front());
    _incomingImage = addCentred(*this, _strip->textures.front());
    _currentImage->setVisible(false);
}

void Wheel::idleTo(int itemId) {
    const int index = _strip->find(itemId);
    if (index < 0)
        return;
    _stripIndex = index;
    _incomingImage->setTexture(_strip->textures[size_t(index)]);
    _currentImage->setVisible(false);
    placeOnDrum(*_incomingImage, 0, 1);
}

void Wheel::startSpin() {
    if (_state != State::IDLE || _strip->size() == 0)
        return;
    _currentImage->setVisible(true);
    bringNextSymbol();
    drawDrum();
    _blur = std::make_shared<display::BlurFilter>(0, 0);
    setFilter(_blur);
    FrameClock::game().addFrameHandler({this, &Wheel::advanceTime});
    change(State::ACCELERATE);
}

void Wheel::endTo(int itemId) {
    const int target = _strip->find(itemId);
    if (_state != State::SPIN || target < 0)
        return;
    const int size = _strip->size();
    _stripIndex = ((target - SIDES_FOR_STOP) % size + size) % size;
    // To the fourth edge from here: every stop is as fast as the others, wherever the drum stands.
    const double toNextEdge = SIDE - std::fmod(_angle, SIDE);
    _stop = {itemId, _angle, _angle + SIDES_FOR_STOP * SIDE + toNextEdge,
        TIME_FOR_STOP * (1 + toNextEdge / (SIDES_FOR_STOP * SIDE)), 0};
    change(State::STOPPING);
}

void Wheel::advanceTime(double seconds) {
    if (seconds <= 0)
        return;
    if (_state == State::STOPPING) {
        _stop.elapsed += seconds;
        const double share = _stop.elapsed / _stop.seconds;
        if (share >= 1) {
            finishStop();
            return;
        }
        _speed = 1 - share;
        turnTo(std::lerp(_stop.startAngle, _stop.endAngle, TransitionFunctions::easeOut(share)));
    } else {
        _speed = std::min(1.0, _speed + ACCELERATION * seconds);
        if (_state == State::ACCELERATE && _speed == 1)
            change(State::SPIN);
        turnTo(_angle + MAX_SPEED * _speed * seconds);
    }
    tremble(seconds);
}

void Wheel::turnTo(double angle) {
    const bool isOverEdge = int(angle / SIDE) != int(_angle / SIDE);
    _angle = angle;
    if (isOverEdge)
        bringNextSymbol();
    drawDrum();
}

void Wheel::tremble(double seconds) {
    _vibration = std::fmod(_vibration + MAX_VIBRATION * seconds * _speed, 1);
    setRotation(TransitionFunctions::rotate(_vibration) * MAX_TILT * _speed);
    _blur->setBlurX(MAX_BLUR * _speed);
    _blur->setResolution(1 - 0.5 * _speed);
}

void Wheel::bringNextSymbol() {
    _stripIndex = (_stripIndex + 1) % _strip->size();
    _currentImage->setTexture(_incomingImage->texture());
    _incomingImage->setTexture(_strip->textures[size_t(_stripIndex)]);
}

void Wheel::drawDrum() {
    const double turned = std::fmod(_angle, SIDE) + SIDE;
    placeOnDrum(*_currentImage, std::cos(turned), std::sin(turned));
    placeOnDrum(*_incomingImage, std::sin(turned), -std::cos(turned));
}

/// Whatever a slow frame may have skipped, it rests on its symbol.
void Wheel::finishStop() {
    FrameClock::game().removeFrameHandler({this, &Wheel::advanceTime});
    _speed = _angle = _vibration = 0;
    setRotation(0);
    setFilter(nullptr);
    idleTo(_stop.itemId);
    change(State::IDLE);
}

void Wheel::change(State state) {
    _state = state;
    dispatchEventWith(CHANGE, false, state);
}

} // namespace game::screens
