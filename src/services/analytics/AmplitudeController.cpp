#include "services/analytics/AmplitudeController.h"

namespace services {

namespace {

std::string titleOf(std::string_view category, std::string_view name = {}) {
    const std::string title = "[" + std::string(category) + "]";
    return name.empty() ? title : title + " " + std::string(name);
}

} // namespace

void AmplitudeController::revenue(
    const std::string& productId, double price, int quantity, const corelib::Properties& properties) {
    platformRevenue(productId, price, quantity, properties);
}

void AmplitudeController::event(
    std::string_view category, std::string_view name, const corelib::Properties& properties) {
    platformSendEvent(titleOf(category, name), properties);
}

void AmplitudeController::error(std::string_view category, const corelib::Properties& description) {
    platformSendEvent(titleOf("error", category), description);
}

void AmplitudeController::screen(std::string_view name) {
    platformSendEvent(titleOf("screen", name), {});
}

void AmplitudeController::time(std::string_view category, std::string_view action, int64_t milliseconds) {
    platformSendEvent(titleOf("time", category), {{"action", action}, {"time", milliseconds}});
}

} // namespace services
