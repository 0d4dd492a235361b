#include "platform/formats/NumberText.h"
#include "proto/Amounts.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/items.pb.h"
#include "proto/items.pb.h"
#include "sandbox/game/ChestContent.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"

#include <algorithm>
#include <cmath>

namespace sandbox::game {

namespace {

namespace items = proto::items;
using Types = items::ItemTypes;

constexpr int FIRST_BELT_SLOT = 7;
constexpr int LAST_OPEN_BELT_SLOT = 8;
// What goes along into duels is no part of the bag yet: it gets ids of its own.
constexpr int FIRST_EQUIPMENT_ID = 1'000'000;
constexpr int NOT_ENOUGH = -200; // Less the resource's id.

void fillEquipment(const proto::Dictionary& dictionary, const Player& player,
                   items::getUserItemsInfo::Response& answer) {
    int beltSlot = FIRST_BELT_SLOT;
    for (const auto& [artikulId, number] : player.equipment) {
        const auto artikul = dictionary.itemArtikuls.find(artikulId);
        if (!artikul)
            continue;
        const bool isElixir = artikul->type_id() == Types::ITEM_TYPE_ELIXIR;
        const auto info = artifactOf(
            dictionary, {FIRST_EQUIPMENT_ID + artikulId, artikulId, isElixir ? number : 1, isElixir ? 1 : number});
        const auto wear = [&](auto& worn) {
            worn.set_cult_id(player.cultId);
            worn.set_slot_id(artikul->slot_id());
            *worn.mutable_artifact() = info;
        };
        if (isElixir) {
            auto& place = *answer.add_belt();
            place.set_slot_id(beltSlot++);
            place.set_is_unlocked(true);
            *place.mutable_artifact() = info;
        } else if (artikul->type_id() == Types::ITEM_TYPE_PET) {
            wear(*answer.add_equipped_pets());
        } else {
            wear(*answer.add_equipped_runes());
        }
    }
    for (; beltSlot <= LAST_OPEN_BELT_SLOT; ++beltSlot) {
        auto& place = *answer.add_belt();
        place.set_slot_id(beltSlot);
        place.set_is_unlocked(true);
    }
}

/// Gives what is in a chest, and tells it in the answer.
template <class Answer>
void open(Call& call, const ChestContent::Container& container, Ledger& ledger, Answer& answer) {
    Ledger::Rewards gifts;
    for (const auto& content : ChestContent(*call.server.dictionary(), call.player).open(container)) {
        *answer.add_container_rewards() = content;
        auto& gift = *gifts.Add();
        gift = content.reward();
        if (content.quantity() == 0)
            continue;
        gift.set_reward_id(proto::common::reward::Id::RESOURCES);
        *gift.mutable_params() = content.refund();
    }
    ledger.give(gifts);
}

void openContainer(Call& call, const items::openContainer::Request& request, items::openContainer::Response& answer) {
    using Errors = items::openContainer::Errors;
    const auto& owned = call.player.items;
    const auto chest = std::ranges::find(owned, request.artifact_id(), &Item::id);
    const auto artikul = chest == owned.end() ? nullptr : call.server.dictionary()->itemArtikuls.find(chest->artikulId);
    if (!artikul || !artikul->has_container()) {
        answer.set_error_code(artikul ? Errors::NOT_A_CONTAINER : Errors::NO_SUCH_ARTIFACT);
        return;
    }
    Ledger ledger(call.server, call.player);
    ledger.takeItem(request.artifact_id());
    open(call, artikul->container(), ledger, answer);
}

// --- Chests that open with time ---

int secondsLeft(GameServer& server, const TimerChest& chest) {
    return int(std::max(int64_t(0), chest.opensAt - server.wallMilliseconds() + 999) / 1000);
}

void startUnlocking(Call& call, const items::startUnlockingContainer::Request& request,
                    items::startUnlockingContainer::Response& answer) {
    using Errors = items::startUnlockingContainer::Errors;
    auto& chests = call.player.timerChests;
    const auto chest = std::ranges::find(chests, request.artifact_id(), &TimerChest::id);
    if (chest == chests.end() || std::ranges::any_of(chests, [](const auto& each) { return each.opensAt != 0; })) {
        answer.set_error_code(chest == chests.end() ? Errors::NO_SUCH_ARTIFACT : Errors::UNLOCK_QUANTITY_EXCEEDED);
        return;
    }
    const auto artikul = call.server.dictionary()->itemArtikuls.find(chest->artikulId);
    chest->opensAt = call.server.wallMilliseconds() + artikul->container().container_backtimer() * 1000LL;
}

void openUnlocked(Call& call, const items::openUnlockedContainer::Request& request,
                  items::openUnlockedContainer::Response& answer) {
    using Errors = items::openUnlockedContainer::Errors;
    const auto& chests = call.player.timerChests;
    const auto chest = std::ranges::find(chests, request.artifact_id(), &TimerChest::id);
    if (chest == chests.end()) {
        answer.set_error_code(Errors::NO_SUCH_ARTIFACT);
        return;
    }
    const auto artikul = call.server.dictionary()->itemArtikuls.find(chest->artikulId);
    const auto& container = artikul->container();
    const double share =
        chest->opensAt == 0 ? 1
                            : std::min(1.0, double(secondsLeft(call.server, *chest)) / container.container_backtimer());
    if (share > 0 && !request.open_now()) {
        answer.set_error_code(chest->opensAt == 0 ? Errors::CONTAINER_LOCKED : Errors::TIME_NOT_PASSED);
        return;
    }
    Ledger::Rewards payment;
    payment.Add()->set_reward_id(proto::common::reward::Id::RESOURCES);
    for (int id = 1; id <= container.open_price_size(); ++id) {
        const int price = int(std::ceil(container.open_price(id - 1) * share));
        if (price > proto::Amounts::at(call.player.balance, id)) {
            answer.set_error_code(NOT_ENOUGH - id);
            return;
        }
        payment[0].add_params(-price);
    }
    Ledger ledger(call.server, call.player);
    ledger.give(payment);
    ledger.takeTimerChest(request.artifact_id());
    open(call, container, ledger, answer);
}

} // namespace

proto::common::ArtifactInfoFull artifactOf(const proto::Dictionary& dictionary, const Item& item) {
    proto::common::ArtifactInfoFull info;
    info.set_artifact_id(item.id);
    info.set_artikul_id(item.artikulId);
    info.set_level(item.level);
    if (const auto artikul = dictionary.itemArtikuls.find(item.artikulId)) {
        *info.mutable_art_skills() = artikul->art_skills();
        if (artikul->has_spell_id())
            info.add_spells(artikul->spell_id());
    }
    proto::Amounts::add(*info.mutable_art_skills(), items::ArtSkills::AS_CURR_DURAB, item.count);
    return info;
}

proto::common::UnlockableContainerInfo timerChestOf(GameServer& server, const TimerChest& chest) {
    proto::common::UnlockableContainerInfo info;
    *info.mutable_art_info() = artifactOf(*server.dictionary(), {chest.id, chest.artikulId});
    info.set_is_locked(chest.opensAt == 0);
    if (chest.opensAt != 0)
        info.mutable_art_info()->set_container_backtimer(secondsLeft(server, chest));
    return info;
}

void registerItems(GameServer& server) {
    constexpr int MODULE = items::ModId::MODULE_ID;
    using Ids = items::CommandIds;

    server.on<NoRequest, items::getUserItemsInfo::Response>(
        MODULE, Ids::GET_USER_ITEMS_INFO, [](Call& call, const auto&, auto& answer) {
            const auto dictionary = call.server.dictionary();
            for (const auto& item : call.player.items)
                *answer.add_backpack() = artifactOf(*dictionary, item);
            fillEquipment(*dictionary, call.player, answer);
        });
    server.on<items::openContainer::Request, items::openContainer::Response>(MODULE, Ids::OPEN_CONTAINER,
                                                                             openContainer);
    server.on<NoRequest, items::getUnlockableContainersInfo::Response>(
        MODULE, Ids::GET_UNLOCKABLE_CONTAINERS_INFO, [](Call& call, const auto&, auto& answer) {
            call.isAsking = true;
            for (const auto& chest : call.player.timerChests)
                *answer.add_containers() = timerChestOf(call.server, chest);
        });
    server.on<items::startUnlockingContainer::Request, items::startUnlockingContainer::Response>(
        MODULE, Ids::START_UNLOCKING_CONTAINER, startUnlocking);
    server.on<items::openUnlockedContainer::Request, items::openUnlockedContainer::Response>(
        MODULE, Ids::OPEN_UNLOCKED_CONTAINER, openUnlocked);
    // Diamonds are taken for what is lacking, ten coins for one.
    server.on<items::getConvertedPrice::Request, items::getConvertedPrice::Response>(
        MODULE, Ids::GET_CONVERTED_PRICE, [](Call& call, const auto& request, auto& answer) {
            using proto::common::Resources;
            const int coins = proto::Amounts::at(request.price(), Resources::COINS);
            const int lacking = std::max(0, coins - proto::Amounts::at(call.player.balance, Resources::COINS));
            *answer.mutable_converted_price() = request.price();
            proto::Amounts::add(*answer.mutable_converted_price(), Resources::COINS, -lacking);
            proto::Amounts::add(*answer.mutable_converted_price(), Resources::DIAMONDS, (lacking + 9) / 10);
        });
    server.onOrder("chest", "501 to 505: all who play get such a chest", [&server](const std::string& artikulId) {
        for (auto& [id, player] : server.players())
            Ledger(server, player).giveItem(platform::parseInt(artikulId));
    });
}

} // namespace sandbox::game
