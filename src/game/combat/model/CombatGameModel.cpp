#include "game/combat/model/CombatGameModel.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "proto/dictionary/campaign.pb.h"

#include <algorithm>

namespace game::combat {

using proto::combat::PlayerInfo;

std::shared_ptr<CombatGameModel> CombatGameModel::createIfSound(const proto::combat::GameInfo& gameInfo) {
    if (gameInfo.players_size() != 2 || !FieldModel::isWhole(gameInfo.field()))
        return nullptr;
    const int userId = managers::UserManager::getInstance().userId();
    const bool isUserFirst = gameInfo.players(0).user_id() == userId;
    const PlayerInfo& left = gameInfo.players(isUserFirst ? 0 : 1);
    const PlayerInfo& right = gameInfo.players(isUserFirst ? 1 : 0);
    if (left.user_id() != userId || right.user_id() == userId)
        return nullptr;
    return platform::create<CombatGameModel>(gameInfo, left, right);
}

CombatGameModel::CombatGameModel(
    const proto::combat::GameInfo& gameInfo, const PlayerInfo& left, const PlayerInfo& right)
    : _instantPlayers(platform::create<InstantPlayersModel>(left, right)),
      _lazyPlayers(platform::create<LazyPlayersModel>(left, right)), _field(gameInfo.field()),
      _arePlayersReady(std::ranges::all_of(gameInfo.players(),
          [](const auto& each) { return each.state() == proto::combat::playerInfo::State::ALIVE; })),
      _pveCombatId(gameInfo.combat_id()) {
    if (const auto combat = dic().getPveCombat(_pveCombatId)) {
        _lockedSpells = combat->locked_spells_flags();
        _lockedContent = combat->locked_content_flags();
    }
}

void CombatGameModel::destroy() {
    _instantPlayers->dispose();
    _lazyPlayers->dispose();
}

} // namespace game::combat
