#pragma once

#include "platform/Callback.h"

#include <string>

namespace game::core {

/// What a session is made of, for `Core`, which knows the order and not the contents. Each step calls back when it is
/// done; one that never does holds the start.
class ISessionSteps {
public:
    virtual ~ISessionSteps() = default;
    using Done = platform::Callback<void()>;

    virtual void loadDictionary(Done done) = 0;
    /// Whole hours; known once the dictionary is there.
    virtual int serverTimeZone() = 0;
    /// Sounds, music, remote pictures.
    virtual void startMedia() = 0;
    /// Calls at the first successful login of the session.
    virtual void authorize(Done done) = 0;
    /// Opens a screen for it where no platform knows who plays. False: the login is under way by itself.
    virtual bool askWhoPlays() = 0;
    /// After a reconnect, under the old session. If that can't go on, it begins a new one.
    virtual void login(Done succeeded) = 0;
    virtual void startManagers(Done done) = 0;
    /// Managers, combat, windows: whatever belongs to the session.
    virtual void endSession() = 0;

    /// A block for reports: who plays, where, since when.
    virtual std::string describePlayer() = 0;
    virtual std::string playerNick() = 0;
};

} // namespace game::core
