#pragma once

#include "game/core/ISessionSteps.h"
#include "platform/Loop.h"

namespace game::managers {

/// A session as the managers make it: dictionary, login, then all the others. Whoever has pictures and sounds to start
/// derives from it.
class SessionSteps : public core::ISessionSteps {
public:
    void loadDictionary(Done done) override;
    int serverTimeZone() override;
    void startMedia() override {}
    void authorize(Done done) override;
    void login(Done succeeded, Done sessionIsInvalid) override;
    bool areManagersRunning() override;
    void startManagers(Done done) override;
    void endSession() override;

    std::string describePlayer() override;
    std::string playerNick() override;
    std::string nextSessionText() override;

private:
    int64_t _startedAt = platform::Loop::current().now(); ///< The game, not the session.
};

} // namespace game::managers
