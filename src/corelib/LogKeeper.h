#pragma once

#include "corelib/Logger.h"

namespace corelib {

/// The session log: what was logged since the start, or of late, as text that goes out with reports. Each run of the
/// client has an id, so that a report can name the run before it.
class LogKeeper : public ILoggerOutput {
public:
    static LogKeeper& getInstance();

    /// Begins the session: once, before anything is logged.
    void init();
    void addMessage(const LoggerMessage& message) override;

    /// The head of a report as of now, then all lines.
    std::string currentSessionLog() const;
    /// Only the id of the run before is known, never its log.
    std::string prevSessionLog() const { return ""; }
    const std::string& currentSessionId() const { return _currentSessionId; }
    const std::string& prevSessionId() const { return _prevSessionId; }

private:
    LogKeeper() = default;

    std::string _currentSessionId;
    std::string _prevSessionId;
    std::string _log;
};

} // namespace corelib
