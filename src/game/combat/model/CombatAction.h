#pragma once

#include "game/combat/model/CombatMessageData.h"
#include "game/combat/model/PlayersModel.h"
#include "game/combat/model/Position.h"

#include <optional>
#include <variant>

namespace game::combat {

class CombatGameModel;

// What the server reported, cut into steps that are shown one after another. Each keeps the event that it came in.

struct ActionPlayerChanges {
    std::shared_ptr<const PlayersChanges> playersChanges;
};
struct ActionStartCombat {
    int turnOwnerUserId;
    std::shared_ptr<const PlayersChanges> playersChanges;
};
struct ActionCellsSwap {
    Position moved;
    Position other;
};
struct ActionFieldChanges {
    std::shared_ptr<const proto::combat::FieldChanges> fieldChanges;
};
struct ActionSpell {
    proto::combat::SpellKey spellKey;
};
struct ActionAddDelayedSpell {
    int delayedSpellId;
    int spellId;
};
struct ActionApplyDelayedSpell {
    int delayedSpellId;
};
struct ActionEffectApplied {
    std::shared_ptr<const proto::combat::EffectApplied> effectApplied;
    bool bySpellCast;
    std::optional<Position> position;
};
struct ActionTriggeredEffect {
    std::shared_ptr<const proto::combat::TriggeredEffect> triggeredEffect;
};
struct ActionLongEffectChange {
    std::shared_ptr<const proto::combat::LongEffect> longEffect;
};
struct ActionCombatMessage {
    std::shared_ptr<CombatMessageData> messageData;
};
/// How all stands when everything before it has been shown.
struct ActionTakeOver {
    std::shared_ptr<CombatGameModel> truth;
};

using CombatActionData = std::variant<ActionPlayerChanges, ActionStartCombat, ActionCellsSwap, ActionFieldChanges,
    ActionSpell, ActionAddDelayedSpell, ActionApplyDelayedSpell, ActionEffectApplied, ActionTriggeredEffect,
    ActionLongEffectChange, ActionCombatMessage, ActionTakeOver>;

/// One such step, with who did it and, for the log, the way that it came.
struct CombatAction {
    std::string source;
    int actorUserId = 0;
    CombatActionData data;

    std::string toString() const;
};

} // namespace game::combat
