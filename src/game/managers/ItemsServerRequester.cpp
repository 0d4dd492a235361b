#include "game/managers/ItemsServerRequester.h"

#include "game/data/ItemsUtils.h"
#include "game/data/RewardsUtils.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/IPlayerWindows.h"
#include "proto/common.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/items.pb.h"
#include "services/analytics/Analytics.h"

namespace game::managers {

namespace items = proto::items;
using core::ResourcesData;
using corelib::Properties;
using data::ItemData;
using data::ItemsUtils;
using navigation::IPlayerWindows;
using DefaultResponse = proto::common::DefaultResponse;

namespace {

// With these nothing but 0 is a success.
template <class Command>
constexpr bool IS_STRICT =
    std::is_same_v<Command, items::openContainer> || std::is_same_v<Command, items::getRewardsByArtikul>;

Properties propertiesOf(const ItemData& item) {
    return {{"item_id", item.artikulId()}, {"item_level", item.level()}};
}

/// The player can do something about it.
void tellWhyNotEquipped(const ItemData& item, int errorCode) {
    using Errors = items::equipRune::Errors;
    auto& windows = IPlayerWindows::getInstance();
    if (errorCode == Errors::NOT_ENOUGH_SATIETY)
        windows.showPetIsHungry();
    else if (errorCode == Errors::NO_FREE_SLOTS && ItemsUtils::isPetSlot(item.artikulDic()->slot_id()))
        windows.showNoFreePetSlots();
    else if (errorCode == Errors::NO_FREE_SLOTS)
        windows.showNoFreeRuneSlots();
}

template <class Amounts>
void addAmounts(Properties& properties, std::string_view prefix, const Amounts& amounts) {
    ResourcesData(amounts).addToLogProperties(properties, prefix);
}

} // namespace

void ItemsServerRequester::handleDeinit() {
    _areContainersEnabled = true; // Nobody waits for an answer any more.
}

void ItemsServerRequester::setEnabledCurrentContainers(bool isEnabled) {
    _areContainersEnabled = isEnabled;
    raise(CONTAINERS_ENABLED_CHANGED);
}

template <class Command, class Succeeded>
void ItemsServerRequester::send(const proto::RequestOf<Command>& request, Succeeded succeeded,
    ServerRequester::Refused refused, core::AskOptions options) {
    setEnabledCurrentContainers(false);
    ServerRequester::ask<Command>(request,
        {this,
            [this, succeeded, refused](proto::AnswerTo<Command>& answer) {
                setEnabledCurrentContainers(true);
                if constexpr (IS_STRICT<Command>)
                    if (answer.error_code() != 0) {
                        refused(answer.error_code());
                        return;
                    }
                succeeded(answer);
            }},
        {this,
            [this, refused](int code) {
                setEnabledCurrentContainers(true);
                refused(code);
            }},
        std::move(options));
}

void ItemsServerRequester::log(const char* name, const Properties& properties) {
    UserProperties::sendEvent(services::Analytics::EVENT_CATEGORY_ACTION, name, properties);
}

// --- Cards ---

void ItemsServerRequester::upgradeItem(const ItemPtr& item, Handler failed, const ResourcesData& price) {
    items::upgradeItem::Request request;
    request.set_artifact_id(item->artifactId());
    auto properties = propertiesOf(*item);
    properties.set("item_level", item->level() + 1);
    if (const auto* next = ItemsUtils::getNextLevel(*item))
        addAmounts(properties, "price", next->upgrading_price());
    price.addToLogProperties(properties, "spent");
    send<items::upgradeItem>(
        request, [properties](const auto&) { log("item upgraded", properties); }, failed);
}

// --- The belt ---
// Who comes back to it before his last move is answered may tap on what has gone: then he sees where it is.

void ItemsServerRequester::moveToWaist(int artifactId, int slotId, Handler failed) {
    items::equipElixirToBelt::Request request;
    request.set_artifact_id(artifactId);
    request.set_slot_id(slotId);
    send<items::equipElixirToBelt>(request, [](const auto&) {}, failed,
        {.expected = {items::equipElixirToBelt::Errors::NO_SUCH_ARTIFACT}, .countsEachTime = true});
}

void ItemsServerRequester::moveToBag(const ItemPtr& item, Handler failed) {
    items::unequipElixirFromBelt::Request request;
    request.set_artifact_id(item->artifactId());
    send<items::unequipElixirFromBelt>(request, [](const auto&) {}, failed,
        {.expected = {items::unequipElixirFromBelt::Errors::NO_SUCH_ARTIFACT}, .countsEachTime = true});
}

void ItemsServerRequester::buyBeltSlot(Handler succeeded) {
    send<items::buyBeltSlot>({}, [succeeded](const auto&) { succeeded(); }, {});
}

// --- Runes and pets ---

void ItemsServerRequester::equipRune(const ItemPtr& item, int cultId, Handler succeeded, Handler failed) {
    using Errors = items::equipRune::Errors;
    items::equipRune::Request request;
    request.set_cult_id(cultId);
    request.set_artifact_id(item->artifactId());
    send<items::equipRune>(
        request,
        [item, cultId, succeeded](const auto&) {
            succeeded();
            auto properties = propertiesOf(*item);
            properties.set("cult_id", cultId);
            log("rune equipped", properties);
        },
        [item, failed](int errorCode) {
            tellWhyNotEquipped(*item, errorCode);
            failed();
        },
        {.expected = {Errors::NOT_ENOUGH_SATIETY, Errors::NO_FREE_SLOTS}});
}

void ItemsServerRequester::unequipRune(const ItemPtr& item, Handler succeeded, Handler failed) {
    items::unequipRune::Request request;
    request.set_artifact_id(item->artifactId());
    send<items::unequipRune>(
        request,
        [item, succeeded](const auto&) {
            auto properties = propertiesOf(*item);
            properties.set("is_destroyed", false);
            addAmounts(properties, "spent", item->artikulDic()->rune_unequip_price());
            log("rune unequipped", properties);
            succeeded();
        },
        failed);
}

void ItemsServerRequester::destroyRune(const ItemPtr& item, bool isEquipped, Handler succeeded, Handler failed) {
    items::destroyRune::Request request;
    request.set_artifact_id(item->artifactId());
    send<items::destroyRune>(
        request,
        [item, isEquipped, succeeded](const auto&) {
            auto properties = propertiesOf(*item);
            if (isEquipped)
                properties.set("is_destroyed", true);
            log(isEquipped ? "rune unequipped" : "rune destroyed", properties);
            succeeded();
        },
        failed);
}

void ItemsServerRequester::upgradeRune(
    const ItemPtr& item, const ResourcesData& price, bool isGuaranteed, UpgradeHandler succeeded, Handler failed) {
    items::upgradeRune::Request request;
    request.set_artifact_id(item->artifactId());
    request.set_ignore_chance(isGuaranteed);
    send<items::upgradeRune>(
        request,
        [=](const items::upgradeRune::Response& answer) {
            auto properties = propertiesOf(*item);
            properties.set("item_level", item->level() + answer.upgraded());
            properties.set("is_guaranteed", isGuaranteed);
            properties.set("result", answer.broken() ? "broken" : answer.upgraded() ? "success" : "fail");
            if (answer.has_spell())
                properties.set("spell_id", answer.spell());
            if (const auto next = ItemsUtils::getNextRuneLevel(*item))
                addAmounts(properties, "price", isGuaranteed ? next->ignore_chance_price() : next->price());
            price.addToLogProperties(properties, "spent");
            log("rune upgraded", properties);
            succeeded(answer.upgraded(), answer.broken());
        },
        failed);
}

void ItemsServerRequester::feedPet(const ItemPtr& item, const ResourcesData& price, Handler succeeded, Handler failed) {
    items::feedPet::Request request;
    request.set_artifact_id(item->artifactId());
    Properties properties{{"item_id", item->artikulId()}, {"satiety_restored", item->maxSatiety() - item->satiety()}};
    price.addToLogProperties(properties, "spent");
    send<items::feedPet>(
        request,
        [properties, succeeded](const auto&) {
            log("pet fed", properties);
            succeeded();
        },
        failed);
}

// --- Chests ---

void ItemsServerRequester::getContainerInfo(const ItemPtr& item, platform::Callback<void(const Contents&)> succeeded) {
    items::getContainerInfo::Request request;
    request.set_artifact_id(item->artifactId());
    send<items::getContainerInfo>(request,
        [succeeded](const auto& answer) {
            succeeded(Contents(answer.container_rewards().begin(), answer.container_rewards().end()));
        },
        {});
}

void ItemsServerRequester::getRewardsByArtikul(
    int artikulId, platform::Callback<void(const Contents&)> succeeded, Handler failed) {
    items::getRewardsByArtikul::Request request;
    request.set_artikul_id(artikulId);
    send<items::getRewardsByArtikul>(
        request,
        [succeeded](const auto& answer) {
            succeeded(Contents(answer.container_rewards().begin(), answer.container_rewards().end()));
        },
        failed);
}

void ItemsServerRequester::requestOpenContainer(
    const ItemPtr& item, platform::Callback<void(const Rewards&)> succeeded, Handler failed) {
    items::openContainer::Request request;
    request.set_artifact_id(item->artifactId());
    send<items::openContainer>(
        request,
        [item, succeeded](const items::openContainer::Response& answer) {
            const auto& rewards = answer.container_rewards();
            succeeded(Rewards(rewards.begin(), rewards.end()));

            Properties properties{{"item_id", item->artikulId()}, {"timer", 0}, {"time_skipped", 0}};
            ResourcesData().addToLogProperties(properties, "spent");
            data::RewardsUtils::getResourcesData(rewards).addToLogProperties(properties, "received");
            if (const auto refund = data::RewardsUtils::getRefundResources(rewards); !refund.isZero())
                refund.addToLogProperties(properties, "refund");
            log("chest opened", properties);
        },
        failed);
}

void ItemsServerRequester::getConvertedPrice(
    const ResourcesData& price, platform::Callback<void(const ResourcesData&)> callback) {
    items::getConvertedPrice::Request request;
    request.mutable_price()->Add(price.resourcesRaw().begin(), price.resourcesRaw().end());
    send<items::getConvertedPrice>(
        request,
        [price, callback](const auto& answer) {
            const ResourcesData converted(answer.converted_price());
            callback(converted.isZero() ? price : converted); // Nothing becomes free by being converted.
        },
        [price, callback] { callback(price); });
}

} // namespace game::managers
