#pragma once

#include "corelib/Logger.h"
#include "platform/Guard.h"

#include <exception>

namespace services {

/// Where errors end: each is logged and reported to the support desk. The game puts its own in place of this one.
class ErrorsProcessor : public platform::Object {
public:
    static ErrorsProcessor& getInstance();
    static void setInstance(std::shared_ptr<ErrorsProcessor> processor);

    virtual void processError(const corelib::LogSource& source, const platform::EscapedError& error);
    /// Of an error that was caught: `processError(this, std::current_exception())`.
    void processError(const corelib::LogSource& source, const std::exception_ptr& error);
    virtual void processErrorEvent(const corelib::LogSource& source, const std::string& text, std::string_view type);
    /// What escaped from a handler, with the processor itself as the source.
    virtual void processUncaughtErrorEvent(const platform::EscapedError& error);
    virtual void processErrorMessage(const corelib::LogSource& source, const std::string& message);

    /// One line, the same for the same error at the same place.
    virtual std::string getUniqueSubjectForError(const platform::EscapedError& error);
    /// The block on top of reports.
    virtual std::string getEnvironmentInfo();

protected:
    static const std::string BORDER;

    virtual void sendReportAboutError(const std::string& message);
    virtual void sendAutoReportAboutError(const std::string& title, const std::string& rest);
    virtual std::string getUserNick();
};

} // namespace services
