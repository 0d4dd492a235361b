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
    rightPlayer().updateSpellsModelByPlayerSkills(leftPlayer()); // His pet is awake when it could act.
}

void InstantPlayersModel::deliverChanges() {
    if (!std::exchange(_hasUndeliveredChanges, false))
        return;
    correctDesync(leftPlayer());
    correctDesync(rightPlayer());
    dispatchEventWith(PLAYERS_CHANGED);
}

void InstantPlayersModel::takeOver(const InstantPlayersModel& truth) {
    leftPlayer().takeOver(truth.leftPlayer());
    rightPlayer().takeOver(truth.rightPlayer());
    handleChanged();
    deliverChanges();
}

void InstantPlayersModel::correctDesync(InstantPlayerModel& player) {
    const auto different = player.correctDesync();
    if (different.empty())
        return;
    leftPlayer().updateSpellsModelByPlayerSkills(rightPlayer());
    if (std::exchange(_isDesyncKnown, true))
        return;
    std::string ids;
    for (const int id : different)
        ids += (ids.empty() ? "" : ", ") + std::to_string(id);
    Logger::logWarning(this, "Desync skills detected for " + ids + ", userId: " + std::to_string(player.userId()));
}

} // namespace game::combat
