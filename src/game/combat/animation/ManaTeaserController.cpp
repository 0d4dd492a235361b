#include "game/combat/animation/ManaTeaserController.h"

#include "platform/Guard.h"

#include <algorithm>

namespace game::combat {

using display::FrameClock;

namespace {

std::shared_ptr<ManaTeaserController> instance;

void addOnce(std::vector<platform::Callback<void()>>& callbacks, platform::Callback<void()> callback) {
    if (std::find(callbacks.begin(), callbacks.end(), callback) == callbacks.end())
        callbacks.push_back(std::move(callback));
}

} // namespace

ManaTeaserController& ManaTeaserController::getInstance() {
    if (!instance)
        instance = platform::create<ManaTeaserController>();
    return *instance;
}

void ManaTeaserController::destroyInstance() {
    if (const auto old = std::exchange(instance, nullptr))
        old->dispose();
}

void ManaTeaserController::registerActivateCallback(platform::Callback<void()> callback) {
    addOnce(_activateCallbacks, std::move(callback));
}

void ManaTeaserController::registerDeactivateCallback(platform::Callback<void()> callback) {
    addOnce(_deactivateCallbacks, std::move(callback));
}

void ManaTeaserController::activate() {
    if (_isFinished || _beat.isRunning())
        return;
    _beat = FrameClock::game().repeatCall({this, [this] { callAll(_activateCallbacks); }}, REANIMATION_DELAY);
}

void ManaTeaserController::deactivate() {
    if (!_beat.isRunning())
        return;
    _beat.stop();
    callAll(_deactivateCallbacks);
}

void ManaTeaserController::finish() {
    _isFinished = true;
    deactivate();
}

void ManaTeaserController::callAll(const Callbacks& callbacks) {
    for (const auto& callback : Callbacks(callbacks))
        platform::Guard::run([&] { callback(); });
}

} // namespace game::combat
