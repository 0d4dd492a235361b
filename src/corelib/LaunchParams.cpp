#include "corelib/LaunchParams.h"

#include "corelib/Logger.h"

namespace corelib {

namespace {

struct State {
    std::string version = "???";
    Properties query;
    Properties app;
};

State& state() {
    static State instance;
    return instance;
}

} // namespace

const std::string& LaunchParams::version() {
    return state().version;
}
void LaunchParams::setVersion(std::string version) {
    state().version = std::move(version);
}

void LaunchParams::setLaunchParams(const Properties& params) {
    const auto app = Value::parseJson(params.text(APP_PARAMS));
    if (app && app->object())
        state().app = *app->object();
    else
        Logger::logWarning(LogSource::ofClass<LaunchParams>(), "unreadable application parameters");
    const std::string version = params.text(VERSION);
    state().version = version.empty() ? "???" : version;
    state().query = params;
    state().query.remove(VERSION);
    state().query.remove(APP_PARAMS);
}

Properties& LaunchParams::getQueryParams() {
    return state().query;
}
const Properties& LaunchParams::getAppParams() {
    return state().app;
}
std::string LaunchParams::getQueryParamValue(std::string_view key) {
    return state().query.text(key);
}
std::string LaunchParams::getAppParamValue(std::string_view key) {
    return state().app.text(key);
}
void LaunchParams::setAppParamValue(std::string_view key, const Value& value) {
    state().app.set(key, value);
}

} // namespace corelib
