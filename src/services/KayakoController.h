#pragma once

#include "platform/Callback.h"

#include <memory>
#include <string>

namespace platform {
struct Bitmap;
}

namespace services {

/// The support desk: tickets of the player, reports about errors, opinions about the game. The session log goes along
/// with each.
class KayakoController {
public:
    using ReplyCallback = platform::Callback<void(const std::string& reply)>;
    using FailCallback = platform::Callback<void()>;

    struct Ticket {
        std::shared_ptr<const platform::Bitmap> screenshot = nullptr;
        std::string theme = {}; ///< Title of the chosen kind, `type` its id.
        std::string type = {};
        std::string email = {};
        std::string message = {};
        std::string userName = {};
        std::string userEnvInfo = {};
        std::string lang = {}; ///< Perhaps empty.
    };

    /// The reply is JSON: ids of ticket kinds and their titles in that language.
    static void getMessageSubjects(const ReplyCallback& success, const FailCallback& fail, const std::string& lang);
    /// Any reply is a success.
    static void sendMessage(const ReplyCallback& success, const FailCallback& fail, const Ticket& ticket);
    /// Dropped when the one before had the same title.
    static void sendAutoReportAboutError(
        const std::string& title, const std::string& text, const std::string& userName, const std::string& userEnvInfo);
    static void sendFeedback(int rating, const std::string& text, const std::string& userName);
    /// Gives up the latest request of each kind.
    static void destroy();
};

} // namespace services
