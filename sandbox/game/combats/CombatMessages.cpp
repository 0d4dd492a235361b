#include "sandbox/game/combats/CombatMessages.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace sandbox::game {

namespace {

namespace combat = proto::combat;

template <class Amounts, class List>
void copy(const Amounts& amounts, List& list) {
    list.Add(amounts.begin(), amounts.end());
}

constexpr int SPEECH_TIME = 3'000;

constexpr int NUMBER_TIME = 1'200;
constexpr int IMPACT_TIME = 70;
constexpr double IMPACT_SCALE = 1.25;
constexpr int SMALLEST_NUMBER = 56, LARGEST_NUMBER = 104;
constexpr int WOUNDS = 0xFFC44A; ///< Whoever is struck flashes red: a red number would be lost on him.
constexpr int NOTHING = 0xFFFFFF, HEALING = 0x9CFF7A;

combat::DebugSpeechEvent scripted(
    int userId, const char* view, const nlohmann::json& elements, const nlohmann::json& parameters) {
    combat::DebugSpeechEvent event;
    event.set_user_id(userId);
    event.set_text(nlohmann::json{{"view", view}, {"elements", elements}, {"params", parameters}}.dump());
    return event;
}

/// A heavy blow is written larger than a light one.
nlohmann::json numbersOf(const duel::Toll& toll, double scale) {
    auto elements = nlohmann::json::array();
    const auto write = [&](const std::string& text, int amount, int color) {
        const int size = int(scale * std::min(SMALLEST_NUMBER + amount, LARGEST_NUMBER));
        elements.push_back({{"type", "text"}, {"key", text}, {"size", size}, {"color", color}});
    };
    if (toll.isShieldBroken) // It has taken its part.
        elements.push_back({{"type", "image"}, {"key", "cell.shield"}});
    if (toll.wounds > 0)
        write(std::to_string(-toll.wounds), toll.wounds, WOUNDS);
    if (toll.healing > 0)
        write("+" + std::to_string(toll.healing), toll.healing, HEALING);
    if (toll.wounds == 0 && toll.healing == 0)
        write("0", 0, NOTHING);
    return elements;
}

/// An empty list says that nothing has changed, one of zeros makes the client look.
template <class Amounts, class List>
void copyChange(const Amounts& delta, List& list) {
    if (std::ranges::any_of(delta, [](int amount) { return amount != 0; }))
        copy(delta, list);
}

void fill(const duel::Position& position, combat::Position& message) {
    message.set_x(position.x);
    message.set_y(position.y);
}

void fill(const duel::SpellKey& key, combat::SpellKey& message) {
    message.set_spell_id(key.spellId);
    if (key.artikulId)
        message.set_artikul_id(key.artikulId);
}

void fill(const duel::LongEffect& effect, combat::LongEffect& message) {
    message.set_long_effect_id(effect.id);
    message.set_turns_left(effect.turnsLeft);
    message.mutable_effect_info()->set_effect_id(effect.effectId);
    message.mutable_effect_info()->mutable_mod_user_skills();
    message.set_effect_level(effect.level);
    message.set_caster_id(effect.casterId);
    message.set_owner_id(effect.ownerId);
}

void fill(const duel::SpellChange& change, combat::playerChanges::SpellChanges& message) {
    fill(change.key, *message.mutable_spell_key());
    copyChange(change.delta, *message.mutable_spell_skills());
    if (change.castCount)
        message.set_cast_count(*change.castCount);
}

// `fillAll` finds only what stands above it.
void fill(const duel::PlayerChange& change, combat::PlayerChanges& message);
void fill(const duel::FieldAction& action, combat::fieldChanges::FieldAction& message);
void fill(const duel::AppliedEffect& effect, combat::EffectApplied& message);
void fill(const duel::TriggeredEffect& effect, combat::TriggeredEffect& message);

template <class List, class Messages>
void fillAll(const List& list, Messages& messages) {
    for (const auto& each : list)
        fill(each, *messages.Add());
}

void fill(const duel::PlayerChange& change, combat::PlayerChanges& message) {
    message.set_user_id(change.userId);
    copy(change.current, *message.mutable_current_skills());
    copyChange(change.delta, *message.mutable_delta_skills());
    fillAll(change.spells, *message.mutable_spell_changes());
    copy(change.removedEffects, *message.mutable_removed_long_effect_ids());
    fillAll(change.addedEffects, *message.mutable_added_long_effects());
}

void fill(const duel::FieldAction& action, combat::fieldChanges::FieldAction& message) {
    if (const auto* popped = std::get_if<duel::CellsPopped>(&action)) {
        message.mutable_cells_popped()->mutable_cell()->set_cell_id(popped->kind);
        fillAll(popped->cells, *message.mutable_cells_popped()->mutable_positions());
        fillAll(popped->players, *message.mutable_cells_popped()->mutable_player_changes());
    } else if (const auto* added = std::get_if<duel::CellsAdded>(&action)) {
        message.mutable_cells_added();
        for (const auto& [place, kind] : added->cells) {
            auto& cell = *message.mutable_cells_added()->add_cells();
            fill(place, *cell.mutable_pos());
            cell.mutable_cell()->set_cell_id(kind);
        }
    } else if (const auto* changed = std::get_if<duel::CellsChanged>(&action)) {
        fillAll(changed->cells, *message.mutable_cells_changed()->mutable_positions());
        message.mutable_cells_changed()->mutable_target_cell()->set_cell_id(changed->kind);
    } else {
        CombatMessages::fillField(
            std::get<duel::FieldRefilled>(action).field, *message.mutable_refill_field()->mutable_new_field());
    }
}

void fill(const duel::FieldChanges& changes, combat::FieldChanges& message) {
    fillAll(changes.actions, *message.mutable_actions());
    if (changes.isFiveInRow)
        message.set_flags(combat::fieldChanges::Flags::FLAG_POPPED_IN_ROW);
}

void fill(const duel::AppliedEffect& effect, combat::EffectApplied& message) {
    using Type = combat::effectApplied::EffectType;
    message.set_effect_id(effect.effectId);
    message.set_effect_type(effect.isOfField ? Type::FIELD_EFFECT : Type::MODIFYING_EFFECT);
    fillAll(effect.players, *message.mutable_user_changes());
    if (!effect.field.actions.empty())
        fill(effect.field, *message.mutable_field_changes());
    if (effect.longEffectId)
        message.set_long_effect_id(effect.longEffectId);
    if (effect.delayedSpellId)
        message.set_delayed_spell_id(uint32_t(effect.delayedSpellId));
}

void fill(const duel::TriggeredEffect& effect, combat::TriggeredEffect& message) {
    message.set_user_id(uint32_t(effect.userId));
    message.set_effect_id(uint32_t(effect.effectId));
    copy(effect.current, *message.mutable_current_skills());
    copyChange(effect.delta, *message.mutable_delta_skills());
    if (effect.longEffectId)
        message.set_long_effect_id(uint32_t(effect.longEffectId));
    if (effect.casterId)
        message.set_caster_id(uint32_t(effect.casterId));
}

} // namespace

