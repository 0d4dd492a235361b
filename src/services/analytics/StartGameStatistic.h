#pragma once

#include "services/analytics/Analytics.h"

namespace services {

/// The steps of a start, as they are counted.
class StartGameStatistic {
public:
    static constexpr std::string_view ACTION_APPLILCATION = "application";
    static constexpr std::string_view ACTION_PRELOADER = "preloader";
    static constexpr std::string_view LABEL_PRELOADER_STARTED = "started";
    static constexpr std::string_view ACTION_CONFIG = "config";
    static constexpr std::string_view LABEL_CONFIG_SUCCESS = "success";
    static constexpr std::string_view LABEL_CONFIG_FAIL = "fail";
    static constexpr std::string_view ACTION_TEXTS = "texts";
    static constexpr std::string_view LABEL_TEXTS_SUCCESS = "success";
    static constexpr std::string_view LABEL_TEXTS_FAIL = "fail";
    static constexpr std::string_view ACTION_DATA_PROVIDER_LOAD = "load data provider";
    static constexpr std::string_view LABEL_DATA_PROVIDER_LOAD_SUCCESS = "success";
    static constexpr std::string_view LABEL_DATA_PROVIDER_LOAD_FAIL = "fail";
    static constexpr std::string_view ACTION_DATA_PROVIDER_INIT = "init data provider";
    static constexpr std::string_view LABEL_DATA_PROVIDER_INIT_SUCCESS = "success";
    static constexpr std::string_view LABEL_DATA_PROVIDER_INIT_FAIL = "fail";
    static constexpr std::string_view ACTION_MAIN_LOAD = "load main";
    static constexpr std::string_view LABEL_MAIN_LOAD_SUCCESS = "success";
    static constexpr std::string_view LABEL_MAIN_LOAD_FAIL = "fail";
    static constexpr std::string_view ACTION_MAIN_INIT = "init main";
    static constexpr std::string_view LABEL_MAIN_INIT_START = "started";
    static constexpr std::string_view LABEL_MAIN_INIT_SERVER = "server connected";
    static constexpr std::string_view LABEL_MAIN_INIT_SERVER_FAIL = "server fail";
    static constexpr std::string_view LABEL_MAIN_INIT_DICTIONARIES = "dictionaries parsed";
    static constexpr std::string_view LABEL_MAIN_INIT_LOGGED = "logged";
    static constexpr std::string_view LABEL_MAIN_INIT_MANAGERS = "managers activated";
    static constexpr std::string_view LABEL_MAIN_INIT_SHOWN = "game shown";

    /// "[start] init main logged".
    static void send(std::string_view action, std::string_view label, const corelib::Properties& properties = {}) {
        Analytics::event("start", std::string(action) + " " + std::string(label), properties);
    }
};

} // namespace services
