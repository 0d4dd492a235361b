#include "platform/formats/NumberText.h"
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
namespace records = proto::main::dictionaryData;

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
    ledger.addToTrigger(Trigger::CHESTS_OPENED, 1);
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

/// What may be in a chest, roughly.
template <class Answer>
void describe(const records::ItemArtikul& artikul, Answer& answer) {
    for (const auto& roll : artikul.container().roll_rewards())
        *answer.add_container_rewards() = roll.reward();
    if (artikul.container().resourses_to().empty())
        return;
    auto& resources = *answer.add_container_rewards();
    resources.set_reward_id(proto::common::reward::Id::RESOURCES);
    *resources.mutable_params() = artikul.container().resourses_to();
}

void getContainerInfo(
    Call& call, const items::getContainerInfo::Request& request, items::getContainerInfo::Response& answer) {
    using Errors = items::getContainerInfo::Errors;
    const auto chest = std::ranges::find(call.player.items, request.artifact_id(), &Item::id);
    const auto artikul =
        chest == call.player.items.end() ? nullptr : call.server.dictionary()->itemArtikuls.find(chest->artikulId);
    if (artikul && artikul->has_container())
        describe(*artikul, answer);
    else
        answer.set_error_code(artikul ? Errors::NOT_A_CONTAINER : Errors::NO_SUCH_ARTIFACT);
}

void getRewardsByArtikul(
    Call& call, const items::getRewardsByArtikul::Request& request, items::getRewardsByArtikul::Response& answer) {
    using Errors = items::getRewardsByArtikul::Errors;
    const auto artikul = call.server.dictionary()->itemArtikuls.find(request.artikul_id());
    if (artikul && artikul->has_container())
        describe(*artikul, answer);
    else
        answer.set_error_code(artikul ? Errors::NOT_A_CONTAINER : Errors::NO_SUCH_ARTIKUL);
}

// --- Chests that open with time ---

/// Premium players may wait less.
int secondsInAll(const Player& player, const ChestContent::Container& container) {
    const auto premium = player.triggers.find(Trigger::PREMIUM);
    return premium != player.triggers.end() && premium->second != 0 && container.has_container_premium_backtimer()
               ? container.container_premium_backtimer()
               : container.container_backtimer();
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
    chest->opensAt = call.server.wallMilliseconds() + secondsInAll(call.player, artikul->container()) * 1000LL;
}

void openUnlocked(
    Call& call, const items::openUnlockedContainer::Request& request, items::openUnlockedContainer::Response& answer) {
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
        chest->opensAt == 0
            ? 1
            : std::min(1.0, double(call.server.secondsUntil(chest->opensAt)) / secondsInAll(call.player, container));
    if (share > 0 && !request.open_now()) {
        answer.set_error_code(chest->opensAt == 0 ? Errors::CONTAINER_LOCKED : Errors::TIME_NOT_PASSED);
        return;
    }
    Ledger::Amounts price;
    for (const int amount : container.open_price())
        price.Add(int(std::ceil(amount * share)));
    Ledger ledger(call.server, call.player);
    if (const int code = ledger.charge(price); code != 0) {
        answer.set_error_code(code);
        return;
    }
    ledger.takeTimerChest(request.artifact_id());
    open(call, container, ledger, answer);
}

} // namespace

proto::common::UnlockableContainerInfo timerChestOf(GameServer& server, const TimerChest& chest) {
    proto::common::UnlockableContainerInfo info;
    *info.mutable_art_info() = artifactOf(*server.dictionary(), {chest.id, chest.artikulId});
    info.set_is_locked(chest.opensAt == 0);
    if (chest.opensAt != 0)
        info.mutable_art_info()->set_container_backtimer(server.secondsUntil(chest.opensAt));
    return info;
}

void registerChests(GameServer& server) {
    server.on<items::openContainer>(openContainer);
    server.on<items::getContainerInfo>(getContainerInfo);
    server.on<items::getRewardsByArtikul>(getRewardsByArtikul);
    server.on<items::getUnlockableContainersInfo>([](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        for (const auto& chest : call.player.timerChests)
            *answer.add_containers() = timerChestOf(call.server, chest);
    });
    server.on<items::startUnlockingContainer>(startUnlocking);
    server.on<items::openUnlockedContainer>(openUnlocked);
    server.onOrder("chest", "501 to 505: all who play get such a chest", [&server](const std::string& artikulId) {
        for (auto& [id, player] : server.players())
            Ledger(server, player).giveItem(platform::parseInt(artikulId));
    });
}

} // namespace sandbox::game
