#include "platform/PlayingFinger.h"

#include "platform/Loop.h"
#include "platform/Window.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace platform {

namespace {

constexpr double AT_REST = 0.03; // Of the window: so far a finger that lies there may slip.
constexpr double EDGE = 0.1;     // Of the window: there lies the thumb of the hand that holds it.
constexpr int TAP_MILLISECONDS = 500;
constexpr int SLOW_TAP_MILLISECONDS = 1000; // Who sees nothing happen under his finger presses longer.
constexpr int THOUGHT_MILLISECONDS = 10'000;

int64_t now() {
    return Loop::current().now();
}

} // namespace

bool PlayingFinger::Finger::isAway(double toX, double toY) const {
    return std::max(std::abs(toX - x), std::abs(toY - y)) > AT_REST;
}

bool PlayingFinger::Finger::isAtEdge() const {
    return std::min({x, y, 1 - x, 1 - y}) < EDGE;
}

bool PlayingFinger::Finger::isThinking() const {
    return isHolding && now() < since + THOUGHT_MILLISECONDS;
}

bool PlayingFinger::Finger::isResting() const {
    return !isThinking() && now() >= since + TAP_MILLISECONDS;
}

void PlayingFinger::handle(std::string_view type, int64_t id, double x, double y) {
    const auto found = std::ranges::find(_others, id, &Finger::id);
    const auto other = found == _others.end() ? std::nullopt : std::optional(*found);
    if (other && type != PointerEvent::MOVE)
        _others.erase(found);
    const bool isChosen = _chosen && _chosen->id == id;
    if (type == PointerEvent::DOWN) {
        const Finger finger{id, x, y, now()};
        if (!_chosen || isChosen || (_chosen->isResting() && _chosen->isAtEdge() && !finger.isAtEdge()))
            press(finger);
        else if (!_chosen->isThinking())
            _others.push_back(finger);
    } else if (isChosen) {
        type == PointerEvent::MOVE ? move(x, y) : release(x, y);
    } else if (other && (!_chosen || _chosen->isResting()) && isPlaying(*other, type, x, y)) {
        press(*other);
        if (x != other->x || y != other->y) // A short swipe is no tap.
            move(x, y);
        if (type == PointerEvent::UP)
            release(x, y);
    }
}

bool PlayingFinger::isPlaying(const Finger& other, std::string_view type, double x, double y) {
    return type == PointerEvent::MOVE ? other.isAway(x, y) : now() < other.since + SLOW_TAP_MILLISECONDS;
}

void PlayingFinger::press(Finger finger) {
    finger.since = now();
    _others.clear();
    const auto former = std::exchange(_chosen, finger);
    if (former)
        _listener(PointerEvent::CANCEL, former->x, former->y);
    _listener(PointerEvent::DOWN, finger.x, finger.y);
}

void PlayingFinger::move(double x, double y) {
    if (_chosen->isAway(x, y)) {
        // One that has lain still may only have slipped, unless it goes on.
        const bool isHolding = !_chosen->isResting() && !_chosen->isAtEdge();
        _chosen = Finger{_chosen->id, x, y, now(), isHolding};
        _others.clear();
    }
    _listener(PointerEvent::MOVE, x, y);
}

void PlayingFinger::release(double x, double y) {
    _chosen.reset();
    _listener(PointerEvent::UP, x, y);
    if (!_others.empty() && now() < _others.back().since + TAP_MILLISECONDS)
        press(_others.back()); // Two thumbs tap in turn.
}

} // namespace platform
