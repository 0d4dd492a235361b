#include "game/combat/model/PlayersModel.h"

#include "corelib/Logger.h"
#include "proto/Codec.h"

namespace game::combat {

using corelib::Logger;

template <class Player>
void BasePlayersModel<Player>::applyPlayersChanges(const std::string& source, const PlayersChanges& playersChanges) {
    for (const auto& changes : playersChanges) {
        Logger::logInfo(this, "applyPlayersChanges()", source, proto::Codec::toText(changes));
        if (Player* player = getPlayerByUserId(changes.user_id()))
            player->applyChanges(changes);
        else
            Logger::logWarning(this, "changes of a stranger: " + std::to_string(changes.user_id()));
    }
    handleChanged();
}

template class BasePlayersModel<InstantPlayerModel>;
template class BasePlayersModel<LazyPlayerModel>;

void InstantPlayersModel::initInstance() {
    leftPlayer().updateSpellsModelByPlayerSkills(rightPlayer());
    rightPlayer().updateSpellsModelByPlayerSkills(leftPlayer());
}

void InstantPlayersModel::handleChanged() {
    _hasUndeliveredChanges = true;
    leftPlayer().updateSpellsModelByPlayerSkills(rightPlayer());
}

void InstantPlayersModel::deliverChanges() {
    if (std::exchange(_hasUndeliveredChanges, false))
        dispatchEventWith(PLAYERS_CHANGED);
}

} // namespace game::combat
