#include "corelib/StageProvider.h"

#include "corelib/Logger.h"
#include "platform/Application.h"
#include "platform/Guard.h"
#include "platform/Window.h"

#include <algorithm>
#include <vector>

namespace corelib {

namespace {

using Callbacks = std::vector<StageProvider::ActivationCallback>;

struct State {
    std::shared_ptr<platform::Window> stage;
    bool isActive = false;
    Callbacks forActivate;
    Callbacks forDeactivate;
};

State& state() {
    static State instance;
    return instance;
}

void add(Callbacks& callbacks, const StageProvider::ActivationCallback& callback) {
    if (callback && std::find(callbacks.begin(), callbacks.end(), callback) == callbacks.end())
        callbacks.push_back(callback);
}

void callAll(Callbacks& callbacks) {
    std::erase_if(callbacks, [](const auto& callback) { return !callback.isAlive(); });
    for (const auto& callback : Callbacks(callbacks))
        if (std::find(callbacks.begin(), callbacks.end(), callback) != callbacks.end())
            platform::Guard::run([&] { callback(); });
}

void handleActivate() {
    state().isActive = true;
    Logger::logInfo(LogSource::ofClass<StageProvider>(), "activate");
    callAll(state().forActivate);
}

void handleDeactivate() {
    state().isActive = false;
    Logger::logInfo(LogSource::ofClass<StageProvider>(), "deactivate");
    callAll(state().forDeactivate);
}

} // namespace

void StageProvider::init(std::shared_ptr<platform::Window> stage) {
    // Ahead of all ordinary listeners: who asks `isActive` in one of those gets the new answer.
    constexpr int PRIORITY = 999;
    static const platform::EventHandler onActivate = [] { handleActivate(); };
    static const platform::EventHandler onDeactivate = [] { handleDeactivate(); };

    state() = {.stage = std::move(stage), .isActive = true, .forActivate = {}, .forDeactivate = {}};
    auto& application = platform::Application::getInstance();
    application.addEventListener(platform::Application::ACTIVATE, onActivate, PRIORITY);
    application.addEventListener(platform::Application::DEACTIVATE, onDeactivate, PRIORITY);
}

const std::shared_ptr<platform::Window>& StageProvider::stage() {
    return state().stage;
}
bool StageProvider::isActive() {
    return state().isActive;
}

void StageProvider::addCallbackForActivate(const ActivationCallback& callback) {
    add(state().forActivate, callback);
}
void StageProvider::addCallbackForDeactivate(const ActivationCallback& callback) {
    add(state().forDeactivate, callback);
}
void StageProvider::removeCallbackForActivate(const ActivationCallback& callback) {
    std::erase(state().forActivate, callback);
}
void StageProvider::removeCallbackForDeactivate(const ActivationCallback& callback) {
    std::erase(state().forDeactivate, callback);
}

void StageProvider::reactivate() {
    auto& application = platform::Application::getInstance();
    application.dispatchEventWith(platform::Application::DEACTIVATE);
    application.dispatchEventWith(platform::Application::ACTIVATE);
}

} // namespace corelib
