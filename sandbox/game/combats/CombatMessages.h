#pragma once

#include "proto/combat.pb.h"
#include "sandbox/game/duel/Duel.h"
#include "sandbox/game/duel/Toll.h"

namespace sandbox::game {

/// What the rules tell of a duel, in the words of the protocol.
class CombatMessages {
public:
    static proto::combat::PlayersAreReadyEvent start(int firstUserId, const std::vector<duel::PlayerChange>& changes);
    static proto::combat::CombatPhaseEvent phase(int phaseId, int backtimer, const duel::PhaseChanges& changes);
    static proto::combat::TurnDoneEvent turn(const duel::TurnDone& turn);
    static proto::combat::SpellCastedEvent cast(const duel::SpellCast& cast);

    /// A bubble at the head of who says it.
    static proto::combat::DebugSpeechEvent speech(int userId, const std::string& textKey);
    /// The numbers that rise from who was struck or healed.
    static std::vector<proto::combat::DebugSpeechEvent> toll(const duel::Toll& toll);

    static void fillField(const duel::Field& field, proto::combat::Field& message);
    static void fillDuelist(const duel::Duelist& duelist, const duel::Rules& rules, proto::combat::PlayerInfo& message);

    static duel::Position position(const proto::combat::Position& message) { return {message.x(), message.y()}; }
    static duel::SpellKey spellKey(const proto::combat::SpellKey& message) {
        return {message.spell_id(), message.artikul_id()};
    }
};

} // namespace sandbox::game
