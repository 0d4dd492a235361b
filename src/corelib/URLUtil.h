#pragma once

#include "corelib/Properties.h"

namespace corelib {

/// Addresses and their queries. Nothing is escaped.
class URLUtil {
public:
    /// "?name=value", or "&name=value" when the address has a query already.
    static std::string addVariable(const std::string& url, std::string_view name, std::string_view value);
    static std::string addVariables(std::string url, const Properties& params);
    static std::string addQueryVersion(const std::string& url, std::string_view version);
    /// Makes the address one of its own, so that nothing kept on the way answers.
    static std::string addNoChache(const std::string& url);
    static Properties getParams(std::string_view url);
    static void goToURL(const std::string& url);
};

} // namespace corelib
