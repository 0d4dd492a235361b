#include "proto/Dictionary.h"
#include "proto/daily.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "sandbox/game/Artikuls.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"

#include <algorithm>

namespace sandbox::game {

namespace {

namespace daily = proto::daily;

constexpr int64_t DAY = 86'400'000;
constexpr int QUESTS_A_DAY = 3;
constexpr int QUEST_FINISHED = 64;       ///< The announcement's type.
constexpr int COINS = 100, DIAMONDS = 3; ///< For each.

void reward(GameServer& server, Player& player) {
    announce(server, player,
        {.typeId = QUEST_FINISHED, .gifts = {{proto::common::reward::Id::RESOURCES, {COINS, DIAMONDS}}}});
}

/// Not when all of his cards have reached their highest level.
bool canUpgrade(const proto::Dictionary& dictionary, const Player& player) {
    return std::ranges::any_of(player.items, [&](const Item& item) {
        const auto artikul = dictionary.itemArtikuls.find(item.artikulId);
        return artikul && isCard(*artikul) && std::ranges::any_of(artikul->artikul_levels(), [&](const auto& level) {
            return int(level.level()) > item.level;
        });
    });
}

/// Each morning there are others, and their counters begin anew.
void beginDay(GameServer& server, Player& player) {
    for (const auto& quest : player.quests)
        if (quest.isCompleted) // He did not come to take it.
            reward(server, player);
    const auto& known = server.dictionary()->dailyQuests.all();
    const int64_t day = server.wallMilliseconds() / DAY;
    Ledger ledger(server, player);
    if (player.questsUntil != 0)
        ledger.addToTrigger(Trigger::DAYS, 1);
    player.questsUntil = (day + 1) * DAY;
    player.quests.clear();
    for (const auto& quest : known)
        for (const auto& condition : quest->quest_conditions())
            ledger.setTrigger(condition.trigger_id(), 0);
    for (size_t i = 0; i < known.size() && player.quests.size() < QUESTS_A_DAY; ++i) {
        const auto& quest = *known[(size_t(day) + i) % known.size()];
        if (quest.quest_conditions(0).trigger_id() != Trigger::CARDS_UPGRADED_TODAY ||
            canUpgrade(*server.dictionary(), player))
            player.quests.push_back({quest.quest_id()});
    }
}

void finish(Call& call, const daily::finishDailyQuest::Request& request, proto::common::DefaultResponse& answer) {
    using Errors = daily::finishDailyQuest::Errors;
    auto& quests = call.player.quests;
    const auto quest = std::ranges::find(quests, request.quest_id(), &Quest::id);
    if (quest == quests.end() || !quest->isCompleted) {
        answer.set_error_code(quest == quests.end() ? Errors::NO_SUCH_QUEST : Errors::QUEST_NOT_COMPLETED);
        return;
    }
    answer.set_error_code(0);
    quests.erase(quest);
    reward(call.server, call.player);
}

} // namespace

void registerQuests(GameServer& server) {
    server.on<daily::getDailyQuestsAndTimer>([](Call& call, const auto&, auto& answer) {
        call.isAsking = true;
        if (call.player.questsUntil <= call.server.wallMilliseconds())
            beginDay(call.server, call.player);
        for (const auto& quest : call.player.quests) {
            auto& told = *answer.add_daily_quests();
            told.set_quest_id(quest.id);
            told.set_is_completed(quest.isCompleted);
        }
        answer.set_update_backtimer(unsigned(call.server.secondsUntil(call.player.questsUntil)));
    });
    server.on<daily::finishDailyQuest>(finish);
    server.onOrder("quests", "done: all quests of the day are; new: it is another day", [&server](const auto& wish) {
        for (auto& [id, player] : server.players()) {
            if (wish == "new")
                beginDay(server, player);
            Ledger ledger(server, player);
            for (const auto& quest : player.quests)
                for (const auto& condition : server.dictionary()->dailyQuests.find(quest.id)->quest_conditions())
                    if (wish == "done")
                        ledger.setTrigger(condition.trigger_id(), condition.lower_bound());
        }
    });
}

} // namespace sandbox::game
