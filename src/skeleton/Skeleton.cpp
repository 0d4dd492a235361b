#include "skeleton/Skeleton.h"

#include <algorithm>
#include <cmath>

namespace skeleton {

bool Skeleton::playState(std::string_view state, platform::Callback<void()> completeHandler) {
    const auto& states = _data->states();
    const auto found = std::find_if(states.begin(), states.end(), [&](const auto& s) { return s.name == state; });
    _completeHandler = std::move(completeHandler);
    _state = found == states.end() ? nullptr : &*found;
    _time = 0;
    changed();
    return _state;
}

void Skeleton::advanceTime(double seconds) {
    if (seconds <= 0)
        return;
    const double duration = _state ? _state->duration : 0;
    _time += seconds;
    const bool isPassOver = _time >= duration;
    _time = duration > 0 ? std::fmod(_time, duration) : 0;
    changed();
    if (isPassOver)
        std::exchange(_completeHandler, {})();
}

Skeleton::BonePlace Skeleton::bonePlace(size_t) const {
    return {};
}

Skeleton::SlotColor Skeleton::slotColor(size_t) const {
    return {};
}

int Skeleton::triangleCount() const {
    return 0;
}

display::Rectangle Skeleton::bounds(const display::DisplayObject* target) const {
    const auto matrix = matrixTo(target ? target : this);
    return {matrix.tx, matrix.ty, 0, 0};
}

void Skeleton::render(display::Painter&) {}

} // namespace skeleton
