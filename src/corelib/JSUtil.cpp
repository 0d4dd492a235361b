#include "corelib/JSUtil.h"

#include "corelib/StringUtil.h"

#include <cctype>
#include <charconv>
#include <cstdint>
#include <cstdio>

namespace corelib {

namespace {

struct Page {
    JSUtil::Bridge evaluate;
    JSUtil::Publisher publish;
};

Page& page() {
    static Page instance;
    return instance;
}

std::string decodePercents(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        uint8_t code = 0;
        const char* digits = text.data() + 1;
        const bool isCode =
            text[0] == '%' && text.size() >= 3 && std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2;
        plain += isCode ? char(code) : text[0];
        text.remove_prefix(isCode ? 3 : 1);
    }
    return plain;
}

std::string encodePercents(std::string_view text) {
    std::string coded;
    for (const char character : text) {
        char code[4];
        std::snprintf(code, sizeof code, "%%%02X", uint8_t(character));
        const bool isPlain =
            std::isalnum(uint8_t(character)) || std::string_view("-_.~").find(character) != std::string_view::npos;
        coded += isPlain ? std::string(1, character) : code;
    }
    return coded;
}

} // namespace

void JSUtil::setBridge(Bridge bridge, Publisher publisher) {
    page() = {std::move(bridge), std::move(publisher)};
}

bool JSUtil::hasBridge() {
    return bool(page().evaluate);
}

std::string JSUtil::exec(const std::string& script) {
    return hasBridge() ? page().evaluate(script) : "ExtApi not available";
}

std::string JSUtil::call(const std::string& function, const Value::List& arguments) {
    std::vector<std::string> texts;
    for (const auto& argument : arguments)
        texts.push_back(argument.toJsonText());
    return exec(function + "(" + StringUtil::join(texts, ",") + ")");
}

void JSUtil::addCallback(const std::string& name, Handler handler) {
    if (page().publish)
        page().publish(name, std::move(handler));
}

std::optional<std::string> JSUtil::getBrowserCookie(const std::string& name) {
    for (const auto& cookie : StringUtil::split(exec("document.cookie"), ';')) {
        const auto text = StringUtil::trim(cookie);
        if (text.starts_with(name + "="))
            return decodePercents(text.substr(name.size() + 1));
    }
    return std::nullopt;
}

void JSUtil::setBrowserCookie(
    const std::string& name, const std::string& value, double days, const std::string& domain) {
    const std::string cookie =
        name + "=" + encodePercents(value) + "; path=/" + (domain.empty() ? "" : "; domain=" + domain);
    call("(function(cookie, days) { document.cookie = cookie + '; expires=' + "
         "new Date(Date.now() + days * 86400000).toUTCString(); })",
        {cookie, days});
}

void JSUtil::setBrowserCookie2(const Properties& data, double days, const std::string& domain) {
    for (const auto& [name, value] : data)
        setBrowserCookie(name, value.toString(), days, domain);
}

} // namespace corelib
