#include "services/ErrorsProcessor.h"

#include "corelib/JSUtil.h"
#include "corelib/LogKeeper.h"
#include "corelib/StringUtil.h"
#include "services/KayakoController.h"

namespace services {

namespace {

std::shared_ptr<ErrorsProcessor>& current() {
    static std::shared_ptr<ErrorsProcessor> instance;
    return instance;
}

} // namespace

const std::string ErrorsProcessor::BORDER(72, '=');

ErrorsProcessor& ErrorsProcessor::getInstance() {
    if (!current())
        current() = platform::create<ErrorsProcessor>();
    return *current();
}

void ErrorsProcessor::setInstance(std::shared_ptr<ErrorsProcessor> processor) {
    current() = std::move(processor);
}

void ErrorsProcessor::processError(const corelib::LogSource& source, const platform::EscapedError& error) {
    processErrorMessage(source, getUniqueSubjectForError(error) + "\n" + error.stack);
}

void ErrorsProcessor::processError(const corelib::LogSource& source, const std::exception_ptr& error) {
    processError(source, platform::Guard::describe(error));
}

void ErrorsProcessor::processErrorEvent(
    const corelib::LogSource& source, const std::string& text, std::string_view type) {
    processErrorMessage(source, "ErrorEvent: " + text + ", type: " + std::string(type));
}

void ErrorsProcessor::processUncaughtErrorEvent(const platform::EscapedError& error) {
    processError(this, error);
}

void ErrorsProcessor::processErrorMessage(const corelib::LogSource& source, const std::string& message) {
    corelib::Logger::logError(source, message);
    sendReportAboutError(message);
}

std::string ErrorsProcessor::getUniqueSubjectForError(const platform::EscapedError& error) {
    const std::string text = error.name + ": " + error.message + " ";
    const size_t begin = error.stack.find("at ");
    const size_t end = error.stack.find("()", begin);
    return begin < end && end != std::string::npos ? text + error.stack.substr(begin, end + 2 - begin) : text;
}

std::string ErrorsProcessor::getEnvironmentInfo() {
    const auto& session = corelib::LogKeeper::getInstance();
    return corelib::StringUtil::join(
        {BORDER, "Domain: " + corelib::JSUtil::exec("window.location.host"),
            "Browser: " + corelib::JSUtil::exec("navigator.userAgent"),
            "Current session: " + session.currentSessionId() + ", previous session: " + session.prevSessionId(),
            BORDER},
        "\n");
}

void ErrorsProcessor::sendReportAboutError(const std::string& message) {
    const size_t lineEnd = message.find('\n');
    if (lineEnd == 0 || lineEnd == std::string::npos)
        sendAutoReportAboutError(message, "");
    else
        sendAutoReportAboutError(message.substr(0, lineEnd), message.substr(lineEnd));
}

void ErrorsProcessor::sendAutoReportAboutError(const std::string& title, const std::string& rest) {
    KayakoController::sendAutoReportAboutError(title, rest, getUserNick(), getEnvironmentInfo());
}

std::string ErrorsProcessor::getUserNick() {
    return "unknown";
}

} // namespace services
