#include "services/analytics/Analytics.h"

#include "platform/Loop.h"
#include "services/analytics/IAmplitudeController.h"
#include "services/analytics/IDataPipeController.h"
#include "services/analytics/IGoogleAnalyticsController.h"

#include <map>

namespace services {

namespace {

struct State {
    std::shared_ptr<IAmplitudeController> amplitude;
    std::shared_ptr<IGoogleAnalyticsController> googleAnalytics;
    std::shared_ptr<IDataPipeController> dataPipe;
    std::string lastErrorDescription;
    std::map<std::string, int64_t> moments; ///< Of each `time`, by category and action in one text.
};

State& state() {
    static State instance;
    return instance;
}

std::string keyOf(std::string_view category, std::string_view action) {
    return std::string(category) + std::string(action);
}

} // namespace

void Analytics::screen(const std::string& name) {
    if (const auto controller = state().amplitude)
        controller->screen(name);
    if (const auto controller = state().googleAnalytics)
        controller->view(name);
}

void Analytics::event(std::string_view category, std::string_view name, const corelib::Properties& properties) {
    if (const auto controller = state().amplitude)
        controller->event(category, name, properties);
}

void Analytics::error(std::string_view category, const std::string& description) {
    if (description == state().lastErrorDescription)
        return;
    state().lastErrorDescription = description;
    if (const auto controller = state().googleAnalytics)
        controller->event(EVENT_CATEGORY_ERROR, category, description);
}

void Analytics::time(std::string_view category, std::string_view action, int64_t milliseconds) {
    state().moments[keyOf(category, action)] = platform::Loop::current().now();
    if (const auto controller = state().googleAnalytics)
        controller->timing(category, action, milliseconds);
}

void Analytics::timeFrom(
    std::string_view category, std::string_view action, std::string_view fromCategory, std::string_view fromAction) {
    const auto from = state().moments.find(keyOf(fromCategory, fromAction));
    time(category, action, from == state().moments.end() ? 0 : platform::Loop::current().now() - from->second);
}

const std::shared_ptr<IAmplitudeController>& Analytics::getControllerForAmplitude() {
    return state().amplitude;
}
void Analytics::setControllerForAmplitude(std::shared_ptr<IAmplitudeController> controller) {
    state().amplitude = std::move(controller);
}

const std::shared_ptr<IGoogleAnalyticsController>& Analytics::getControllerForGoogleAnalytics() {
    return state().googleAnalytics;
}
void Analytics::setControllerForGoogleAnalytics(std::shared_ptr<IGoogleAnalyticsController> controller) {
    state().googleAnalytics = std::move(controller);
}

const std::shared_ptr<IDataPipeController>& Analytics::getControllerForDataPipe() {
    return state().dataPipe;
}
void Analytics::setControllerForDataPipe(std::shared_ptr<IDataPipeController> controller) {
    state().dataPipe = std::move(controller);
}

} // namespace services
