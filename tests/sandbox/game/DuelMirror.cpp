#include "tests/sandbox/game/DuelMirror.h"

#include <gtest/gtest.h>

namespace tests {

using sandbox::duel::Position;

namespace {

Position place(const proto::combat::Position& position) {
    return {position.x(), position.y()};
}

} // namespace

DuelMirror::DuelMirror(const proto::combat::GameInfo& info) {
    EXPECT_EQ(info.players_size(), 2);
    for (const auto& player : info.players()) {
        EXPECT_GE(player.user_skills_size(), 21);
        _skills[player.user_id()] = {player.user_skills().begin(), player.user_skills().end()};
    }
    setField(info.field());
}

void DuelMirror::setField(const proto::combat::Field& field) {
    for (int y = 0; y < _field.SIZE; ++y) {
        for (int x = 0; x < _field.SIZE; ++x) {
            const int kind = field.rows(y).cells(x).cell_id();
            EXPECT_GT(kind, 0);
            _field.set({x, y}, kind);
        }
    }
}

void DuelMirror::apply(const proto::combat::CombatPhaseEvent& event) {
    applyAll(event.user_changes());
    applyAll(event.applied_effects());
    applyAll(event.triggered_effects());
}

void DuelMirror::apply(const proto::combat::TurnDoneEvent& event) {
    _field.swap(place(event.pos1()), place(event.pos2()));
    apply(event.field_changes());
    applyAll(event.applied_effects());
    applyAll(event.triggered_effects());
}

void DuelMirror::apply(const proto::combat::SpellCastedEvent& event) {
    applyAll(event.user_changes());
    applyAll(event.applied_effects());
    applyAll(event.triggered_effects());
}

void DuelMirror::apply(const proto::combat::FieldChanges& changes) {
    for (const auto& action : changes.actions()) {
        if (action.has_cells_popped()) {
            for (const auto& position : action.cells_popped().positions()) {
                EXPECT_EQ(_field.at(place(position)), action.cells_popped().cell().cell_id());
                _field.set(place(position), _field.NOTHING);
            }
            applyAll(action.cells_popped().player_changes());
            continue;
        }
        _field.sink();
        if (action.has_refill_field())
            setField(action.refill_field().new_field());
        for (const auto& position : action.cells_changed().positions())
            _field.set(place(position), action.cells_changed().target_cell().cell_id());
        for (const auto& added : action.cells_added().cells()) {
            EXPECT_EQ(_field.at(place(added.pos())), _field.NOTHING) << "it falls on another one";
            _field.set(place(added.pos()), added.cell().cell_id());
        }
    }
}

void DuelMirror::applyAll(const google::protobuf::RepeatedPtrField<proto::combat::PlayerChanges>& changes) {
    for (const auto& change : changes)
        changeSkills(change);
}

void DuelMirror::applyAll(const google::protobuf::RepeatedPtrField<proto::combat::EffectApplied>& effects) {
    for (const auto& effect : effects) {
        applyAll(effect.user_changes());
        apply(effect.field_changes());
    }
}

void DuelMirror::applyAll(const google::protobuf::RepeatedPtrField<proto::combat::TriggeredEffect>& effects) {
    for (const auto& effect : effects)
        changeSkills(effect);
}

template <class Change>
void DuelMirror::changeSkills(const Change& change) {
    const auto player = _skills.find(int(change.user_id()));
    ASSERT_NE(player, _skills.end());
    for (int i = 0; i < change.delta_skills_size(); ++i)
        player->second[size_t(i)] += change.delta_skills(i);
    const std::vector<int> current(change.current_skills().begin(), change.current_skills().end());
    EXPECT_EQ(player->second, current) << "the sum of all changes, and what the server has";
}

void DuelMirror::see(const google::protobuf::Message& message) {
    std::vector<const google::protobuf::FieldDescriptor*> fields;
    const auto* reflection = message.GetReflection();
    reflection->ListFields(message, &fields);
    for (const auto* field : fields) {
        _seenFields.insert(field->containing_type()->name() + "." + field->name());
        if (field->cpp_type() != field->CPPTYPE_MESSAGE)
            continue;
        if (!field->is_repeated())
            see(reflection->GetMessage(message, field));
        for (int i = 0; field->is_repeated() && i < reflection->FieldSize(message, field); ++i)
            see(reflection->GetRepeatedMessage(message, field, i));
    }
}

std::string DuelMirror::toText() const {
    std::string text;
    for (int y = _field.SIZE; y-- > 0; text += "\n")
        for (int x = 0; x < _field.SIZE; ++x)
            text += std::to_string(_field.at({x, y}));
    for (const auto& [id, skills] : _skills) {
        text += std::to_string(id) + ":";
        for (const int skill : skills)
            text += " " + std::to_string(skill);
        text += "\n";
    }
    return text;
}

} // namespace tests
