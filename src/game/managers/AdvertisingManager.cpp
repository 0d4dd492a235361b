#include "game/managers/AdvertisingManager.h"

#include "corelib/GameCookie.h"
#include "corelib/Logger.h"
#include "corelib/StageProvider.h"
#include "game/data/VideoAdPlaces.h"
#include "game/managers/ContentLockManager.h"
#include "platform/Application.h"
#include "platform/device/Services.h"
#include "proto/common.pb.h"

#include <algorithm>

namespace game::managers {

using corelib::GameCookie;
using corelib::Logger;
using data::VideoAdPlaces;
using platform::RewardedVideoService;
using Kind = proto::common::reward::Id;

namespace {

constexpr std::string_view SCOPE = "scope_ad";

struct Place {
    std::string_view name;
    int mostADay;
    int rewardId;
    std::vector<int> rewardParams;
};

const Place* findPlace(const std::string& name) {
    static const std::vector<Place> PLACES{{VideoAdPlaces::MAIN, 10, Kind::RESOURCES, {0, 1}},
        {VideoAdPlaces::SLOTS, 1, Kind::GIVE_SLOT_MACHINE_TICKETS, {1}},
        {VideoAdPlaces::CHEST, 10, Kind::UNLOCKABLE_CONTAINER_ADVANCED, {-30}}};
    const auto found = std::ranges::find(PLACES, name, &Place::name);
    return found == PLACES.end() ? nullptr : &*found;
}

/// In UTC, by the device's clock.
int today() {
    constexpr int64_t MILLISECONDS_A_DAY = 86'400'000;
    return int(platform::Loop::current().clock().wallMilliseconds() / MILLISECONDS_A_DAY);
}

/// Videos of today. What can't be read counts as none.
int shownToday(const std::string& place) {
    const auto stored = GameCookie::getObject(place, SCOPE);
    const auto number = [&](const char* name) {
        const auto* value = stored.object() ? stored.object()->find(name) : nullptr;
        return value && value->number() ? int(*value->number()) : 0;
    };
    return number("day") == today() ? number("impressions") : 0;
}

} // namespace

AdvertisingManager& AdvertisingManager::getInstance() {
    static const auto instance = platform::create<AdvertisingManager>();
    return *instance;
}

void AdvertisingManager::initialize(int userId) {
    _awaitedReward.end(); // It was another session.
    auto* service = RewardedVideoService::current();
    if (!service)
        return;
    service->setUserId(std::to_string(userId));
    if (service->hasEventListener(RewardedVideoService::REWARDED))
        return; // It has been running since an earlier session.
    init();
    listenTo(*service);
    service->start(platform::Application::getInstance().descriptor("advertsKey"));
    corelib::StageProvider::addCallbackForActivate({service, &RewardedVideoService::handleResumed});
    corelib::StageProvider::addCallbackForDeactivate({service, &RewardedVideoService::handleSuspended});
    corelib::StageProvider::addCallbackForActivate({this, &AdvertisingManager::offerAnew}); // It may be another day.
}

void AdvertisingManager::listenTo(platform::EventDispatcher& service) {
    for (const auto type : {RewardedVideoService::OPENED, RewardedVideoService::STARTED, RewardedVideoService::ENDED,
             RewardedVideoService::REWARDED, RewardedVideoService::CLOSED, RewardedVideoService::CLICKED,
             RewardedVideoService::SHOW_FAILED, RewardedVideoService::AVAILABILITY_CHANGED})
        service.addEventListener(type, {this, &AdvertisingManager::handleNotice});
}

bool AdvertisingManager::canWatchVideoAtPlace(const std::string& place) const {
    const auto* known = findPlace(place);
    if (_awaitedReward || !known || shownToday(place) >= known->mostADay)
        return false;
    if (place == VideoAdPlaces::MAIN && ContentLockManager::getInstance().isLocked(ContentLockConsts::REWARDED_VIDEO))
        return false;
    auto* service = RewardedVideoService::current();
    return service && service->isAvailable();
}

void AdvertisingManager::watchVideoAtPlace(const std::string& place) {
    if (!canWatchVideoAtPlace(place))
        return;
    Logger::logInfo(this, "watch video at place: " + place);
    _awaitedReward.begin({this, &AdvertisingManager::endWait}); // Its time stands while the video covers the game.
    const int impressions = shownToday(place) + 1;              // Also when it fails: it was asked for.
    Logger::logInfo(this,
        "increment impression, day: " + std::to_string(today()) + ", impressions: " + std::to_string(impressions));
    GameCookie::setValue(
        place, corelib::Properties{{"day", today()}, {"impressions", impressions}}, SCOPE, GameCookie::Flush::NOW);
    RewardedVideoService::current()->show(place);
}

void AdvertisingManager::handleNotice(const platform::ServiceEvent& notice) {
    Logger::logInfo(this, std::string(notice.type()) + ": " + notice.text);
    const bool isLate = notice.type() == RewardedVideoService::REWARDED && !_awaitedReward;
    if (isLate || notice.type() == RewardedVideoService::SHOW_FAILED)
        endWait();
    else if (notice.type() == RewardedVideoService::AVAILABILITY_CHANGED)
        offerAnew();
}

void AdvertisingManager::offerAnew() {
    if (!_awaitedReward)
        raise(EVENT_VIDEO_AD_CHANGED);
}

void AdvertisingManager::processVideoRewardDataFromServer() {
    Logger::logInfo(this, "process video reward data from server");
    endWait();
}

void AdvertisingManager::endWait() {
    Logger::logInfo(this, "unlock");
    _awaitedReward.end();
    raise(EVENT_VIDEO_AD_CHANGED);
}

std::vector<proto::common::Reward> AdvertisingManager::getRewardsForPlace(const std::string& place) {
    const auto* known = findPlace(place);
    if (!known)
        return {};
    proto::common::Reward reward;
    reward.set_reward_id(known->rewardId);
    reward.mutable_params()->Add(known->rewardParams.begin(), known->rewardParams.end());
    return {reward};
}

} // namespace game::managers
