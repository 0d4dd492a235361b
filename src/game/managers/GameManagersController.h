#pragma once

#include "game/managers/GameManager.h"

namespace game::managers {

/// Starts the managers of a session one after another, each when the one before is complete, and activates them
/// together.
class GameManagersController : public platform::EventDispatcher {
public:
    static constexpr std::string_view EVENT_ALL_MANAGERS_ACTIVATED = "allManagersActivated";

    static GameManagersController& getInstance();

    /// Calls at once when all are up already.
    void init(platform::Callback<void()> completeHandler);
    void deinit();
    bool allManagersInited() const { return _areAllInited; }

protected:
    explicit GameManagersController(std::vector<GameManager*> managers) : _managers(std::move(managers)) {}

private:
    void initNextGameManager();
    void finish();

    std::vector<GameManager*> _managers;
    platform::Callback<void()> _completeHandler;
    size_t _next = 0;
    bool _isStarting = false;
    bool _areAllInited = false;
};

} // namespace game::managers
