#include "platform/PlayingFinger.h"

#include "platform/Loop.h"
#include "platform/Window.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace platform {

namespace {

constexpr double AT_REST = 0.03; // Of the window: so far a finger that lies there may slip.
constexpr int TAP_MILLISECONDS = 500;
constexpr int THOUGHT_MILLISECONDS = 10'000; // Who has moved something, a stone say, may hold it and think.
constexpr int OVERLAP_MILLISECONDS = 200;    // Between two thumbs that tap in turn.
constexpr double EDGE = 0.1;                 // Of the window: there comes the heel of a hand.

int64_t now() {
    return Loop::current().now();
}

bool isAtEdge(double x, double y) {
    return std::min({x, y, 1 - x, 1 - y}) < EDGE;
}

} // namespace

void PlayingFinger::handle(std::string_view type, int64_t id, double x, double y) {
    const bool isChosen = _chosen && _chosen->id == id;
    if (type == PointerEvent::DOWN) {
        const bool isHeel = _chosen && isAtEdge(x, y) && !isAtEdge(_chosen->x, _chosen->y);
        if (_chosen && !isChosen && now() < _chosen->until + (isHeel ? THOUGHT_MILLISECONDS : 0))
            _next = {id, x, y, now() + OVERLAP_MILLISECONDS};
        else
            press({id, x, y});
    } else if (isChosen && type == PointerEvent::MOVE) {
        move(x, y);
    } else if (isChosen) {
        release(x, y);
    } else if (_next && _next->id == id && type == PointerEvent::UP) {
        _next.reset();
    }
}

void PlayingFinger::press(Finger finger) {
    finger.until = now() + TAP_MILLISECONDS;
    const auto former = std::exchange(_chosen, finger);
    if (former)
        _listener(PointerEvent::CANCEL, former->x, former->y);
    _listener(PointerEvent::DOWN, finger.x, finger.y);
}

void PlayingFinger::move(double x, double y) {
    const bool hasMoved = std::max(std::abs(x - _chosen->x), std::abs(y - _chosen->y)) > AT_REST;
    if (hasMoved && now() < _chosen->until) // One that has lain still only slips.
        _chosen = {_chosen->id, x, y, now() + THOUGHT_MILLISECONDS};
    _listener(PointerEvent::MOVE, x, y);
}

void PlayingFinger::release(double x, double y) {
    _chosen.reset();
    const auto next = std::exchange(_next, std::nullopt);
    _listener(PointerEvent::UP, x, y);
    if (next && now() < next->until)
        press(*next);
}

} // namespace platform
