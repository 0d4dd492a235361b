#include "game/core/GameErrorsProcessor.h"

#include "corelib/Logger.h"
#include "game/core/Core.h"
#include "proto/Names.h"
#include "proto/common.pb.h"
#include "toolkit/textures/TexturesManager.h"

namespace game::core {

namespace {

// -201 to -299 name the resource that is lacking.
constexpr int NOT_ENOUGH_RESOURCES_OFFSET = -200;
constexpr int NOT_ENOUGH_RESOURCES_END = -300;

} // namespace

GameErrorsProcessor& GameErrorsProcessor::getInstance() {
    if (auto* known = dynamic_cast<GameErrorsProcessor*>(&ErrorsProcessor::getInstance()))
        return *known;
    const auto made = platform::create<GameErrorsProcessor>();
    setInstance(made);
    return *made;
}

void GameErrorsProcessor::handleServerResponseError(const corelib::LogSource& source,
    const connection::ClientCommand& command, int errorCode, const google::protobuf::EnumDescriptor* errors) {
    if (errorCode >= 0 || errorCode == connection::ClientCommand::UNREADABLE || checkForServerErrors(errorCode) ||
        checkForBillingErrors(errorCode))
        return;
    const std::string name = errors ? proto::Names::constant(errors, errorCode) : "UNKNOWN";
    processErrorMessage(source, "RequestError: " + name + " at " + command.uniqName());
    if (!Core::userState().isInitializing())
        Core::game().inputLocks().releaseAll(); // Whoever waited for this answer has got it.
}

bool GameErrorsProcessor::checkForServerErrors(int errorCode) {
    if (errorCode != proto::common::ServerErrors::SERVER_IN_STOP_MODE)
        return false;
    Core::windows().showServerSoftStop();
    return true;
}

bool GameErrorsProcessor::checkForBillingErrors(int errorCode) {
    if (errorCode >= NOT_ENOUGH_RESOURCES_OFFSET || errorCode <= NOT_ENOUGH_RESOURCES_END)
        return false;
    Core::windows().showNotEnoughResource(NOT_ENOUGH_RESOURCES_OFFSET - errorCode);
    return true;
}

void GameErrorsProcessor::reportSilently(const corelib::LogSource& source, const std::string& title) {
    corelib::Logger::logError(source, title);
    ErrorsProcessor::sendAutoReportAboutError(title, "");
}

void GameErrorsProcessor::sendAutoReportAboutError(const std::string& title, const std::string& rest) {
    if (title.find("display::") != std::string::npos)
        for (const auto& line : toolkit::TexturesManager::getInstance().statistics())
            corelib::Logger::logInfo(this, line);
    if (!Core::exists() || Core::platformDataProvider()) // Developers read their own log.
        ErrorsProcessor::sendAutoReportAboutError(title, rest);
    if (Core::isGameShown())
        Core::windows().showError(title);
    else if (Core::exists())
        Core::platformLoader().showError(title, false);
}

std::string GameErrorsProcessor::getEnvironmentInfo() {
    return Core::exists() ? Core::steps().describePlayer() : ErrorsProcessor::getEnvironmentInfo();
}

std::string GameErrorsProcessor::getUserNick() {
    return Core::exists() ? Core::steps().playerNick() : ErrorsProcessor::getUserNick();
}

} // namespace game::core
