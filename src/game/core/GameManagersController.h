#pragma once

#include "game/core/GameManager.h"

namespace game::core {

/// Starts the managers of a session one after another, each when the one before is complete, and activates them
/// together.
class GameManagersController : public platform::EventDispatcher {
public:
    static constexpr std::string_view EVENT_ALL_MANAGERS_ACTIVATED = "allManagersActivated";

    static GameManagersController& getInstance();

    /// In the order of their start. Calls at once when all are up already.
    void init(std::vector<GameManager*> managers, platform::Callback<void()> completeHandler);
    void deinit();
    /// What the server has told by itself may be lost: all of them ask anew, at once or as soon as they run.
    void refresh();
    bool allManagersInited() const { return _areAllInited; }

protected:
    GameManagersController() = default;

private:
    void initNextGameManager();
    void finish();

    std::vector<GameManager*> _managers;
    platform::Callback<void()> _completeHandler;
    size_t _next = 0;
    bool _isStarting = false;
    bool _areAllInited = false;
    bool _isRefreshDue = false;
};

} // namespace game::core