combat::PlayersAreReadyEvent CombatMessages::start(int firstUserId, const std::vector<duel::PlayerChange>& changes) {
    combat::PlayersAreReadyEvent message;
    message.set_turn_owner_user_id(firstUserId);
    fillAll(changes, *message.mutable_players_changes());
    return message;
}

combat::CombatPhaseEvent CombatMessages::phase(int phaseId, int backtimer, const duel::PhaseChanges& changes) {
    combat::CombatPhaseEvent message;
    message.set_turn_owner_user_id(changes.userId);
    message.set_next_turn_backtimer(backtimer);
    message.set_combat_phase_id(uint32_t(phaseId));
    message.set_turn_number(changes.turnNumber);
    fillAll(changes.players, *message.mutable_user_changes());
    fillAll(changes.effects, *message.mutable_applied_effects());
    fillAll(changes.changedEffects, *message.mutable_long_effects_change());
    fillAll(changes.triggered, *message.mutable_triggered_effects());
    copy(changes.appliedDelayedSpells, *message.mutable_applied_delayed_spells());
    return message;
}

combat::TurnDoneEvent CombatMessages::turn(const duel::TurnDone& turn) {
    combat::TurnDoneEvent message;
    message.set_actor_user_id(turn.userId);
    fill(turn.moved, *message.mutable_pos1());
    fill(turn.other, *message.mutable_pos2());
    fill(turn.field, *message.mutable_field_changes());
    fillAll(turn.effects, *message.mutable_applied_effects());
    fillAll(turn.triggered, *message.mutable_triggered_effects());
    return message;
}

