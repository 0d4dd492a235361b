#include "game/managers/UserManager.h"

#include "corelib/DateUtil.h"
#include "corelib/Logger.h"
#include "corelib/ObjectUtil.h"
#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AuthorizationManager.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/TriggersManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/IPlayerWindows.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "proto/Codec.h"
#include "proto/common.pb.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/main.pb.h"
#include "proto/services.pb.h"

namespace game::managers {

using core::Core;
using core::ResourcesData;
using corelib::Logger;
using corelib::ObjectUtil;
using corelib::Properties;
using navigation::IPlayerWindows;
using navigation::ScreenManager;
using navigation::ShopBankTabs;
using navigation::ShopScreenParams;
using navigation::ShopScreenTabs;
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
    GameManager::initInstance();
    UserProperties::addPart({this, &UserManager::getPropertiesForLogging});
}

// --- The session's start ---

void UserManager::handleInit() {
    _isStartInfoIn = false;
    _earlyEvents.clear();
    listenToServer(MAIN, {this, &UserManager::handleServerEvent});
    requestGetUserInfo({this, &UserManager::handleStartUserInfo});
}

void UserManager::requestGetUserInfo(platform::Callback<void(StartUserInfo&)> callback, int userId) {
    main::getStartUserInfo::Request request;
    if (userId > 0)
        request.set_user_id(userId);
    ServerRequester::ask<main::getStartUserInfo>(request, std::move(callback));
}

void UserManager::handleStartUserInfo(StartUserInfo& info) {
    _isAnotherPlayer = _userInfo && _userInfo->user_id() != info.user_info().user_id();
    _startUserInfo = std::make_shared<const StartUserInfo>(info);
    _userInfo = std::make_unique<common::UserInfo>(info.user_info());
    _resources = ResourcesData(info.balance());
    _isNickChanged = info.nick_changed();
    setSkillCache(info.skill_cache_info());

    TriggersManager::getInstance().setUserId(userId());
    TriggersManager::getInstance().setTriggerValues(info.trigger_values());
    AuthorizationManager::getInstance().saveUserId(userId());
    ContentLockManager::getInstance().setStartUserInfo({info.content_lock().begin(), info.content_lock().end()});
    UserProperties::send(getFullUserPropertiesForLogging());

    _isStartInfoIn = true;
    for (const auto& event : std::exchange(_earlyEvents, {}))
        applyServerEvent(event.id, event.message.get());
    completeInit();
}

void UserManager::refresh() {
    requestGetUserInfo({this, &UserManager::handleLaterUserInfo});
}

void UserManager::handleLaterUserInfo(StartUserInfo& info) {
    _startUserInfo = std::make_shared<const StartUserInfo>(info);
    _isNickChanged = info.nick_changed();
    if (proto::Codec::toText(*_userInfo) != proto::Codec::toText(info.user_info())) {
        *_userInfo = info.user_info();
        raise(USER_INFO_CHANGED);
    }
    TriggersManager::getInstance().setTriggerValues(info.trigger_values());
    ContentLockManager::getInstance().setStartUserInfo({info.content_lock().begin(), info.content_lock().end()});
    changeSkills(info.skill_cache_info());
    changeBalance(ResourcesData(info.balance()));
    raise(START_INFO_CHANGED);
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
    case Ids::BALANCE_CHANGED:
        changeBalance(ResourcesData(dynamic_cast<main::BalanceChangedEvent&>(*event).new_balance()));
        break;
    case Ids::SKILL_CACHE_CHANGED:
        changeSkills(dynamic_cast<main::SkillCacheChangedEvent&>(*event).skill_cache_info());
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

void UserManager::changeSkills(const main::SkillCacheInfo& skillCacheInfo) {
    const auto former = std::pair(_skillCacheStrength, _userSkills);
    setSkillCache(skillCacheInfo);
    _userInfo->set_strength(_skillCacheStrength);
    TriggersManager::getInstance().setTriggerValue(TriggerConsts::CURRENT_LEVEL, _skillCacheStrength);
    if (former == std::pair(_skillCacheStrength, _userSkills))
        return;
    raise(SKILLS_CHANGED);
    UserProperties::send({{"level", userLevel()}});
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
        whileAlive([this, succeeded](const Response& answer) {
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
                raise(LOOK_CHANGED);
            }
            UserProperties::send({{"avatar_id", cultId()}});
            succeeded();
            raise(USER_INFO_CHANGED);
        }),
        whileAlive([this, failed] {
            updateAvatar();
            failed();
        }));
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
    UserProperties::send(balanceProperties());
}

void UserManager::changeBalance(const ResourcesData& balance) {
    if (balance.isEqual(_resources))
        return;
    auto added = balance;
    added.subtraction(_resources).removeNegative();
    if (!added.isZero())
        raise(RESOURCES_ADDED_BY_EVENT, added);
    setBalance(balance);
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
        IPlayerWindows::getInstance().showBuyResource(resourceId);
        return;
    }
    IPlayerWindows::getInstance().closeInfoWindows();
    const auto params = std::make_shared<ShopScreenParams>(ShopScreenTabs::BANK, ShopBankTabs::RUBIES);
    params->wantedResourceId = resourceId;
    ScreenManager::getInstance().openScreenByName(ScreenNames::SHOP, params);
}

// --- Analytics ---

Properties UserManager::balanceProperties() const {
    Properties properties{{"experience", _resources.experience()}};
    _resources.addToLogProperties(properties);
    return properties;
}

Properties UserManager::getPropertiesForLogging() const {
    Properties properties{{"user_id", userId()}, {"nick", nick()}, {"local_time", corelib::DateUtil::getTimeString()},
        {"level", userLevel()}, {"avatar_id", cultId()}};
    ObjectUtil::appendPropertiesToObject(properties, balanceProperties());
    return properties;
}

Properties UserManager::getFullUserPropertiesForLogging() const {
    return UserProperties::all();
}

} // namespace game::managers
