#pragma once

#include "game/connection/ClientCommand.h"
#include "services/ErrorsProcessor.h"

namespace google::protobuf {
class EnumDescriptor;
}

namespace game::core {

/// Reports errors with what is known of the player, and tells the player. Answers of the server that refuse something
/// come here too.
class GameErrorsProcessor : public services::ErrorsProcessor {
public:
    /// Installs it, if another one is in its place.
    static GameErrorsProcessor& getInstance();

    /// Codes of 0 and more are no errors. `errors` are the constants of the command:
    /// `doTurn::Errors::Value_descriptor()`.
    void handleServerResponseError(const corelib::LogSource& source, const connection::ClientCommand& command,
        int errorCode, const google::protobuf::EnumDescriptor* errors = nullptr);
    /// The server stops, or something is lacking: these have windows of their own.
    bool checkForServerErrors(int errorCode);
    bool checkForBillingErrors(int errorCode);

    /// To the log and the support desk, without a window for the player.
    void reportSilently(const corelib::LogSource& source, const std::string& title);

    std::string getEnvironmentInfo() override;

protected:
    void sendAutoReportAboutError(const std::string& title, const std::string& rest) override;
    std::string getUserNick() override;
};

} // namespace game::core
