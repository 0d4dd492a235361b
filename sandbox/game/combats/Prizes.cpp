#include "sandbox/game/combats/Prizes.h"

#include "platform/formats/NumberText.h"
#include "proto/Amounts.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/campaign.pb.h"
#include "proto/dictionary/media.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/modules/Modules.h"
#include "sandbox/game/world/World.h"

#include <algorithm>

namespace sandbox::game {

namespace {

using proto::common::Resources;
using Kind = proto::common::reward::Id;

constexpr int EXPERIENCE_OF_WINNER = 15;
constexpr int EXPERIENCE_OF_LOSER = 5;
constexpr int FOOD_OF_WINNER = 2;    ///< His pet needs one for each duel, and half of them are won.
constexpr int POINTS_OF_WINNER = 50; ///< Of the rating. Guardians are met as near to their league's end.
constexpr int POINTS_OF_LOSER = 45;
constexpr int GUARDIANS_CHEST = 502;
constexpr int AVATAR_TRAINED = 66; ///< An announcement's type.
constexpr int COINS_OF_TRAINED = 50;

std::vector<int> resources(int coins, int experience, int petFood = 0) {
    std::vector<int> amounts;
    proto::Amounts::add(amounts, Resources::COINS, coins);
    proto::Amounts::add(amounts, Resources::EXPERIENCE, experience);
    proto::Amounts::add(amounts, Resources::PET_FOOD, petFood);
    return amounts;
}

} // namespace

Prizes::Prizes(GameServer& server, const Combat& combat, Player& player)
    : _server(server), _combat(combat), _player(player), _isWinner(combat.duel().winnerId() == player.id),
      _campaignId(combat.setting().campaignId), _winsInRow(_isWinner ? player.triggers[Trigger::WINS_IN_ROW] + 1 : 0) {
    if (_campaignId)
        addCampaign();
    else
        addArena();
}

void Prizes::addArena() {
    add(Kind::RESOURCES,
        _isWinner ? resources(coinsForRow(), EXPERIENCE_OF_WINNER, FOOD_OF_WINNER) : resources(0, EXPERIENCE_OF_LOSER));
    if (_isWinner)
        addChest();
    if (isGuardianBeaten())
        add(Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED, {GUARDIANS_CHEST, 1});
    if (_combat.setting().kind != Combat::Kind::PVP_ARENA_COMBAT)
        return;
    // To beat somebody better counts more, and to lose to him costs less. Who has little loses little.
    const int lead = int(_combat.opponentOf(_player.id).info.rating_pvp()) - _player.rating;
    const int points = _isWinner ? std::clamp(POINTS_OF_WINNER + lead / 20, 30, 70)
                                 : -std::clamp(POINTS_OF_LOSER - lead / 20, 0, _player.rating / 20);
    if (points != 0)
        add(Kind::GIVE_RATING_POINTS, {points});
}

/// For the first time: who comes back into his league may win against him again.
bool Prizes::isGuardianBeaten() const {
    const auto own = league();
    const auto& opponent = _combat.opponentOf(_player.id).info;
    return _isWinner && own && own->boss_bot_id() == opponent.user_id() &&
           _player.bestRating < int(opponent.rating_pvp());
}

void Prizes::addCampaign() {
    const auto record = _server.dictionary()->pveCombats.find(_campaignId);
    if (!_isWinner || !record)
        return;
    if (isFirstTime()) {
        _rewards = record->rewards();
        return;
    }
    const auto experience = _server.dictionary()->parameters.find("combat.pve.repeated_win_experience");
    add(Kind::RESOURCES, resources(0, experience ? platform::parseInt(experience->pvalue()) : 0));
}

bool Prizes::isFirstTime() const {
    return std::ranges::count(_player.wonCombats, _campaignId) == 0;
}

void Prizes::add(int kind, const std::vector<int>& params) {
    auto& reward = *_rewards.Add();
    reward.set_reward_id(kind);
    reward.mutable_params()->Add(params.begin(), params.end());
}

std::shared_ptr<const proto::main::dictionaryData::RatingRank> Prizes::league() const {
    const auto& leagues = _server.dictionary()->ratingRanksList; // The highest first.
    const auto own =
        std::ranges::find_if(leagues, [this](const auto& each) { return int(each->threshold()) <= _player.rating; });
    return own == leagues.end() ? nullptr : *own;
}

/// Premium players get a quarter more.
int Prizes::coinsForRow() const {
    const auto own = league();
    if (!own || own->resources_hints().empty())
        return 0;
    const auto& coins = own->resources_hints();
    return coins[std::min(_winsInRow, coins.size()) - 1] * (_player.triggers[Trigger::PREMIUM] ? 5 : 4) / 4;
}

/// One that opens with time, while there is a place for it. Each league has its own for each win in a row.
void Prizes::addChest() {
    const auto places = _server.dictionary()->parameters.find("items.unlockable_containers_count");
    const auto own = league();
    if (!own || own->artikul_ids().empty() || !places ||
        int(_player.timerChests.size()) >= platform::parseInt(places->pvalue()))
        return;
    const auto& chests = own->artikul_ids();
    add(Kind::GIVE_UNLOCKABLE_CONTAINER, {int(chests[std::min(_winsInRow, chests.size()) - 1])});
}

void Prizes::give() {
    Ledger ledger(_server, _player);
    ledger.give(_rewards);
    ledger.addToTrigger(Trigger::SPELLS_CAST, int(std::ranges::count_if(_combat.moves(), [&](const auto& move) {
        return move.kind == Combat::Move::CAST && move.userId == _player.id;
    })));
    if (_combat.setting().kind == Combat::Kind::PVP_ARENA_COMBAT)
        _server.world().race.countDuel(_player, _isWinner);
    else if (_combat.setting().kind == Combat::Kind::PVP_TOURNAMENT_COMBAT)
        _server.world().tournament.countDuel(_player, _isWinner);
    if (!_campaignId) {
        ledger.addToTrigger(Trigger::DUELS, 1);
        ledger.addToTrigger(Trigger::WINS, _isWinner);
        if (_isWinner && ledger.trigger(Trigger::WINS) == 1)
            for (int level = 1; level <= _player.level; ++level)
                offerForLevel(_server, _player, level); // What was kept back until now.
        ledger.setTrigger(Trigger::WINS_IN_ROW, _winsInRow);
        ledger.setTrigger(Trigger::LONGEST_ROW, std::max(_winsInRow, ledger.trigger(Trigger::LONGEST_ROW)));
    } else if (_isWinner) {
        if (const int untrained = Trigger::UNTRAINED + _player.cultId; ledger.trigger(untrained)) {
            ledger.setTrigger(untrained, 0);
            announce(_server, _player,
                {.typeId = AVATAR_TRAINED,
                    .numbers = {_player.cultId},
                    .gifts = {{Kind::RESOURCES, {COINS_OF_TRAINED}}}});
        }
        if (!isFirstTime())
            return;
        _player.wonCombats.push_back(_campaignId);
        const auto last = _server.dictionary()->parameters.find("combat.pve.last_tutorial_combat");
        if (last && last->pvalue() == std::to_string(_campaignId))
            ledger.setTrigger(Trigger::TRAINING_OPEN, 0);
    }
}

} // namespace sandbox::game
