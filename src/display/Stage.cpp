#include "display/Stage.h"

#include <algorithm>

namespace display {

namespace {

// Of all stages. Function-local, since objects may outlive static ones.
std::vector<std::weak_ptr<DisplayObject>>& frameListeners() {
    static auto* instance = new std::vector<std::weak_ptr<DisplayObject>>;
    return *instance;
}

} // namespace

DisplayObject* Stage::hitTest(Point local, bool isForTouch) {
    if (isForTouch && (!visible() || !touchable()))
        return nullptr;
    if (!Rectangle{0, 0, _width, _height}.contains(local))
        return nullptr;
    auto* hit = Container::hitTest(local, isForTouch);
    return hit ? hit : this;
}

void Stage::addFrameListener(DisplayObject& object) {
    const auto self = std::static_pointer_cast<DisplayObject>(object.shared_from_this());
    const auto isSame = [&](const auto& known) { return known.lock() == self; };
    if (std::none_of(frameListeners().begin(), frameListeners().end(), isSame))
        frameListeners().push_back(self);
}

void Stage::enterFrame(double seconds) {
    auto& all = frameListeners();
    std::erase_if(all, [](const auto& known) {
        const auto object = known.lock();
        return !object || !object->hasEventListener(ENTER_FRAME);
    });
    const size_t count = all.size(); // Who begins to listen meanwhile waits for the next frame.
    for (size_t i = 0; i < count; ++i) {
        const auto object = all[i].lock();
        if (object && object->stage() == this)
            object->dispatchEventWith(ENTER_FRAME, false, seconds);
    }
}

} // namespace display
