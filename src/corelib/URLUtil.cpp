#include "corelib/URLUtil.h"

#include "corelib/StringUtil.h"
#include "platform/Application.h"
#include "platform/Loop.h"

namespace corelib {

std::string URLUtil::addVariable(const std::string& url, std::string_view name, std::string_view value) {
    const char* joint = url.find('?') == std::string::npos ? "?" : "&";
    return url + joint + std::string(name) + "=" + std::string(value);
}

std::string URLUtil::addVariables(std::string url, const Properties& params) {
    for (const auto& [name, value] : params)
        url = addVariable(url, name, value.toString());
    return url;
}

std::string URLUtil::addQueryVersion(const std::string& url, std::string_view version) {
    return addVariable(url, "v", version);
}

std::string URLUtil::addNoChache(const std::string& url) {
    return addVariable(url, "nocache", std::to_string(platform::Loop::current().clock().wallMilliseconds()));
}

Properties URLUtil::getParams(std::string_view url) {
    Properties params;
    const size_t query = url.find('?');
    if (query == std::string_view::npos)
        return params;
    for (const auto& piece : StringUtil::split(url.substr(query + 1), '&')) {
        const auto halves = StringUtil::split(piece, '=');
        params.set(halves[0], halves.size() > 1 ? Value(halves[1]) : Value());
    }
    return params;
}

void URLUtil::goToURL(const std::string& url) {
    platform::Application::getInstance().openAddress(url);
}

} // namespace corelib
