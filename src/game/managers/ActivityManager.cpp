#include "game/managers/ActivityManager.h"

#include "corelib/Logger.h"
#include "game/core/CombatManagerEvent.h"
#include "game/core/ServerRequester.h"
#include "platform/Error.h"
#include "proto/Codec.h"
#include "proto/common.pb.h"
#include "proto/main.pb.h"

namespace game::managers {

using core::CombatManagerEvent;
using corelib::Logger;
namespace main = proto::main;

ActivityData::ActivityData(const main::Activity& activity) : _activityId(int(activity.activity())) {
    if (!activity.has_request())
        return;
    _matchingInfo = std::make_shared<main::activity::Request>(activity.request());
    if (_matchingInfo->has_backtimer())
        _matchingTimer.emplace(int(_matchingInfo->backtimer()));
}

std::string ActivityData::toString() const {
    return "[ActivityData: activityId: " + std::to_string(_activityId) +
           ", requestInfo: " + (_matchingInfo ? proto::Codec::toText(*_matchingInfo) : "null") + "]";
}

ActivityManager& ActivityManager::getInstance() {
    static const auto instance = platform::create<ActivityManager>();
    return *instance;
}

void ActivityManager::handleInit() {
    _ambiguousStateCounter = 0;
    listen(CombatManagerEvent::dispatcher(), CombatManagerEvent::RETURN_FROM_COMBAT,
        {this, &ActivityManager::requestClearUserState});
    requestActivity();
}

void ActivityManager::handleDeinit() {
    _repeat.stop();
    _activityData = nullptr;
}

void ActivityManager::requestActivity() {
    ServerRequester::ask<main::getUserState>(
        {this, [this](const main::getUserState::Response& answer) { handleActivity(answer.activity()); }});
}

void ActivityManager::handleActivity(const main::Activity& activity) {
    if (activity.activity() == proto::common::Activities::AMBIGUOUS) {
        Logger::logInfo(this, "ambigous state, request again!!!");
        if (++_ambiguousStateCounter > AMBIGUOUS_STATE_LIMIT)
            throw platform::Error("USER_STUCK_IN_AMBIGOUS_STATE");
        _repeat = display::FrameClock::game().delayCall({this, &ActivityManager::requestActivity}, REPEAT_DELAY);
        return;
    }
    Logger::logInfo(this, "user activity received, complete initialization");
    _activityData = std::make_shared<const ActivityData>(activity);
    raise(ACTIVITY_CHANGED);
    completeInit();
}

void ActivityManager::requestClearUserState() {
    ServerRequester::ask<main::clearWinnerLoserStates, proto::common::EmptyResponse>(whileAlive([this] {
        Logger::logInfo(this, "requestClearUserStateCallback, clear currentActivity!!!");
        _activityData = nullptr;
    }));
}

} // namespace game::managers
