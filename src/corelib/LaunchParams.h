#pragma once

#include "corelib/Properties.h"

namespace corelib {

/// What the client was started with. A phone gives nothing: the version comes from the application's descriptor, and a
/// few parts set application parameters while it runs.
class LaunchParams {
public:
    static constexpr std::string_view VERSION = "game_version";
    static constexpr std::string_view APP_PARAMS = "app_params";
    static constexpr std::string_view STATIC_PATH = "static_path";
    static constexpr std::string_view CLIENT_PATH = "client_path";
    static constexpr std::string_view DICTIONARIES_PATH = "dictionaries_path";
    static constexpr std::string_view CONFIG_URL = "config_url";
    static constexpr std::string_view SERVER_HOST = "server_host";
    static constexpr std::string_view SERVER_PORT = "server_port";
    static constexpr std::string_view PROTOCOL = "protocol";
    static constexpr std::string_view IP = "ip";
    static constexpr std::string_view LAYOUT = "layout";
    static constexpr std::string_view DATA_PROVIDER_KEY = "dp_key";
    static constexpr std::string_view TUID = "tuid";
    static constexpr std::string_view LOCALE = "locale";
    static constexpr std::string_view CAMPAIGN = "campaign_id";

    static const std::string& version();
    static void setVersion(std::string version);

    /// Start parameters by name; "app_params" holds the application's as JSON.
    static void setLaunchParams(const Properties& params);

    /// Both are printed into reports: no secret belongs here.
    static Properties& getQueryParams();
    static const Properties& getAppParams();
    /// Empty when absent.
    static std::string getQueryParamValue(std::string_view key);
    static std::string getAppParamValue(std::string_view key);
    static void setAppParamValue(std::string_view key, const Value& value);
};

} // namespace corelib
