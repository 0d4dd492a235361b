#include "game/managers/BillingManager.h"

#include "corelib/GameCookie.h"
#include "corelib/Logger.h"
#include "corelib/StringUtil.h"
#include "corelib/console/DebugCommand.h"
#include "game/core/ClientPlatform.h"
#include "game/core/Core.h"
#include "game/data/PaymentOptionsConsts.h"
#include "game/data/RewardsUtils.h"
#include "game/managers/AuthorizationManager.h"
#include "game/managers/UserManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/IPlayerWindows.h"
#include "game/navigation/PopupWindowManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "platform/formats/NumberText.h"
#include "proto/dictionary/offers.pb.h"
#include "proto/services.pb.h"
#include "services/analytics/Analytics.h"
#include "services/analytics/IAmplitudeController.h"
#include "toolkit/stage/FullScreenController.h"
#include "toolkit/utils/TimeController.h"

#include <algorithm>

namespace game::managers {

namespace offers = proto::services;
using core::ClientPlatform;
using core::Core;
using corelib::GameCookie;
using corelib::Logger;
using corelib::Properties;
using data::PaymentOptionsConsts;
using data::RewardsUtils;
using navigation::IntervalRewardOptionInfoScreenParams;
using navigation::IPlayerWindows;
using navigation::PaymentOptionInfoScreenParams;
using navigation::PopupWindowManager;
using navigation::PopupWindowTypes;
using navigation::ScreenManager;
using navigation::Turn;
using offers::EventIds;
using services::Analytics;
using toolkit::TimeController;

namespace {

constexpr int MODULE = offers::ModId::MODULE_ID;
constexpr std::string_view SO_SEEN_OPTIONS_IDS = "seenOptionsIds";
constexpr int DEBUG_OPTION_SECONDS = 60;
constexpr int NOT_OFFERED = -1; ///< Any more: its time ran out while the player was buying.

constexpr auto SORT_ORDER = [](const BillingManager::PaymentOptionPtr& option) {
    return option->billing_option().sort_order();
};

/// The largest of the option's gifts of this resource.
int amountOf(const proto::main::dictionaryData::PaymentOption& option, int resourceId) {
    const auto resources = RewardsUtils::getResources(option.rewards());
    const auto found = std::ranges::find(resources, resourceId, &data::ResourceRewardData::resourceId);
    return found == resources.end() ? 0 : found->quantity;
}

} // namespace

std::shared_ptr<BillingManager>& BillingManager::instance() {
    static auto instance = platform::create<BillingManager>();
    return instance;
}

void BillingManager::initInstance() {
    GameManager::initInstance();
    UserProperties::addPart({this, &BillingManager::getPropertiesForLogging});
}

void BillingManager::handleInit() {
    if (UserManager::getInstance().isAnotherPlayer()) {
        _personalOptions.clear();
        _personalOptionGroupsData.clear();
        _newPersonalOption.reset();
    }
    listenToServer(MODULE, EventIds::BILLING_OPTION_BOUGHT, {this, &BillingManager::handleOptionBought});
    listenToServer(MODULE, EventIds::NEW_PERSONAL_OPTION, {this, &BillingManager::updatePersonalOptions});
    completeInit();
}

void BillingManager::activate() {
    _seenOptionIds.clear();
    const auto seen = GameCookie::getSet(SO_SEEN_OPTIONS_IDS, GameCookie::SCOPE_BILLING);
    for (const auto& id : seen.texts())
        _seenOptionIds.insert(platform::parseInt(id));
    requestBankOptions();
    corelib::DebugCommand::registerCallback("option", {this, &BillingManager::executeOptionCommand});
    corelib::DebugCommand::registerCallback("options", {this, &BillingManager::executeOptionsCommand});
}

void BillingManager::handleDeinit() {
    _arePersonalOptionsUpdating = false; // Its answer will not come any more.
}

// --- What is offered ---

bool BillingManager::isKnown(int optionId) {
    if (dic().getPaymentOption(optionId))
        return true;
    if (_unknownOptionIds.insert(optionId).second)
        Logger::logWarning(this, "The dictionary lacks offer " + std::to_string(optionId));
    return false;
}

void BillingManager::requestBankOptions() {
    for (const int type : {PaymentOptionsConsts::TYPE_BANK_MISC, PaymentOptionsConsts::TYPE_BANK_CHESTS,
             PaymentOptionsConsts::TYPE_BANK_RUBIES})
        getActiveOptions(type);
}

void BillingManager::getActiveOptions(int optionType, platform::Callback<void(const OptionIds&)> handler) {
    offers::getActiveOptions::Request request;
    request.set_type_id(optionType);
    ServerRequester::ask<offers::getActiveOptions>(request,
        whileAlive([this, optionType, handler = std::move(handler)](offers::getActiveOptions::Response& answer) {
            OptionIds ids;
            std::ranges::copy_if(answer.option_ids(), std::back_inserter(ids), [this](int id) { return isKnown(id); });
            handleActiveOptions(optionType, ids);
            handler(ids);
        }));
}

BillingManager::Tab BillingManager::tabOf(int optionType) {
    switch (optionType) {
    case PaymentOptionsConsts::TYPE_BANK_RUBIES:
        return RUBIES;
    case PaymentOptionsConsts::TYPE_BANK_CHESTS:
        return CHESTS;
    default:
        return MISC;
    }
}

void BillingManager::handleActiveOptions(int optionType, const OptionIds& optionIds) {
    auto& [ids, indicator] = _newOptions[tabOf(optionType)];
    ids.clear();
    std::ranges::copy_if(optionIds, std::inserter(ids, ids.end()), [this](int id) { return !isOptionSeen(id); });
    indicator->setChanges(!ids.empty());
}

void BillingManager::requestGetPaymentOptionRewards(
    int optionId, platform::Callback<void(const std::vector<proto::common::Reward>&)> callback) {
    offers::getPaymentOptionRewards::Request request;
    request.set_option_id(optionId);
    ServerRequester::ask<offers::getPaymentOptionRewards>(
        request, whileAlive([callback = std::move(callback)](const offers::getPaymentOptionRewards::Response& answer) {
            callback({answer.rewards().begin(), answer.rewards().end()});
        }));
}

std::vector<BillingManager::PaymentOptionPtr> BillingManager::getPaymentOptionsForResource(
    const OptionIds& activeOptionIds, int resourceId) {
    std::vector<PaymentOptionPtr> options;
    for (const int id : activeOptionIds)
        if (const auto option = dic().getPaymentOption(id); option && amountOf(*option, resourceId) != 0)
            options.push_back(option);
    std::ranges::stable_sort(options, {}, SORT_ORDER);
    return options;
}

BillingManager::PaymentOptionPtr BillingManager::getMinimalPaymentOptionForResource(
    const OptionIds& activeOptionIds, int resourceId, int amount) {
    auto options = getPaymentOptionsForResource(activeOptionIds, resourceId);
    if (options.empty() || amount == 0)
        return options.empty() ? nullptr : options.front();
    const auto last = options.back();
    std::erase_if(options, [&](const auto& option) { return amountOf(*option, resourceId) < amount; });
    const auto least =
        std::ranges::min_element(options, {}, [&](const auto& option) { return amountOf(*option, resourceId); });
    return least == options.end() ? last : *least;
}

void BillingManager::getActiveMinimalPaymentOptionForResource(
    platform::Callback<void(const PaymentOptionPtr&)> handler, int resourceId, int amount) {
    getActiveOptions(PaymentOptionsConsts::TYPE_HEADER,
        whileAlive([handler = std::move(handler), resourceId, amount](const OptionIds& ids) {
            handler(getMinimalPaymentOptionForResource(ids, resourceId, amount));
        }));
}

int BillingManager::getSocialPriceForOption(int optionId) {
    const auto option = dic().getBillingOption(optionId);
    if (!option)
        return 0;
    const auto price = std::ranges::find(
        option->social_prices(), ClientPlatform::ID, &proto::main::dictionaryData::SocialPrice::social_id);
    return price == option->social_prices().end() ? 0 : price->social_price();
}

std::string BillingManager::getPriceStringForOption(int optionId) const {
    const int price = getSocialPriceForOption(optionId);
    const auto currency = dic().getSocialCurrencyTitleById(ClientPlatform::ID);
    const auto title = currency ? corelib::StringUtil::declension(price, currency->title()) : "";
    return std::to_string(price) + (title.empty() ? "" : " " + title);
}

// --- What the player has not looked at yet ---

void BillingManager::setOptionSeen(int optionId) {
    _seenOptionIds.insert(optionId);
    for (auto& [ids, indicator] : _newOptions) {
        ids.erase(optionId);
        indicator->setChanges(!ids.empty());
    }
}

void BillingManager::saveSeenOptions() const {
    corelib::Set ids;
    for (const int id : _seenOptionIds)
        ids.add(id);
    GameCookie::setSet(SO_SEEN_OPTIONS_IDS, ids, GameCookie::SCOPE_BILLING, GameCookie::Flush::NOW);
}

bool BillingManager::executeOptionsCommand(const std::vector<std::string>& words) {
    if (words.empty() || words[0] != "reset")
        return false;
    clearSeenOptions();
    saveSeenOptions();
    requestBankOptions();
    return true;
}

// --- Buying ---

void BillingManager::buyPaymentOption(const PaymentOptionPtr& option, bool isToConfirm) {
    if (isToConfirm)
        ScreenManager::getInstance().openScreenByName(ScreenNames::PAYMENT_OPTION_INFO,
            std::make_shared<PaymentOptionInfoScreenParams>(option->billing_option().option_id()));
    else
        buy(option);
}

void BillingManager::buyIntervalRewardOption(const IntervalOptionPtr& option, bool isToConfirm) {
    if (isToConfirm)
        ScreenManager::getInstance().openScreenByName(ScreenNames::INTERVAL_REWARD_OPTION_INFO,
            std::make_shared<IntervalRewardOptionInfoScreenParams>(option->billing_option().option_id()));
    else
        buy(option);
}

template <class OptionPtr>
void BillingManager::buy(const OptionPtr& option) {
    if (option->price().empty())
        drawMoneyReal(option->billing_option());
    else
        requestBuyRewardOption(option->billing_option().option_id());
}

void BillingManager::requestBuyRewardOption(int optionId, Handler callback) {
    offers::buyRewardOption::Request request;
    request.set_option_id(optionId);
    const Handler done = whileAlive([this, callback = std::move(callback)] {
        updatePersonalOptions();
        callback();
    });
    ServerRequester::ask<offers::buyRewardOption>(request,
        {this,
            [this, done] {
                raise(RESOURCE_REWARD_OPTION_BOUGHT);
                done();
            }},
        whileAlive([done](int errorCode) {
            if (errorCode == NOT_OFFERED)
                IPlayerWindows::getInstance().showOfferExpired();
            done();
        }),
        {.expected = {NOT_OFFERED}});
}

void BillingManager::drawMoneyReal(const BillingOption& option) {
    Logger::logInfo(this, "drawMoneyReal() optionId: " + std::to_string(option.option_id()));
    if (!Core::platformDataProvider())
        return;
    UserProperties::sendEvent("platform", "payment dialog", {{"option_id", option.option_id()}});
    toolkit::FullScreenController::getInstance().switchToNormal(); // The dialogue may lie beside the game.
    showPaymentDialog(option);
}

void BillingManager::showPaymentDialog(const BillingOption&) {
    Core::platformDataProvider()->showPaymentDialog({});
}

void BillingManager::handleOptionBought(const offers::BillingOptionBoughtEvent& event) {
    const int optionId = event.option_id();
    if (dic().getPaymentOption(optionId))
        raise(PAYMENT_OPTION_BOUGHT, optionId);
    else if (dic().getIntervalRewardOption(optionId))
        raise(INTERVAL_REWARD_OPTION_BOUGHT, optionId);
    updatePersonalOptions();
}

void BillingManager::requestActivatePromoCode(
    const std::string& promoCode, Handler succeeded, platform::Callback<void(int errorCode)> failed) {
    offers::activatePromoCode::Request request;
    request.set_promo_code(promoCode);
    ServerRequester::ask<offers::activatePromoCode>(
        request, std::move(succeeded), std::move(failed), {.isQuiet = true});
}

// --- For this player alone ---

const PersonalOptionGroupData* BillingManager::getPersonalOptionGroup(int groupId) const {
    const auto group = std::ranges::find(_personalOptionGroupsData, groupId, &PersonalOptionGroupData::groupId);
    return group == _personalOptionGroupsData.end() ? nullptr : &*group;
}

void BillingManager::updatePersonalOptions() {
    if (std::exchange(_arePersonalOptionsUpdating, true))
        return;
    ServerRequester::ask<offers::getPersonalOptions>(
        {this, &BillingManager::handlePersonalOptions}, {this, [this] { _arePersonalOptionsUpdating = false; }});
}

void BillingManager::handlePersonalOptions(const offers::getPersonalOptions::Response& answer) {
    _arePersonalOptionsUpdating = false;
    setPersonalOptions(readPersonalOptions(answer));
}

void BillingManager::setPersonalOptions(std::vector<PersonalOptionData> options) {
    std::erase_if(options, [](const auto& option) { return option.isOver(); });
    const auto known = std::exchange(_personalOptions, std::move(options));
    _personalOptionGroupsData = PersonalOptionGroupData::findIn(_personalOptions);
    findNewPersonalOption(known);
    raise(PERSONAL_OPTIONS_CHANGED);
}

/// It goes at once, however late the server answers.
void BillingManager::handlePersonalOptionEnded() {
    setPersonalOptions(_personalOptions);
    updatePersonalOptions();
}

std::vector<PersonalOptionData> BillingManager::readPersonalOptions(
    const offers::getPersonalOptions::Response& answer) {
    std::vector<PersonalOptionData> options;
    for (const auto& option : answer.personal_options()) {
        if (!isKnown(option.option_id()) || !canOffer(option.option_id()))
            continue;
        std::optional<corelib::CountdownData> countdown;
        if (option.backtimer() != -1) {
            countdown.emplace(option.backtimer());
            TimeController::registerQuestion({this, &BillingManager::handlePersonalOptionEnded}, *countdown);
        }
        options.emplace_back(option.option_id(), countdown);
    }
    std::ranges::stable_sort(options, {}, &PersonalOptionData::sortOrder);
    return options;
}

/// One at a time, and of a group only when all of it is new.
void BillingManager::findNewPersonalOption(const std::vector<PersonalOptionData>& known) {
    const auto isIn = [](const auto& options, const PersonalOptionData& option) {
        return std::ranges::find(options, option.optionId(), &PersonalOptionData::optionId) != options.end();
    };
    const auto groups = PersonalOptionGroupData::findIn(known);
    const auto isNew = [&](const PersonalOptionData& data) {
        const auto option = data.getPaymentOption();
        return !isIn(known, data) &&
               (!option->has_group_id() ||
                   std::ranges::find(groups, option->group_id(), &PersonalOptionGroupData::groupId) == groups.end());
    };
    const auto isAnnounced = [&](const PersonalOptionData& data) {
        return _newPersonalOption && data.optionId() == _newPersonalOption->optionId();
    };
    auto found = std::ranges::find_if(_personalOptions, isAnnounced); // With the time that is left by now.
    if (found == _personalOptions.end())
        found = std::ranges::find_if(_personalOptions, isNew);
    _newPersonalOption = found == _personalOptions.end() ? std::nullopt : std::optional(*found);
    announceNewPersonalOption();
}

void BillingManager::announceNewPersonalOption() {
    auto& popups = PopupWindowManager::getInstance();
    const PopupWindowManager::Show show{this, &BillingManager::showNewPersonalOption};
    if (_newPersonalOption)
        popups.addPopupToQueue(PopupWindowTypes::TYPE_PERSONAL_OPTION, show);
    else
        popups.removePopupFromQueue(PopupWindowTypes::TYPE_PERSONAL_OPTION, show);
}

/// If it can't be shown yet, it gets another chance with the next list, or when it is announced again.
void BillingManager::showNewPersonalOption(const Turn& turn) {
    const auto option = _newPersonalOption;
    if (option && IPlayerWindows::getInstance().showPersonalOption(
                      option->optionId(), option->countdown(), [turn] { turn.complete(); }))
        _newPersonalOption.reset();
}

bool BillingManager::executeOptionCommand(const std::vector<std::string>& words) {
    const int optionId = words.empty() ? 0 : platform::parseInt(words[0]);
    if (!AuthorizationManager::getInstance().isTester() || !isKnown(optionId))
        return false;
    const corelib::CountdownData countdown(DEBUG_OPTION_SECONDS);
    if (!IPlayerWindows::getInstance().showPersonalOption(optionId, countdown, {}))
        _newPersonalOption.emplace(optionId, countdown); // It comes with its pictures.
    return true;
}

// --- Analytics ---

Properties BillingManager::getPropertiesForLogging() const {
    return {};
}

double BillingManager::retrievePlatformPriceForLogging(const BillingOption& option) const {
    return formatSocialPriceForCurrentPlatform(getSocialPriceForOption(option.option_id()));
}

void BillingManager::logRevenueByProperties(const Properties& properties) {
    const auto number = [&](const char* name) {
        const auto* value = properties.find(name);
        return value && value->number() ? *value->number() : 0;
    };
    logRevenue(int(number("option_id")), number("price"), properties);
}

void BillingManager::logRevenue(int optionId, double price, Properties properties) {
    if (const auto& analytics = Analytics::getControllerForAmplitude())
        analytics->revenue("payment_" + std::to_string(optionId), price, 1, properties);
}

} // namespace game::managers
