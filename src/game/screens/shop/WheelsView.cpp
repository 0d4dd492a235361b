#include "game/screens/shop/WheelsView.h"

#include "corelib/Logger.h"
#include "platform/Random.h"

#include <algorithm>

namespace game::screens {

using display::FrameClock;

namespace {

constexpr double WIDTH = 700, HEIGHT = 275;
constexpr double WHEELS_DISTANCE = 260;
constexpr double TIME_BETWEEN_STOPS = 0.1;

} // namespace

void WheelsView::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    _strip = SymbolStrip::create();
    auto symbols = _strip->itemIds;
    platform::Random::shuffle(symbols); // Never a line of three before anybody has played.
    for (size_t i = 0; i < _wheels.size(); ++i) {
        _wheels[i] = add<Wheel>(_strip);
        _wheels[i]->setPosition(WIDTH / 2 + (double(i) - 1) * WHEELS_DISTANCE, HEIGHT / 2);
        if (!symbols.empty())
            _wheels[i]->idleTo(symbols[i % symbols.size()]);
        _wheels[i]->addEventListener(Wheel::CHANGE, {this, &WheelsView::handleChange});
    }
}

void WheelsView::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setSize(WIDTH, HEIGHT);
}

void WheelsView::showCombination(std::vector<int> itemIds) {
    const bool isOnWheels =
        itemIds.size() >= _wheels.size() && std::ranges::all_of(itemIds, [&](int id) { return _strip->find(id) >= 0; });
    if (!isOnWheels) {
        corelib::Logger::logWarning(this, "The wheels don't have the symbols of this combination");
        FrameClock::game().delayCall({this, [this] { dispatchEventWith(COMPLETE); }});
        return;
    }
    platform::Random::shuffle(itemIds);
    _targets = std::move(itemIds);
    _stoppedCount = 0;
    for (const auto& wheel : _wheels)
        wheel->startSpin();
}

void WheelsView::handleChange() {
    const auto areAll = [&](Wheel::State state) {
        return std::ranges::all_of(_wheels, [&](const auto& wheel) { return wheel->currentState() == state; });
    };
    if (areAll(Wheel::State::SPIN))
        _nextStop = FrameClock::game().delayCall({this, &WheelsView::stopNextWheel}, TIME_BETWEEN_STOPS);
    else if (areAll(Wheel::State::IDLE))
        dispatchEventWith(COMPLETE);
}

void WheelsView::stopNextWheel() {
    _wheels[_stoppedCount]->endTo(_targets[_stoppedCount]);
    if (++_stoppedCount < _wheels.size())
        _nextStop = FrameClock::game().delayCall({this, &WheelsView::stopNextWheel}, TIME_BETWEEN_STOPS);
}

} // namespace game::screens