combat::SpellCastedEvent CombatMessages::cast(const duel::SpellCast& cast) {
    combat::SpellCastedEvent message;
    message.set_actor_user_id(cast.userId);
    fill(cast.key, *message.mutable_spell_key());
    fill(cast.position, *message.mutable_position());
    fillAll(cast.players, *message.mutable_user_changes());
    fillAll(cast.effects, *message.mutable_applied_effects());
    fillAll(cast.triggered, *message.mutable_triggered_effects());
    message.set_level(uint32_t(cast.level));
    if (cast.delay > 0) {
        message.set_delay(uint32_t(cast.delay));
        message.set_delayed_spell_id(uint32_t(cast.delayedSpellId));
    }
    return message;
}

combat::DebugSpeechEvent CombatMessages::speech(int userId, const std::string& textKey) {
    const nlohmann::json words{{"type", "text"}, {"key", textKey}, {"size", 22}};
    return scripted(userId, "bubble", nlohmann::json::array({words}), {{"time", SPEECH_TIME}, {"target", "meB"}});
}

std::vector<combat::DebugSpeechEvent> CombatMessages::toll(const duel::Toll& toll) {
    const auto number = [&](int time, double scale) {
        return scripted(toll.userId, "delta", numbersOf(toll, scale),
            {{"time", time}, {"target", "meC"}, {"layout", "h"}, {"wait_effect", toll.effectId}});
    };
    return {number(IMPACT_TIME, IMPACT_SCALE), number(NUMBER_TIME, 1)}; // It strikes larger than it stays.
}

void CombatMessages::fillField(const duel::Field& field, combat::Field& message) {
    for (int y = 0; y < duel::Field::SIZE; ++y) {
        auto& row = *message.add_rows();
        for (int x = 0; x < duel::Field::SIZE; ++x)
            row.add_cells()->set_cell_id(field.at({x, y}));
    }
}

void CombatMessages::fillDuelist(const duel::Duelist& duelist, const duel::Rules& rules, combat::PlayerInfo& message) {
    message.set_user_id(duelist.userId);
    copy(duelist.skills, *message.mutable_user_skills());
    for (const auto& spell : duelist.spells) {
        auto& entry = *message.add_spells();
        fill(spell.key, *entry.mutable_spell_key());
        entry.set_level(spell.level);
        copy(spell.skills, *entry.mutable_spell_skills());
        if (spell.castCount)
            entry.set_cast_count(*spell.castCount);
        if (const int artikulId = spell.key.artikulId; artikulId && rules.findSpell(spell.key.spellId)->isPassive) {
            auto& rune = *message.add_runes(); // They are also shown as what they are.
            rune.set_artifact_id(artikulId);
            rune.set_artikul_id(artikulId);
            rune.set_level(spell.level);
            rune.add_spells(spell.key.spellId);
        }
    }
    fillAll(duelist.effects, *message.mutable_long_effects());
    for (const auto& spell : duelist.delayedSpells) {
        auto& entry = *message.add_delayed_spells();
        entry.set_spell_id(uint32_t(spell.key.spellId));
        entry.set_level(uint32_t(spell.level));
        entry.set_turns_left(uint32_t(spell.turnsLeft));
        entry.set_delayed_spell_id(uint32_t(spell.id));
    }
}

} // namespace sandbox::game
