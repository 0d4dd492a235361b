#pragma once

#include "corelib/Properties.h"

#include <cstdint>
#include <memory>
#include <string>

namespace services {

class IAmplitudeController;
class IGoogleAnalyticsController;
class IDataPipeController;

/// What players do and how starts went, told to whoever counts it. Calls before the controllers are installed, which
/// the player's consent allows, are not kept.
class Analytics {
public:
    static constexpr std::string_view EVENT_CATEGORY_ACTION = "action";
    static constexpr std::string_view EVENT_CATEGORY_ERROR = "error";
    static constexpr std::string_view EVENT_CATEGORY_DEV = "dev";
    static constexpr std::string_view VIEW_NAME_LOADER = "loader";
    static constexpr std::string_view VIEW_NAME_MAIN = "main";
    static constexpr std::string_view TIMING_CATEGORY_LOAD = "load";
    static constexpr std::string_view TIMING_CATEGORY_INIT = "init";
    static constexpr std::string_view TIMING_CATEGORY_READY = "ready";
    static constexpr std::string_view TIMING_CATEGORY_LOCATION = "location";
    static constexpr std::string_view TIMING_ID_LOADER = "loader";
    static constexpr std::string_view TIMING_ID_MAIN = "main";

    static void screen(const std::string& name);
    /// Counted as "[category] name".
    static void event(
        std::string_view category, std::string_view name = {}, const corelib::Properties& properties = {});
    /// Told once while the description stays the same.
    static void error(std::string_view category, const std::string& description);
    static void time(std::string_view category, std::string_view action, int64_t milliseconds);
    /// What has passed since the moment of another `time`.
    static void timeFrom(
        std::string_view category, std::string_view action, std::string_view fromCategory, std::string_view fromAction);

    /// Product analytics: user id, properties and revenue go to it directly. Null until the player has agreed.
    static const std::shared_ptr<IAmplitudeController>& getControllerForAmplitude();
    static void setControllerForAmplitude(std::shared_ptr<IAmplitudeController> controller);
    static const std::shared_ptr<IGoogleAnalyticsController>& getControllerForGoogleAnalytics();
    static void setControllerForGoogleAnalytics(std::shared_ptr<IGoogleAnalyticsController> controller);
    static const std::shared_ptr<IDataPipeController>& getControllerForDataPipe();
    static void setControllerForDataPipe(std::shared_ptr<IDataPipeController> controller);
};

} // namespace services
