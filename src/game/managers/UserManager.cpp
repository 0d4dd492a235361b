#include "game/managers/UserManager.h"

#include "corelib/DateUtil.h"
#include "corelib/Logger.h"
#include "corelib/ObjectUtil.h"
#include "game/core/Core.h"
#include "game/core/GameErrorsProcessor.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AuthorizationManager.h"
#include "game/managers/BillingManager.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/DailyQuestsManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/RateGameManager.h"
#include "game/managers/RatingManager.h"
#include "game/managers/SkinsManager.h"
#include "game/managers/TriggersManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenParams.h"
#include "proto/common.pb.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/main.pb.h"
#include "proto/services.pb.h"
#include "services/analytics/Analytics.h"
#include "services/analytics/IAmplitudeController.h"

#include <algorithm>

namespace game::managers {

using core::Core;
using core::ResourcesData;
using corelib::Logger;
using corelib::ObjectUtil;
using corelib::Properties;
using navigation::ScreenManager;
using navigation::ShopScreenParams;
namespace main = proto::main;
namespace common = proto::common;

namespace {

constexpr int MAIN = main::ModId::MODULE_ID;

} // namespace

UserManager& UserManager::getInstance() {
    static const auto instance = platform::create<UserManager>();
    return *instance;
}

void UserManager::initInstance() {
    _medalRewardsIndicator = platform::create<ManagerChangesIndicator>();
}

// --- The session's start ---

void UserManager::handleInit() {
    _isStartInfoIn = false;
    _earlyEvents.clear();
    Core::connection().addModuleAllEventsHandler(MAIN, {this, &UserManager::handleServerEvent});
    requestGetUserInfo({this, &UserManager::handleStartUserInfo});
}

void UserManager::handleDeinit() {
    Core::connection().removeModuleAllEventHandler(MAIN, {this, &UserManager::handleServerEvent});
}

void UserManager::requestGetUserInfo(platform::Callback<void(StartUserInfo&)> callback, int userId) {
    main::getStartUserInfo::Request request;
    if (userId > 0)
        request.set_user_id(userId);
    ServerRequester::ask<main::getStartUserInfo>(request, std::move(callback));
}

void UserManager::handleStartUserInfo(StartUserInfo& info) {
    _isAnotherPlayer = _userInfo && _userInfo->user_id() != info.user_info().user_id();
    if (_isAnotherPlayer)
        TriggersManager::getInstance().forgetPlayer();

    _startUserInfo = std::make_shared<const StartUserInfo>(info);
    _userInfo = std::make_unique<common::UserInfo>(info.user_info());
    _resources = ResourcesData(info.balance());
    _isNickChanged = info.nick_changed();
    setSkillCache(info.skill_cache_info());

    _medalsById.clear();
    for (const auto& medal : info.medals())
        _medalsById.emplace(medal.medal_id(), MedalState{medal.rank_id(), medal.reward_taken()});
    updateMedalRewards();

    TriggersManager::getInstance().processTriggerValues(info.trigger_values());
    AuthorizationManager::getInstance().saveUserId(userId());
    ContentLockManager::getInstance().setStartUserInfo({info.content_lock().begin(), info.content_lock().end()});
    sendProperties(getFullUserPropertiesForLogging());

    _isStartInfoIn = true;
    for (const auto& event : std::exchange(_earlyEvents, {}))
        applyServerEvent(event.id, event.message.get());
    completeInit();
}

// --- What the server tells meanwhile ---

void UserManager::handleServerEvent(int eventId, Message* event) {
    if (!event)
        return;
    if (_isStartInfoIn) {
        applyServerEvent(eventId, event);
        return;
    }
    std::shared_ptr<Message> copy(event->New());
    copy->CopyFrom(*event);
    _earlyEvents.push_back({eventId, std::move(copy)});
}

void UserManager::applyServerEvent(int eventId, Message* event) {
    using Ids = main::EventIds;
    switch (eventId) {
    case Ids::RELOAD: {
        const auto& files = dynamic_cast<main::ReloadEvent&>(*event).dicts();
        dic().reload({files.begin(), files.end()});
        break;
    }
    case Ids::BALANCE_CHANGED: {
        const ResourcesData balance(dynamic_cast<main::BalanceChangedEvent&>(*event).new_balance());
        auto added = balance;
        added.subtraction(_resources).removeNegative();
        if (!added.isZero())
            raise(RESOURCES_ADDED_BY_EVENT, added);
        setBalance(balance);
        break;
    }
    case Ids::SKILL_CACHE_CHANGED:
        setSkillCache(dynamic_cast<main::SkillCacheChangedEvent&>(*event).skill_cache_info());
        _userInfo->set_strength(_skillCacheStrength);
        TriggersManager::getInstance().setTriggerValue(TriggerConsts::CURRENT_LEVEL, _skillCacheStrength);
        raise(SKILLS_CHANGED);
        sendProperties({{"level", userLevel()}});
        break;
    case Ids::MEDAL_STATE_CHANGED:
        changeMedal(dynamic_cast<main::MedalStateChangedEvent&>(*event));
        break;
    case Ids::APPEARANCE_CHANGED:
        changeAppearance(dynamic_cast<main::AppearanceChangedEvent&>(*event).avatar_id());
        break;
    case Ids::RESOURCE_LIMIT_CHANGED:
        requestGetBalance();
        break;
    default: // Other managers'.
        break;
    }
}

void UserManager::changeAppearance(int avatarId) {
    _userInfo->set_avatar_id(avatarId);
    if (const auto avatar = dic().getAvatar(avatarId))
        _userInfo->set_cult_id(avatar->cult_id());
    else
        Logger::logError(this, "There is no avatar " + std::to_string(avatarId));
    raise(USER_INFO_CHANGED);
}

// --- The card ---

int UserManager::userId() const {
    return _userInfo ? _userInfo->user_id() : 0;
}
std::string UserManager::nick() const {
    return _userInfo ? _userInfo->nick() : "unknown";
}
int UserManager::avatarId() const {
    return _userInfo ? _userInfo->avatar_id() : 0;
}
int UserManager::cultId() const {
    return _userInfo ? _userInfo->cult_id() : 0;
}
int UserManager::gender() const {
    return _userInfo ? _userInfo->gender() : 0;
}
int UserManager::userLevel() const {
    return _skillCacheStrength;
}

bool UserManager::isPremium() const {
    return TriggersManager::getInstance().getTriggerValue(dic().getParameterInt("daily.premium_trigger_id")) != 0;
}

bool UserManager::isTutorialCompleted() const {
    return TriggersManager::getInstance().getTriggerValue(dic().getParameterInt("combat.pve.trigger_need_tutorial")) ==
           0;
}

void UserManager::setSkillCache(const main::SkillCacheInfo& skillCacheInfo) {
    _skillCacheStrength = skillCacheInfo.strength();
    const auto& mods = skillCacheInfo.modifiers().mods();
    _userSkills.assign(mods.begin(), mods.end());
}

int UserManager::getUserSkillValue(int skillId) const {
    return skillId > 0 && size_t(skillId) <= _userSkills.size() ? _userSkills[size_t(skillId) - 1] : 0;
}

bool UserManager::requestChangeUserInfo(const Changes& changes, Handler succeeded, Handler failed) {
    using Request = proto::services::changeUserInfo::Request;
    using Response = proto::services::changeUserInfo::Response;
    Request request;
    auto& wished = *request.mutable_user_info();
    if (!changes.nick.empty() && changes.nick != nick())
        wished.set_nick(changes.nick);
    if (changes.cultId != -1 && changes.cultId != cultId())
        wished.set_cult_id(changes.cultId);
    if (changes.gender != -1)
        wished.set_gender(changes.gender);
    if (!wished.has_nick() && !wished.has_cult_id() && !wished.has_gender())
        return false;

    ServerRequester::ask<proto::services::changeUserInfo>(request,
        {this,
            [this, succeeded](const Response& answer) {
                const auto& changed = answer.user_info();
                if (changed.has_nick()) {
                    _userInfo->set_nick(changed.nick());
                    _isNickChanged = true;
                }
                if (changed.has_cult_id())
                    _userInfo->set_cult_id(changed.cult_id());
                if (changed.has_gender())
                    _userInfo->set_gender(changed.gender());
                if (changed.has_cult_id() || changed.has_gender()) {
                    updateAvatar();
                    SkinsManager::getInstance().setCurrentGender(cultId(), gender());
                }
                sendProperties({{"avatar_id", cultId()}});
                succeeded();
                raise(USER_INFO_CHANGED);
            }},
        {this, [this, failed] {
             updateAvatar();
             failed();
         }});
    return true;
}

void UserManager::updateAvatar() {
    if (const auto avatar = dic().getAvatarByCultAndGender(cultId(), gender()))
        _userInfo->set_avatar_id(avatar->avatar_id());
    else
        Logger::logError(this,
            "Not available any avatar by cult:" + std::to_string(cultId()) + " and gender:" + std::to_string(gender()));
}

// --- The balance ---

void UserManager::setBalance(ResourcesData balance) {
    _resources = std::move(balance);
    raise(RESOURCES_CHANGED);
    sendProperties(balanceProperties());
}

void UserManager::requestGetBalance() {
    ServerRequester::ask<main::getBalance>(
        {this, [this](const main::getBalance::Response& answer) { setBalance(ResourcesData(answer.balance())); }});
}

void UserManager::fakeAddResources(const ResourcesData& resources, bool positive) {
    if (resources.isZero())
        return;
    if (positive)
        _resources.addition(resources);
    else
        _resources.subtraction(resources);
    raise(RESOURCES_CHANGED);
}

bool UserManager::checkResourcesAndShowWindow(const ResourcesData& price) {
    if (hasResources(price))
        return true;
    auto lacking = price;
    lacking.subtraction(_resources);
    Core::windows().showNotEnoughResource(lacking.getResourceId());
    return false;
}

bool UserManager::canOpenBank(int resourceId) const {
    const auto& locks = ContentLockManager::getInstance();
    switch (resourceId) {
    case common::Resources::COINS:
        return !locks.isLocked(ContentLockConsts::SLOTS) && !locks.isLocked(ContentLockConsts::SHOP);
    case common::Resources::DIAMONDS:
        return !locks.isLocked(ContentLockConsts::SHOP);
    default: {
        const auto resource = dic().getResource(resourceId);
        return resource && resource->has_option_id();
    }
    }
}

void UserManager::openBank(int resourceId) {
    if (resourceId != common::Resources::COINS && resourceId != common::Resources::DIAMONDS) {
        Core::windows().showBuyResource(resourceId);
        return;
    }
    Core::windows().closeInfoWindows();
    ScreenManager::getInstance().openScreenByName("shop", std::make_shared<ShopScreenParams>("bank", "runies"));
}

// --- Medals ---

int UserManager::getMedalRankId(int medalId) const {
    const auto found = _medalsById.find(medalId);
    return found == _medalsById.end() ? 0 : found->second.rankId;
}

namespace {

UserManager::MedalRank findRank(const std::shared_ptr<const main::dictionaryData::Medal>& medal, int rankId) {
    if (!medal)
        return nullptr;
    const auto found =
        std::ranges::find_if(medal->medal_ranks(), [&](const auto& rank) { return rank.rank_id() == rankId; });
    return found == medal->medal_ranks().end() ? nullptr : UserManager::MedalRank(medal, &*found);
}

} // namespace

UserManager::MedalRank UserManager::getCurrentMedalRank(int medalId) const {
    return findRank(dic().getMedal(medalId), getMedalRankId(medalId));
}

UserManager::MedalRank UserManager::getNextMedalRank(int medalId) const {
    const auto next = findRank(dic().getMedal(medalId), getMedalRankId(medalId) + 1);
    return next ? next : getCurrentMedalRank(medalId);
}

bool UserManager::isMedalCompleted(int medalId) const {
    const auto next = getNextMedalRank(medalId);
    return _medalsById.contains(medalId) && next && next->rank_id() == getMedalRankId(medalId);
}

bool UserManager::medalHasRewards(int medalId) const {
    const auto found = _medalsById.find(medalId);
    return found != _medalsById.end() && !found->second.isRewardTaken;
}

int UserManager::completedMedals() const {
    return int(std::ranges::count_if(_medalsById, [this](const auto& medal) { return isMedalCompleted(medal.first); }));
}

void UserManager::changeMedal(const main::MedalStateChangedEvent& event) {
    if (event.achived())
        _medalsById[event.medal_id()] = {event.rank_id(), event.reward_taken()};
    else
        _medalsById.erase(event.medal_id());
    updateMedalRewards();
    raise(MEDAL_CHANGED, event.medal_id());
}

void UserManager::updateMedalRewards() {
    _medalRewardsIndicator->setChanges(
        std::ranges::any_of(_medalsById, [](const auto& medal) { return !medal.second.isRewardTaken; }));
}

void UserManager::requestTakeMedalReward(int medalId, Handler succeeded, Handler failed) {
    main::takeMedalReward::Request request;
    request.set_medal_id(medalId);
    const auto rank = getCurrentMedalRank(medalId); // The medal may have moved on when the answer comes.
    ServerRequester::ask<main::takeMedalReward>(request,
        {this,
            [this, medalId, rank, succeeded] {
                succeeded();
                if (!rank)
                    return;
                ResourcesData received;
                for (const auto& reward : rank->rewards()) {
                    if (reward.reward_id() == common::reward::Id::RESOURCES)
                        received.addition(ResourcesData(reward.params()));
                }
                auto properties = getFullUserPropertiesForLogging();
                properties.set("medal_id", medalId);
                properties.set("rank_id", rank->rank_id());
                received.addToLogProperties(properties, "received");
                services::Analytics::event("medal", "reward taken", properties);
            }},
        failed, {.isQuiet = true});
}

// --- Analytics ---

void UserManager::sendProperties(Properties properties) const {
    if (const auto& analytics = services::Analytics::getControllerForAmplitude())
        analytics->setUserProperties(properties);
}

Properties UserManager::balanceProperties() const {
    Properties properties{{"experience", _resources.experience()}};
    _resources.addToLogProperties(properties);
    return properties;
}

Properties UserManager::getFullUserPropertiesForLogging() const {
    Properties properties{{"user_id", userId()}, {"nick", nick()}, {"local_time", corelib::DateUtil::getTimeString()},
        {"level", userLevel()}, {"avatar_id", cultId()}};
    ObjectUtil::appendPropertiesToObject(properties, balanceProperties());
    for (const auto& part : {RatingManager::getInstance().getPropertiesForLogging(),
             TriggersManager::getInstance().getPropertiesForLogging(),
             DailyQuestsManager::getInstance().getPropertiesForLogging(),
             AuthorizationManager::getInstance().getPropertiesForLogging(),
             BillingManager::getInstance().getPropertiesForLogging(),
             RateGameManager::getInstance().getPropertiesForLogging(),
             ItemsManager::getInstance().getPropertiesForLogging(), _campaignProperties()})
        ObjectUtil::appendPropertiesToObject(properties, part);
    return properties;
}

} // namespace game::managers
