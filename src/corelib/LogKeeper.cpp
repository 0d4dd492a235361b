#include "corelib/LogKeeper.h"

#include "corelib/DateUtil.h"
#include "corelib/GameCookie.h"
#include "corelib/MathUtils.h"
#include "corelib/StringUtil.h"
#include "platform/Utf8.h"
#include "platform/formats/Digest.h"
#include "platform/formats/NumberText.h"

namespace corelib {

namespace {

constexpr std::string_view SCOPE = "log";
constexpr std::string_view KEY_SESSION_ID = "sessionId";
const std::string BORDER(58, '=');
constexpr size_t MOST_BYTES = 8'000'000; // An evening of duels.

std::string messageToString(const LoggerMessage& message) {
    std::string line = message.time + " ";
    if (message.status != LoggerMessageStatus::INFO)
        line.append(LoggerMessageStatus::getStatusWord(message.status)).append(" ");
    return line + message.title() + " " + message.body;
}

} // namespace

LogKeeper& LogKeeper::getInstance() {
    static auto* instance = new LogKeeper; // Others still log while the process ends.
    return *instance;
}

void LogKeeper::init() {
    Logger::registerOutput(this);
    _prevSessionId = GameCookie::getString(KEY_SESSION_ID, SCOPE);
    _currentSessionId = platform::md5(DateUtil::localDateText() + platform::shortestText(MathUtils::random()));
    GameCookie::setValue(KEY_SESSION_ID, _currentSessionId, SCOPE, GameCookie::Flush::NOW);
}

void LogKeeper::addMessage(const LoggerMessage& message) {
    if (message.status == LoggerMessageStatus::DEBUG)
        return;
    _log += platform::repairUtf8(messageToString(message)) + "\n";
    if (_log.size() > MOST_BYTES)
        _log.erase(0, _log.find('\n', MOST_BYTES / 2) + 1);
}

std::string LogKeeper::currentSessionLog() const {
    std::string log =
        StringUtil::join({BORDER, Logger::getHeaderInfo(), BORDER, Logger::getSystemInfo(), BORDER, ""}, "\n");
    log.reserve(log.size() + _log.size());
    return log += _log;
}

} // namespace corelib
