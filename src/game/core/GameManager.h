#pragma once

#include "game/connection/ProtoModuleEventsManager.h"
#include "platform/Events.h"

#include <functional>
#include <vector>

namespace game::core {

/// The base of all managers: each holds one area of the game's state for the life of the process, current through the
/// server's answers and events, and tells the views of changes.
///
/// A session starts it (`init`), it completes when its first answer is in, and is activated when all have. What it
/// tells before it is complete is held back and told in order afterwards, even into the next session.
class GameManager : public platform::EventDispatcher {
public:
    using Handler = platform::Callback<void()>;

    void init(Handler completeHandler = {});
    void deinit();
    /// All managers of the session are complete.
    virtual void activate() {}
    /// Asks for all that the server tells by itself, once. As a session begins, and whenever some of it may be lost:
    /// what is known already then changes nothing, and the rest is told as if it had just happened.
    virtual void refresh() {}
    bool inited() const { return _isStarted; }

protected:
    GameManager() = default;

    /// Listens to the server, and calls `completeInit` now or when its first answer is in.
    virtual void handleInit() { completeInit(); }
    virtual void handleDeinit() {}
    void completeInit();

    // Until the session ends:
    void listen(platform::EventDispatcher& sender, std::string_view type, const platform::EventHandler& handler,
        int priority = 0);
    void listenToServer(int moduleId, const connection::AllEventsCallback& handler);
    void listenToServer(int moduleId, int eventId, const connection::EventCallback& handler);

    void raise(std::string_view type, std::any data = {});
    void raise(std::shared_ptr<platform::Event> event);

private:
    void deliverPendingEvents();

    bool _isStarted = false;
    bool _isCompleted = false;
    Handler _completeHandler;
    std::vector<std::shared_ptr<platform::Event>> _pendingEvents;
    std::vector<std::function<void()>> _endsOfListening;
};

/// Tells views whether a manager has something new for the player: a badge.
class ManagerChangesIndicator : public platform::EventDispatcher {
public:
    static constexpr std::string_view CHANGED = "changed";

    bool haveChanges() const { return _haveChanges; }
    void reset() { setChanges(false); }
    /// For the manager that owns it.
    void setChanges(bool haveChanges) {
        if (std::exchange(_haveChanges, haveChanges) != haveChanges)
            dispatchEventWith(CHANGED);
    }

protected:
    ManagerChangesIndicator() = default;

private:
    bool _haveChanges = false;
};

} // namespace game::core

namespace game {
using core::GameManager;
using core::ManagerChangesIndicator;
} // namespace game
