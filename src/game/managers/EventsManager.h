#pragma once

#include "display/FrameClock.h"
#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "game/data/EventData.h"
#include "game/navigation/Turn.h"
#include "platform/Timer.h"

#include <deque>
#include <memory>
#include <optional>
#include <set>

namespace game::managers {

/// Tells the player what happened to him, one announcement after another, each once. Urgent ones come as soon as he is
/// free, the others when it is their turn on the main screen.
///
/// The screen or window that shows an announcement takes its rewards and says when it has closed.
class EventsManager : public GameManager {
public:
    static constexpr std::string_view ALL_EVENT_WINDOWS_CLOSED = "allEventWindowsClosed";
    using EventPtr = std::shared_ptr<data::EventData>;

    static EventsManager& getInstance();

    bool isDisplayingEvent() const { return _isDisplaying; }
    /// Shown, or to be shown as soon as the player is free; null when there is none.
    const EventPtr& currentEvent() const { return _currentEvent; }

    /// Takes them once, however often it is called. They come with the balance and the items.
    void getEventReward(const EventPtr& event);
    /// What showed the current event is going. The next one comes when its screen has gone, as that may bear the same
    /// name; behind a window on the loop's next turn.
    void handleCloseCurrentEventWindow();
    /// What belongs to the current event may come before the player at once.
    void endTurn();
    void refresh() override;

protected:
    EventsManager() = default;
    void handleInit() override;
    void handleDeinit() override;

private:
    void handleUserState();
    void requestNewEvents() { requestEvents(false); }
    void requestEvents(bool isFullList);
    void handleEvents(const proto::events::getUserEvents::Response& answer);
    bool isToBeShown(const data::EventData& event);

    void waitForTurn();
    void beginTurn(const navigation::Turn& turn);
    void handleScreenChanged();
    void goOn();
    void tryExtractNextEvent();
    bool takeNextEvent();
    void showCurrentEvent();
    bool openScreen();
    void finishCurrentEvent();
    void handleRewardAnswered(const EventPtr& event, bool isTaken);
    void reportIfRead(const EventPtr& event);
    void handleNotRead(const data::EventData& event, int errorCode);
    bool executeDebugCommand(const std::vector<std::string>& words);

    EventPtr _currentEvent;
    std::deque<EventPtr> _urgentEvents;
    std::deque<EventPtr> _notUrgentEvents;
    std::set<int> _knownEvents;    ///< Numbers of this session: the server may list them again.
    std::set<int> _awaitedRewards; ///< Of events, by their numbers.
    bool _isListRequested = false; ///< Of all events.
    bool _isDisplaying = false;
    bool _isWaitingForScreen = false;
    std::optional<navigation::Turn> _turn; ///< While there is a current one: nothing else comes by itself.
    bool _isTurnForAll = false;            ///< Those that are not urgent may come too.
    platform::Timer _closing;
    display::Scheduled _test;
};

} // namespace game::managers
