#pragma once

#include "proto/combat.pb.h"
#include "sandbox/game/duel/Field.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace tests {

/// A duel as a client knows it: the state that it was given, and every change since. What does not fit is a fault.
class DuelMirror {
public:
    explicit DuelMirror(const proto::combat::GameInfo& info);

    void apply(const proto::combat::PlayersAreReadyEvent& event) { applyAll(event.players_changes()); }
    void apply(const proto::combat::CombatPhaseEvent& event);
    void apply(const proto::combat::TurnDoneEvent& event);
    void apply(const proto::combat::SpellCastedEvent& event);

    const sandbox::duel::Field& field() const { return _field; }
    /// Everything that both must see alike.
    std::string toText() const;

    /// Names of all fields that have come since the program began, as "PlayerChanges.spell_changes".
    static const std::set<std::string>& seenFields() { return _seenFields; }
    static void see(const google::protobuf::Message& message);

private:
    void setField(const proto::combat::Field& field);
    void applyAll(const google::protobuf::RepeatedPtrField<proto::combat::PlayerChanges>& changes);
    void applyAll(const google::protobuf::RepeatedPtrField<proto::combat::EffectApplied>& effects);
    void applyAll(const google::protobuf::RepeatedPtrField<proto::combat::TriggeredEffect>& effects);
    void apply(const proto::combat::FieldChanges& changes);
    template <class Change>
    void changeSkills(const Change& change);

    static inline std::set<std::string> _seenFields;
    sandbox::duel::Field _field;
    std::map<int, std::vector<int>> _skills; ///< By player.
};

} // namespace tests
