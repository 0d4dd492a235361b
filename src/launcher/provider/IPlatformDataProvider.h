#pragma once

#include "launcher/provider/PlatformAnswer.h"
#include "platform/Events.h"

#include <string>
#include <vector>

namespace launcher {

/// What the game may ask of the social platform that it runs on. A platform fills in what it offers; the rest does
/// nothing and answers nobody.
class IPlatformDataProvider : public platform::EventDispatcher {
public:
    using SuccessHandler = platform::Callback<void(const PlatformAnswer&)>;
    using ErrorHandler = platform::Callback<void(const PlatformErrorAnswer&)>;
    using Ids = std::vector<std::string>;

    virtual std::string secretKey() const { return ""; }
    virtual std::string apiURL() const { return ""; }
    virtual std::string sessionKey() const { return ""; }
    virtual bool liked() const { return false; }
    virtual void setLiked(bool /*isLiked*/) {}

    virtual void init() {}
    virtual void request(const std::string& /*method*/, const corelib::Properties& /*params*/ = {}) {}
    virtual void getSets(const corelib::Properties& /*params*/, const SuccessHandler&) {}
    virtual void getFriends(const std::string& /*userID*/, const SuccessHandler&, const ErrorHandler&) {}
    /// The answer's first user is the first one asked for.
    virtual void getProfiles(const Ids& /*ids*/, const SuccessHandler&, const ErrorHandler&) {}
    virtual void getAppUsers(const SuccessHandler&, const ErrorHandler&) {}
    virtual void getAppBalance(const SuccessHandler&, const ErrorHandler&) {}

    virtual void showInviteDialog(
        const Ids& /*ids*/ = {}, const std::string& /*message*/ = {}, const SuccessHandler& = {}) {}
    virtual void showPaymentDialog(const corelib::Properties& /*params*/) {}
    virtual void showSettingsDialog(const corelib::Properties& /*params*/, const SuccessHandler& = {}) {}
    virtual void showInstallDialog(const corelib::Properties& /*params*/, const SuccessHandler& = {}) {}
    virtual void sendNotification(const corelib::Properties& /*params*/, const SuccessHandler& = {}) {}
    virtual void setWindowSize(unsigned /*width*/, unsigned /*height*/) {}
    virtual void setUserStatus(
        const std::string& /*message*/, const corelib::Properties& /*params*/, const SuccessHandler&) {}

    struct Post {
        std::string userId;
        std::string title;
        std::string message;
        std::string imageUrl;
        corelib::Properties params = {};
    };
    virtual void publishOnWall(const Post&, const SuccessHandler& = {}, const ErrorHandler& = {}) {}

    virtual std::string calculateSignature(const corelib::Properties& /*params*/) const { return ""; }
    virtual void isGroupMember(
        const std::string& /*groupId*/, const Ids& /*userIds*/, const SuccessHandler&, const ErrorHandler&) {}
    virtual void invalidateLikes() {}
    /// Opens the page where players rate the game.
    virtual void rateInStore() {}
};

} // namespace launcher
