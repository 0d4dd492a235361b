#include "corelib/MouseWheelController.h"

#include "platform/Guard.h"
#include "platform/Window.h"

#include <algorithm>
#include <vector>

namespace corelib {

namespace {

struct State {
    bool isStarted = false;
    std::vector<IMouseWheelListener*> listeners;
};

State& state() {
    static auto* instance = new State; // Listeners may outlive static objects.
    return *instance;
}

bool isRegistered(IMouseWheelListener* listener) {
    const auto& listeners = state().listeners;
    return std::find(listeners.begin(), listeners.end(), listener) != listeners.end();
}

void handleWheel(const platform::PointerEvent& event) {
    for (auto* listener : std::vector(state().listeners))
        if (isRegistered(listener)) // It may have ended while another one scrolled.
            platform::Guard::run([&] { listener->handleWheel(event.delta); });
}

} // namespace

IMouseWheelListener::~IMouseWheelListener() {
    MouseWheelController::unregisterListener(this);
}

void MouseWheelController::init(const std::shared_ptr<platform::Window>& stage) {
    if (std::exchange(state().isStarted, true))
        return;
    stage->addEventListener(platform::PointerEvent::WHEEL, [](platform::PointerEvent& event) { handleWheel(event); });
}

void MouseWheelController::registerListener(IMouseWheelListener* listener) {
    if (state().isStarted && !isRegistered(listener))
        state().listeners.push_back(listener);
}

void MouseWheelController::unregisterListener(IMouseWheelListener* listener) {
    std::erase(state().listeners, listener);
}

} // namespace corelib
