#pragma once

#include "corelib/Properties.h"

#include <functional>
#include <optional>

namespace corelib {

/// The way to the script of a web page that holds the client. Phones have no such page: without a bridge every call
/// gives its neutral answer.
class JSUtil {
public:
    /// Evaluates a script in the page and gives its answer as text; an error's text when the page raised one.
    using Bridge = std::function<std::string(const std::string& script)>;
    using Handler = std::function<void(const std::string& argument)>;
    /// Makes a handler callable from the page under a name.
    using Publisher = std::function<void(const std::string& name, Handler handler)>;

    static void setBridge(Bridge bridge, Publisher publisher);
    static bool hasBridge();

    static std::string exec(const std::string& script);
    /// The arguments travel as JSON, never as script.
    static std::string call(const std::string& function, const Value::List& arguments);
    static void addCallback(const std::string& name, Handler handler);

    static std::optional<std::string> getBrowserCookie(const std::string& name);
    static void setBrowserCookie(
        const std::string& name, const std::string& value, double days, const std::string& domain = "");
    static void setBrowserCookie2(const Properties& data, double days, const std::string& domain = "");
};

} // namespace corelib
