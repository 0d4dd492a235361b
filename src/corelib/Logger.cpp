#include "corelib/Logger.h"

#include "corelib/DateUtil.h"
#include "corelib/HardwareInfo.h"
#include "corelib/LaunchParams.h"
#include "corelib/LogKeeper.h"
#include "corelib/ObjectUtil.h"
#include "corelib/ServerTime.h"
#include "corelib/StringUtil.h"
#include "platform/device/Device.h"
#include "platform/formats/NumberText.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>

namespace corelib {

namespace {

constexpr size_t MOST_MESSAGES = 50'000; // Some evenings of duels.

struct StatusLook {
    int status;
    std::string_view key;
    std::string_view word;
    uint32_t color;
};

constexpr StatusLook LOOKS[] = {
    {LoggerMessageStatus::INFO, "", "", 0xBBBBBB},
    {LoggerMessageStatus::DEBUG, "", "", 0xAAAAAA},
    {LoggerMessageStatus::CONSOLE, ">", "[CONSOLE]", 0xFFFFFF},
    {LoggerMessageStatus::WARNING, "W", "[WARNING]", 0xF4F400},
    {LoggerMessageStatus::ERROR, "ER", "[ERROR]", 0xFF0000},
};

StatusLook lookOf(int status) {
    for (const auto& look : LOOKS)
        if (look.status == status)
            return look;
    return {status, "", "", 0};
}

struct State {
    std::deque<std::shared_ptr<const LoggerMessage>> messages;
    std::vector<ILoggerOutput*> outputs;
    std::vector<std::pair<std::string, std::string>> headerInfo;
    bool isInited = false;
    bool isTracing = false;
    bool isSilent = false;
};

State& state() {
    static auto* instance = new State; // Destructors of other statics still log.
    return *instance;
}

std::string timeNow() {
    char buffer[16];
    return ServerTime::timeOfDay(buffer);
}

void trace(const std::string& line) {
    if (!state().isSilent)
        std::fprintf(stderr, "%s\n", line.c_str());
}

} // namespace

std::string_view LoggerMessageStatus::getStatusKey(int status) {
    return lookOf(status).key;
}
std::string_view LoggerMessageStatus::getStatusWord(int status) {
    return lookOf(status).word;
}
uint32_t LoggerMessageStatus::getStatusColor(int status) {
    return lookOf(status).color;
}

LoggerMessage::LoggerMessage(int s, std::string t, std::string b)
    : status(s), tag(std::move(t)), body(std::move(b)), time(timeNow()) {}

void Logger::init() {
    ServerTime::init();
    logInfo(LogSource::ofClass<Logger>(), "init at locale time: " + DateUtil::localDateText());
    state().isInited = true;
}

void Logger::registerOutput(ILoggerOutput* output) {
    auto& outputs = state().outputs;
    if (std::find(outputs.begin(), outputs.end(), output) == outputs.end())
        outputs.push_back(output);
}

void Logger::unregisterOutput(ILoggerOutput* output) {
    std::erase(state().outputs, output);
}

void Logger::log(const LogSource& source, std::string text, int status) {
    if (status == LoggerMessageStatus::DEBUG && !isDebugger())
        return;
    const auto message = std::make_shared<const LoggerMessage>(status, source.tag(), std::move(text));
    auto& messages = state().messages;
    messages.push_back(message);
    if (messages.size() > MOST_MESSAGES)
        messages.pop_front();
    if (status == LoggerMessageStatus::ERROR)
        trace("ERROR: " + message->title() + " " + message->body);
    for (auto* output : std::vector(state().outputs))
        output->addMessage(*message);
    if (state().isTracing || (status == LoggerMessageStatus::DEBUG && isDebugger()))
        trace(message->title() + " " + message->body);
}

const std::deque<std::shared_ptr<const LoggerMessage>>& Logger::messages() {
    return state().messages;
}

std::vector<std::pair<std::string, std::string>>& Logger::additionalHeaderInfo() {
    return state().headerInfo;
}

std::string Logger::getHeaderInfo() {
    const auto megabytes = [](int64_t bytes) { return platform::fixedText(double(bytes) / 1'048'576, 2) + " MB"; };
    const auto& session = LogKeeper::getInstance();
    std::vector<std::string> lines = {
        "Client version: " + LaunchParams::version(),
        "Date:",
        "    locale: " + DateUtil::localDateText(),
        "    server: " + DateUtil::utcDateText(int64_t(ServerTime::getServerTimeInMilliSeconds())),
        "Memory:",
        "    application: " + megabytes(platform::Device::applicationMemory()),
        "    process: " + megabytes(platform::Device::processMemory()),
        "Session:",
        "    current: " + session.currentSessionId(),
        "    previous: " + session.prevSessionId(),
    };
    for (const auto& [name, value] : state().headerInfo)
        lines.push_back(name + ": " + value);
    return StringUtil::join(lines, "\n");
}

std::string Logger::getSystemInfo() {
    auto query = LaunchParams::getQueryParams();
    query.remove("device_key"); // Whoever knows it is logged in.
    const auto print = [](const Properties& properties) {
        return properties.isEmpty() ? "    --- empty ---" : ObjectUtil::objectToString(properties, "    ", ": ", "\n");
    };
    return StringUtil::join({"Query params:", print(query),                         //
                                "App params:", print(LaunchParams::getAppParams()), //
                                "Hardware:", print(HardwareInfo::getHardwareInfo())},
        "\n");
}

void Logger::setTraceAllMessages(bool isTracing) {
    state().isTracing = isTracing;
}

bool Logger::isDebugger() {
#ifdef NDEBUG
    return false;
#else
    return state().isInited;
#endif
}

void Logger::silence() {
    state().isSilent = true;
}

std::string Logger::numberText(double number) {
    return platform::shortestText(number);
}

} // namespace corelib
