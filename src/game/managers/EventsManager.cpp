#include "game/managers/EventsManager.h"

#include "corelib/Logger.h"
#include "corelib/console/DebugCommand.h"
#include "game/core/Core.h"
#include "game/core/GameManagersController.h"
#include "game/data/EventsConsts.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/SlotsManager.h"
#include "game/navigation/IPlayerWindows.h"
#include "game/navigation/PopupWindowManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "platform/Guard.h"
#include "proto/dictionary/events.pb.h"

#include <algorithm>

namespace game::managers {

namespace events = proto::events;
using core::Core;
using core::UserState;
using corelib::Logger;
using data::EventData;
using data::EventsConsts;
using navigation::BaseEventScreenParams;
using navigation::IPlayerWindows;
using navigation::PopupWindowManager;
using navigation::PopupWindowTypes;
using navigation::ScreenManager;
using navigation::Turn;
using Kind = proto::common::reward::Id;

namespace {

constexpr int MODULE = events::ModId::MODULE_ID;
constexpr double TEST_DELAY = 1;

const char* screenOf(int eventTypeId) {
    switch (eventTypeId) {
    case EventsConsts::ID_PAYMENT_SUCCESS:
        return ScreenNames::EVENT_PAYMENT_SUCCESS;
    case EventsConsts::ID_SUBSCRIPTION_EXPIRING:
    case EventsConsts::ID_SUBSCRIPTION_EXPIRED:
    case EventsConsts::ID_SUBSCRIPTION_ACTIVATED:
        return ScreenNames::EVENT_SUBSCRIPTION;
    case EventsConsts::ID_SUBSCRIPTION_REWARD:
        return ScreenNames::EVENT_SUBSCRIPTION_REWARD;
    case EventsConsts::ID_TOURNAMENT_STARTED:
        return ScreenNames::EVENT_TOURNAMENT_STARTED;
    case EventsConsts::ID_TOURNAMENT_PARTICIPANCE:
        return ScreenNames::EVENT_TOURNAMENT_PARTICIPANCE;
    case EventsConsts::ID_TOURNAMENT_COMPLETED:
        return ScreenNames::EVENT_TOURNAMENT_COMPLETITION;
    case EventsConsts::ID_REWARDED_VIDEO:
        return ScreenNames::EVENT_REWARDED_VIDEO;
    case EventsConsts::ID_REFUND_DISPUTE:
        return ScreenNames::EVENT_REFUND_DISPUTE;
    case EventsConsts::ID_PAYMENT_COMPENSATION:
        return ScreenNames::EVENT_PAYMENT_COMPENSATION;
    case EventsConsts::ID_NEW_SKIN:
        return ScreenNames::EVENT_NEW_SKIN;
    case EventsConsts::ID_AVATAR_UNLOCKED:
        return ScreenNames::AVATAR_INFO;
    default:
        return ScreenNames::EVENT_WITH_REWARDS;
    }
}

bool isContentLocked(int eventTypeId) {
    const int lockId = eventTypeId == EventsConsts::ID_SYSTEM_EVENT         ? ContentLockConsts::NEWS
                       : eventTypeId == EventsConsts::ID_TOURNAMENT_STARTED ? ContentLockConsts::TOURNAMENT
                                                                            : 0;
    return ContentLockManager::getInstance().isLocked(lockId);
}

} // namespace

EventsManager& EventsManager::getInstance() {
    static const auto instance = platform::create<EventsManager>();
    return *instance;
}

void EventsManager::handleInit() {
    listenToServer(MODULE, events::EventIds::NEW_EVENT, {this, &EventsManager::requestNewEvents});
    listen(ScreenManager::getInstance(), ScreenManager::SCREEN_CHANGED, {this, &EventsManager::handleScreenChanged});
    listen(SlotsManager::getInstance(), SlotsManager::SPINNING_JUST_STOPPED, {this, &EventsManager::goOn});
    corelib::DebugCommand::registerCallback("event", {this, &EventsManager::executeDebugCommand});
    listen(Core::userState(), UserState::CHANGE, {this, &EventsManager::handleUserState});
    refresh();
    completeInit();
}

void EventsManager::handleDeinit() {
    // Whatever was not closed by the player is told again in the next session.
    _closing.stop();
    _test.stop();
    _currentEvent = nullptr;
    _urgentEvents.clear();
    _notUrgentEvents.clear();
    _knownEvents.clear();
    _awaitedRewards.clear();
    _isDisplaying = false;
    _isTurnForAll = false;
    _turn.reset();
}

// --- What there is to tell ---

void EventsManager::refresh() {
    _isListRequested = false;
    handleUserState();
}

void EventsManager::handleUserState() {
    if (!Core::userState().isIdle())
        return;
    if (!std::exchange(_isListRequested, true))
        requestEvents(true);
    handleScreenChanged(); // A search that he has given up may be over only when he is at home already.
}

void EventsManager::requestEvents(bool isFullList) {
    events::getUserEvents::Request request;
    request.set_full_list(isFullList);
    ServerRequester::ask<events::getUserEvents>(request, {this, &EventsManager::handleEvents});
}

void EventsManager::handleEvents(const events::getUserEvents::Response& answer) {
    for (const auto& message : answer.events()) {
        const auto event = std::make_shared<EventData>(message);
        if (!isToBeShown(*event) || !_knownEvents.insert(event->eventNum()).second)
            continue;
        if (event->isEventUrgent()) {
            _urgentEvents.push_back(event);
            continue;
        }
        _notUrgentEvents.push_back(event);
        waitForTurn();
    }
    tryExtractNextEvent();
}

bool EventsManager::isToBeShown(const EventData& event) {
    const int typeId = event.userEvent().event_id();
    if (!event.templateDic()) {
        Logger::logError(this, "No words for events of type " + std::to_string(typeId));
        return false;
    }
    return !event.isRead() && !isContentLocked(typeId);
}

// --- One after another ---

void EventsManager::waitForTurn() {
    PopupWindowManager::getInstance().addPopupToQueue(PopupWindowTypes::TYPE_EVENT, {this, &EventsManager::beginTurn});
}

/// One for all of them.
void EventsManager::beginTurn(const Turn& turn) {
    _turn = turn;
    _isTurnForAll = true;
    tryExtractNextEvent();
}

void EventsManager::endTurn() {
    if (std::exchange(_isTurnForAll, false) && !_notUrgentEvents.empty())
        waitForTurn();
    std::exchange(_turn, std::nullopt); // Whatever comes next may take another one.
}

/// On the map too: what was won there is celebrated there.
void EventsManager::handleScreenChanged() {
    const std::string screen = ScreenManager::getInstance().currentScreenName();
    if (screen != ScreenNames::MAIN && screen != ScreenNames::PVE_MAP && !_isWaitingForScreen)
        return;
    goOn();
}

/// What was in the way is gone.
void EventsManager::goOn() {
    showCurrentEvent();
    tryExtractNextEvent();
}

void EventsManager::tryExtractNextEvent() {
    while (!_currentEvent && !_isDisplaying && takeNextEvent())
        showCurrentEvent();
    if (!_currentEvent)
        endTurn();
}

bool EventsManager::takeNextEvent() {
    auto& queue = _urgentEvents.empty() && _isTurnForAll ? _notUrgentEvents : _urgentEvents;
    if (queue.empty())
        return false;
    _currentEvent = queue.front();
    queue.pop_front();
    if (!_turn)
        _turn = PopupWindowManager::getInstance().takeTurn(PopupWindowTypes::TYPE_EVENT);
    return true;
}

void EventsManager::showCurrentEvent() {
    if (_isDisplaying || !_currentEvent || !Core::userState().isIdle() ||
        SlotsManager::getInstance().wheelSpinningNow())
        return;
    // Two screens at once: one of them would be lost.
    _isWaitingForScreen = ScreenManager::getInstance().isOpeningScreen();
    if (_isWaitingForScreen)
        return;
    const int typeId = _currentEvent->userEvent().event_id();
    Logger::logInfo(this, "showEventWindow() typeId: " + std::to_string(typeId));
    if (typeId == EventsConsts::ID_ACCOUNTS_MERGED)
        IPlayerWindows::getInstance().closeMergeKey();
    _isDisplaying = true;
    bool isShown = false;
    platform::Guard::run([&] { // All other windows wait behind it.
        isShown = typeId == EventsConsts::ID_NEW_LEVEL ? IPlayerWindows::getInstance().showNewLevel() : openScreen();
    });
    if (isShown)
        return;
    _isDisplaying = false; // It stays unread: perhaps the next session can show it.
    _currentEvent = nullptr;
}

bool EventsManager::openScreen() {
    const auto params = std::make_shared<BaseEventScreenParams>(_currentEvent);
    const auto isSeen = std::make_shared<bool>(false);
    params->openCallback = {this, [isSeen] { *isSeen = true; }};
    params->closeCallback = whileAlive([this, isSeen] {
        if (_closing.isRunning())
            finishCurrentEvent(); // At once: the next one takes its place, without home in between.
        else if (!*isSeen)
            _isDisplaying = false; // Another screen came first: later, then.
    });
    return ScreenManager::getInstance().openScreenByName(screenOf(_currentEvent->userEvent().event_id()), params);
}

void EventsManager::handleCloseCurrentEventWindow() {
    if (core::GameManagersController::getInstance().allManagersInited()) // Else it was not the player who closed it.
        _closing.start(0, {this, &EventsManager::finishCurrentEvent});
}

void EventsManager::finishCurrentEvent() {
    _closing.stop();
    _isDisplaying = false;
    if (const auto event = std::exchange(_currentEvent, nullptr)) {
        event->setAsRead();
        reportIfRead(event);
    }
    tryExtractNextEvent();
    if (!_isDisplaying)
        raise(ALL_EVENT_WINDOWS_CLOSED);
}

/// For who has read it the server keeps no gifts. Without them it stays unread, and the next session tells of it again.
void EventsManager::reportIfRead(const EventPtr& event) {
    if (!event->isRead() || !event->isRewardsTaken())
        return;
    events::readEvent::Request request;
    request.set_event_num(event->eventNum());
    request.set_post(false);
    ServerRequester::ask<events::readEvent>(request, {},
        {this, [this, event](int errorCode) { handleNotRead(*event, errorCode); }},
        {.isQuiet = true, .isUrgent = true, .isOptional = true});
}

void EventsManager::handleNotRead(const EventData& event, int errorCode) {
    if (errorCode != events::readEvent::Errors::EVENT_EXPIRED)
        return;
    const auto type = dic().getEventType(event.userEvent().event_id());
    if (type && (event.userEvent().rewards_size() > 0 || type->read_rewards_size() > 0))
        IPlayerWindows::getInstance().showEventExpired({this, &EventsManager::tryExtractNextEvent});
}

void EventsManager::getEventReward(const EventPtr& event) {
    if (event->isRewardsTaken() || !_awaitedRewards.insert(event->eventNum()).second)
        return;
    events::getEventReward::Request request;
    request.set_event_num(event->eventNum());
    using Errors = events::readEvent::Errors;
    static const std::vector<int> NOTHING_MORE{
        Errors::EVENT_NOT_FOUND, Errors::REWARD_ALREADY_TAKEN, Errors::EVENT_EXPIRED};
    ServerRequester::ask<events::getEventReward>(request, {this, [this, event] { handleRewardAnswered(event, true); }},
        whileAlive([this, event](int errorCode) {
            handleRewardAnswered(event, std::ranges::count(NOTHING_MORE, errorCode) > 0);
        }),
        {.expected = NOTHING_MORE, .isUrgent = true});
}

void EventsManager::handleRewardAnswered(const EventPtr& event, bool isTaken) {
    _awaitedRewards.erase(event->eventNum());
    if (!isTaken)
        return;
    event->setAsRewardTaken();
    reportIfRead(event); // The player may have been faster.
}

// --- To look at announcements without a reason ---

bool EventsManager::executeDebugCommand(const std::vector<std::string>& words) {
    const std::string what = words.empty() ? "" : words[0];
    EventData::Message event;
    event.set_event_num(1);
    auto& reward = *event.add_rewards();
    if (what == "message") {
        event.set_event_id(EventsConsts::ID_SYSTEM_EVENT);
        event.add_str_params(R"({"en":{"title":"Great news!","text":"This is very cool news.",)"
                             R"("image":"news/ru/quality_chests_news.png"},"ru":{"title":"Отличные новости!",)"
                             R"("text":"Это очень классная новость.","image":"news/ru/quality_chests_news.png"}})");
        reward.set_reward_id(Kind::RESOURCES);
        reward.add_params(100);
    } else if (what == "medal") {
        event.set_event_id(EventsConsts::ID_REWARDED_VIDEO);
        event.add_int_params(94);
        event.add_int_params(1);
        reward.set_reward_id(Kind::UNLOCKABLE_CONTAINER_ADVANCED);
        reward.add_params(1);
    } else {
        return false;
    }
    const auto show = [this, event] {
        _currentEvent = std::make_shared<EventData>(event);
        showCurrentEvent();
    };
    _test = display::FrameClock::game().delayCall({this, show}, TEST_DELAY);
    return true;
}

} // namespace game::managers
