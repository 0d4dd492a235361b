#pragma once

#include "platform/Object.h"

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <sstream>
#include <string>
#include <string_view>
#include <vector>

namespace corelib {

/// How much a line of the log matters, and how sinks show it.
struct LoggerMessageStatus {
    static constexpr int INFO = 0;
    static constexpr int DEBUG = -2147483647 - 1;
    static constexpr int CONSOLE = -1;
    static constexpr int WARNING = 1;
    static constexpr int ERROR = 2;

    static std::string_view getStatusKey(int status);  ///< One or two letters, for the console.
    static std::string_view getStatusWord(int status); ///< "[WARNING]", for the session log.
    static uint32_t getStatusColor(int status);
};

/// One line of the log, stamped with the server's time of day when it was made.
struct LoggerMessage {
    LoggerMessage(int status, std::string tag, std::string body);

    int status;
    std::string tag;
    std::string body;
    std::string time;
    std::string title() const { return "[" + tag + "]"; }
};

class ILoggerOutput {
public:
    virtual ~ILoggerOutput() = default;
    virtual void addMessage(const LoggerMessage& message) = 0;
};

/// Who logs: an object under its class name, or a fixed tag.
class LogSource {
public:
    LogSource(const platform::Object* object) : _tag(object ? object->className() : "*") {}
    LogSource(const char* tag) : _tag(tag) {}
    LogSource(std::string_view tag) : _tag(tag) {}
    LogSource(const std::string& tag) : _tag(tag) {}

    /// For static classes: `LogSource::ofClass<ServerTime>()` logs as "ServerTime$".
    template <class T>
    static LogSource ofClass() {
        return LogSource(std::string(platform::shortClassName<T>()) + "$", 0);
    }
    std::string tag() const { return _owned.empty() ? std::string(_tag) : _owned; }

private:
    LogSource(std::string owned, int) : _owned(std::move(owned)) {}

    std::string_view _tag;
    std::string _owned;
};

/// The one way to the log, for the launcher and the game alike. The latest lines stay in memory: they go out with error
/// reports. Not all of them, since a phone may keep the process for weeks. Whoever logs keeps secrets out.
class Logger {
public:
    /// Before anything else logs.
    static void init();

    static void registerOutput(ILoggerOutput* output);
    static void unregisterOutput(ILoggerOutput* output);

    static void log(const LogSource& source, std::string text, int status = LoggerMessageStatus::INFO);

    /// The parts are joined by ", ".
    template <class... Parts>
    static void logInfo(const LogSource& source, const Parts&... parts) {
        log(source, join(parts...), LoggerMessageStatus::INFO);
    }
    template <class... Parts>
    static void logWarning(const LogSource& source, const Parts&... parts) {
        log(source, join(parts...), LoggerMessageStatus::WARNING);
    }
    template <class... Parts>
    static void logError(const LogSource& source, const Parts&... parts) {
        log(source, join(parts...), LoggerMessageStatus::ERROR);
    }
    /// Only in debug builds; elsewhere the parts are not even joined.
    template <class... Parts>
    static void logDebug(const LogSource& source, const Parts&... parts) {
        if (isDebugger())
            log(source, join(parts...), LoggerMessageStatus::DEBUG);
    }

    static const std::deque<std::shared_ptr<const LoggerMessage>>& messages();
    /// Name and value pairs for the head of reports.
    static std::vector<std::pair<std::string, std::string>>& additionalHeaderInfo();
    /// The two blocks at the head of a report: version, memory and session; launch parameters and device.
    static std::string getHeaderInfo();
    static std::string getSystemInfo();
    static void setTraceAllMessages(bool isTracing);
    static bool isDebugger();
    /// From now on nothing is written to the terminal, only to whoever is registered.
    static void silence();

private:
    template <class... Parts>
    static std::string join(const Parts&... parts) {
        std::string text;
        [[maybe_unused]] bool isFirst = true;
        ((text += std::exchange(isFirst, false) ? "" : ", ", text += textOf(parts)), ...);
        return text;
    }

    template <class Part>
    static std::string textOf(const Part& part) {
        if constexpr (std::is_floating_point_v<Part>) {
            return numberText(part);
        } else if constexpr (requires { part.toString(); }) {
            return part.toString();
        } else {
            std::ostringstream text;
            text << std::boolalpha << part;
            return text.str();
        }
    }
    static std::string numberText(double number);
};

} // namespace corelib
