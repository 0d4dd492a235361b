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

bool InstantPlayersModel::deliverChanges() {
    if (!std::exchange(_hasUndeliveredChanges, false))
        return true;
    const bool isLeftSound = !correctDesync(leftPlayer());
    const bool isRightSound = !correctDesync(rightPlayer());
    dispatchEventWith(PLAYERS_CHANGED);
    return isLeftSound && isRightSound;
}

void InstantPlayersModel::takeOver(const InstantPlayersModel& truth) {
    leftPlayer().takeOver(truth.leftPlayer());
    rightPlayer().takeOver(truth.rightPlayer());
    handleChanged();
    deliverChanges();
}

/// True when there was something to correct.
bool InstantPlayersModel::correctDesync(InstantPlayerModel& player) {
    const auto different = player.correctDesync();
    if (different.empty())
        return false;
    leftPlayer().updateSpellsModelByPlayerSkills(rightPlayer());
    if (std::exchange(_isDesyncKnown, true))
        return true;
    std::string ids;
    for (const int id : different)
        ids += (ids.empty() ? "" : ", ") + std::to_string(id);
    Logger::logWarning(this, "Desync skills detected for " + ids + ", userId: " + std::to_string(player.userId()));
    return true;
}

} // namespace game::combat
