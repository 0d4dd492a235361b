#pragma once

#include "proto/combat.pb.h"
#include "sandbox/game/duel/Duel.h"

namespace sandbox::game {

/// What the rules tell of a duel, in the words of the protocol.
class CombatMessages {
public:
    static proto::combat::PlayersAreReadyEvent start(int firstUserId, const std::vector<duel::PlayerChange>& changes);
    static proto::combat::CombatPhaseEvent phase(int phaseId, int backtimer, const duel::PhaseChanges& changes);
    static proto::combat::TurnDoneEvent turn(const duel::TurnDone& turn);
    static proto::combat::SpellCastedEvent cast(const duel::SpellCast& cast);

    static void fillField(const duel::Field& field, proto::combat::Field& message);
    static void fillDuelist(const duel::Duelist& duelist, const duel::Rules& rules, proto::combat::PlayerInfo& message);

    static duel::Position position(const proto::combat::Position& message) { return {message.x(), message.y()}; }
    static duel::SpellKey spellKey(const proto::combat::SpellKey& message) {
        return {message.spell_id(), message.artikul_id()};
    }
};

} // namespace sandbox::game
