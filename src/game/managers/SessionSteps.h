#pragma once

#include "game/core/GameManager.h"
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
    bool askWhoPlays() override;
    void login(Done succeeded) override;
    void startManagers(Done done) override;
    void endSession() override;

    std::string describePlayer() override;
    std::string playerNick() override;

protected:
    /// In the order of their start. The program adds those that stand above this library.
    virtual std::vector<GameManager*> managers() const;

private:
    int64_t _startedAt = platform::Loop::current().now(); ///< The game, not the session.
};

} // namespace game::managers
