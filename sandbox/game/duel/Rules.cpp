#include "sandbox/game/duel/Rules.h"

#include "proto/Amounts.h"
#include "proto/Dictionary.h"
#include "proto/combat.pb.h"
#include "proto/dictionary/campaign.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/media.pb.h"
#include "proto/main.pb.h"
#include "sandbox/game/duel/Valuation.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <sstream>

namespace sandbox::duel {

namespace records = proto::main::dictionaryData;

namespace {

constexpr uint32_t POTION = 6; ///< This type of spells has no name in the protocol.

/// Among the controls that a combat hides.
constexpr int HIDDEN_SHIELD = 1, HIDDEN_MANA = 2, HIDDEN_RAGE = 4;

constexpr int CAMPAIGN = 200; ///< Whom one meets in combat 1 is the monster after this one.

std::string parameter(const proto::Dictionary& dictionary, const std::string& name) {
    const auto record = dictionary.parameters.find(name);
    return record ? record->pvalue() : "";
}

std::vector<int> numbers(const proto::Dictionary& dictionary, const std::string& name) {
    std::istringstream words(parameter(dictionary, name));
    std::vector<int> numbers;
    for (int number = 0; words >> number;)
        numbers.push_back(number);
    if (numbers.empty())
        throw RulesError("There are no numbers in the parameter " + name);
    return numbers;
}

// "112345 …": six rows of kinds, the top row first. Nothing when there is no such text.
std::optional<Field> fieldOf(std::string_view text) {
    Field field;
    int count = 0;
    for (const char letter : text) {
        if (letter < '1' || letter > '0' + Rules::KINDS)
            continue;
        if (count < Field::SIZE * Field::SIZE)
            field.set({count % Field::SIZE, Field::SIZE - 1 - count / Field::SIZE}, letter - '0');
        ++count;
    }
    return count == Field::SIZE * Field::SIZE ? std::optional(field) : std::nullopt;
}

template <class Skills, class List>
Skills skillsOf(const List& list) {
    Skills skills;
    const auto most = std::min<ptrdiff_t>(list.size(), skills.end() - skills.begin());
    std::copy_n(list.begin(), most, skills.begin());
    return skills;
}

bool changesWhatFillsUp(const Skills& skills) {
    return skills[Skill::HEALTH] || skills[Skill::MANA] || skills[Skill::RAGE] || skills[Skill::SHIELD];
}

Bounds boundsOf(const proto::common::SkillBoundsList& list, bool isOfCaster) {
    Bounds bounds{.isOfCaster = isOfCaster};
    for (const auto& from : list.absolute_bounds()) {
        auto& bound = bounds.bounds.emplace_back(Bounds::Bound{Skill(from.skill_id())});
        if (from.has_lower_bound())
            bound.lower = from.lower_bound();
        if (from.has_upper_bound())
            bound.upper = from.upper_bound();
    }
    return bounds;
}

Effect::Manner mannerOf(const records::ModifyingEffect& record) {
    using Flags = records::modifyingEffect::Flags;
    if (record.mechanics_size() > 0)
        return Effect::Manner::ANSWERING;
    if (record.flags() & Flags::FLAG_INSTANT)
        return Effect::Manner::INSTANT;
    return record.flags() & Flags::FLAG_ON_START_TURN ? Effect::Manner::PERIODIC : Effect::Manner::LASTING;
}

} // namespace

Rules::Rules(const proto::Dictionary& dictionary) {
    for (int kind = 1; kind <= KINDS; ++kind)
        _gains[size_t(kind) - 1] = numbers(dictionary, "duel.cells." + std::to_string(kind));
    _ragePower = numbers(dictionary, "duel.rage_power").front();
    _shieldPower = numbers(dictionary, "duel.shield_power").front();
    _toughness = numbers(dictionary, "duel.toughness").front();
    _calmTurns = numbers(dictionary, "duel.calm_turns").front();
    _fierceness = numbers(dictionary, "duel.fierceness").front();
    _secondMana = numbers(dictionary, "duel.second_mana").front();
    _growth = numbers(dictionary, "duel.growth");
    _growth.resize(3);
    for (const auto& skill : dictionary.userSkills.all()) {
        if (skill->combat_coeff_a() > 0 && skill->skill_id() <= int(Skills::COUNT))
            _bonuses[size_t(skill->skill_id()) - 1] = {
                1 / double(skill->combat_coeff_a()), skill->has_combat_coeff_b() ? double(skill->combat_coeff_b()) : 0};
    }
    readEffects(dictionary);
    readSpells(dictionary);
    readDuelists(dictionary);
    readCampaign(dictionary);
    for (const auto& artikul : dictionary.itemArtikuls.all())
        _things[artikul->artikul_id()] = {artikul->spell_id(), skillsOf<Skills>(artikul->user_skills().mods())};
}

void Rules::readEffects(const proto::Dictionary& dictionary) {
    using proto::Amounts;
    using ModifyingFlags = records::modifyingEffect::Flags;
    using FieldFlags = records::fieldEffect::Flags;
    using EffectSkills = proto::combat::EffectSkills;

    for (const auto& record : dictionary.modifyingEffects.all()) {
        Effect& effect = _effects[record->effect_id()];
        effect.id = record->effect_id();
        effect.manner = mannerOf(*record);
        effect.occasion =
            record->mechanics_size() > 0 ? Effect::Occasion(record->mechanics(0)) : Effect::Occasion::NONE;
        effect.isOnCaster = record->flags() & ModifyingFlags::FLAG_SELF_TARGET;
        for (const auto& from : record->levels()) {
            auto& level = effect.levels.emplace_back();
            level.skills = skillsOf<Skills>(from.mod_effect_user_skills().mods());
            if (effect.manner == Effect::Manner::LASTING && changesWhatFillsUp(level.skills))
                throw RulesError("Effect " + std::to_string(effect.id) + " lasts: what fills up can't be taken back");
            level.duration = Amounts::at(from.effect_skills(), EffectSkills::ES_DURATION);
            level.isCleansing = Amounts::at(from.effect_skills(), EffectSkills::ES_DISPEL_ATTACK) > 0;
            level.silence = Amounts::at(from.mod_spell_skills(), proto::combat::SpellSkills::SS_SILENCE);
        }
    }
    for (const auto& record : dictionary.fieldEffects.all()) {
        FieldEffect& effect = _fieldEffects[record->effect_id()];
        effect.id = record->effect_id();
        effect.from = record->target_cell_id();
        effect.to = record->end_cell_id();
        effect.bounds = boundsOf(record->user_skill_bounds(), record->flags() & FieldFlags::FLAG_SELF_USER_SKILL_BOUND);
        for (const auto& offset : record->field_template())
            effect.area.push_back({offset.x(), offset.y()});
    }
}

void Rules::readSpells(const proto::Dictionary& dictionary) {
    using Flags = records::spell::Flags;
    using Types = proto::main::SpellType;
    for (const auto& record : dictionary.spells.all()) {
        Spell& spell = _spells[record->spell_id()];
        spell.id = record->spell_id();
        spell.isPassive = record->type_id() == Types::ST_RUNE || record->type_id() == Types::ST_PASSIVE;
        spell.isConsumed = record->type_id() == POTION;
        spell.isStartingTired = record->flags() & Flags::FLAG_START_WITH_COOLDOWN;
        for (const auto& from : record->levels()) {
            auto& level = spell.levels.emplace_back();
            level.skills = skillsOf<SpellSkills>(from.spell_skills());
            level.bounds = boundsOf(from.user_skill_bounds(), record->flags() & Flags::FLAG_SELF_USER_SKILL_BOUND);
            for (const auto& price : from.use_price_user_skills())
                level.prices.emplace_back(Skill(price.skill_id()), price.price());
            if (!spell.isPassive && !spell.isConsumed && level.prices.empty() && !level.skills[SpellSkill::COOLDOWN])
                throw RulesError("Spell " + std::to_string(spell.id) + " could be cast for ever");
        }
        for (const int id : record->mod_effects()) {
            const Effect& effect = _effects[id];
            if (effect.levels.size() < spell.levels.size())
                throw RulesError(
                    "Effect " + std::to_string(id) + " has fewer levels than spell " + std::to_string(spell.id));
            spell.effects.push_back(&effect);
        }
        for (const int id : record->field_effects())
            spell.fieldEffects.push_back(&_fieldEffects[id]);
        for (size_t i = 0; i < spell.levels.size(); ++i)
            spell.levels[i].worth = Valuation::ofCast(spell, int(i) + 1);
    }
}

void Rules::readDuelists(const proto::Dictionary& dictionary) {
    for (const auto& record : dictionary.monsters.all()) {
        Duelist& duelist = _duelists[int(record->monster_id())];
        duelist.skills = skillsOf<Skills>(record->skills());
        for (const auto& spell : record->spells())
            duelist.spells.push_back({.key = {spell.spell_id()}, .level = spell.level()});
    }
}

void Rules::readCampaign(const proto::Dictionary& dictionary) {
    for (const auto& record : dictionary.pveCombats.all()) {
        const int id = record->combat_id();
        const auto monster = dictionary.monsters.find(CAMPAIGN + id);
        if (!monster)
            continue;
        CampaignCombat& combat = _campaign[id];
        combat.opponent = duelist(CAMPAIGN + id, CAMPAIGN + id);
        if (const std::string power = parameter(dictionary, "duel.blows." + std::to_string(id)); !power.empty())
            combat.opponent.blowPower = std::atoi(power.c_str());
        combat.avatarId = monster->avatar_id();
        combat.level = int(monster->level());
        combat.opening.field = fieldOf(parameter(dictionary, "duel.field." + std::to_string(id)));
        combat.opening.firstUserId = record->player_first_turn();
        combat.opening.firstMana = std::atoi(parameter(dictionary, "duel.mana." + std::to_string(id)).c_str());
        // What a lesson hides has no power in it: blows would vanish in a shield that nobody sees.
        combat.opening.hasShields = !(record->locked_content_flags() & HIDDEN_SHIELD);
        combat.opening.hasMana = !(record->locked_content_flags() & HIDDEN_MANA);
        combat.opening.hasRage = !(record->locked_content_flags() & HIDDEN_RAGE);
    }
}

void Rules::grow(Duelist& duelist, int rating) const {
    const auto grown = [&](size_t what) { return _growth[what] * rating / 1000; };
    for (const Skill skill : {Skill::ATTACK, Skill::HEALING, Skill::WILL})
        duelist.skills[skill] += grown(0) * rating / 1000; // Cards come faster to who is far.
    for (const Skill skill : {Skill::HEALTH, Skill::MAX_HEALTH})
        duelist.skills[skill] += grown(1);
    for (auto& spell : duelist.spells)
        spell.level = std::min(spell.level + grown(2), int(findSpell(spell.key.spellId)->levels.size()));
}

void Rules::equip(Duelist& duelist, int artikulId, int level, int count) const {
    const auto found = _things.find(artikulId);
    const Spell* spell = found == _things.end() ? nullptr : findSpell(found->second.spellId);
    if (!spell)
        return;
    auto& thing = duelist.spells.emplace_back(Duelist::Spell{.key = {spell->id, artikulId}, .level = level});
    if (spell->isConsumed)
        thing.castCount = count;
    found->second.skills.forEach([&](Skill skill, int amount) { duelist.skills[skill] += amount * level; });
    duelist.skills[Skill::HEALTH] += found->second.skills[Skill::MAX_HEALTH] * level;
}

CampaignCombat Rules::campaignCombat(int combatId, int userId) const {
    const auto found = _campaign.find(combatId);
    if (found == _campaign.end())
        throw RulesError("There is nobody to fight with in combat " + std::to_string(combatId));
    CampaignCombat combat = found->second;
    if (combat.opening.firstUserId != 0)
        combat.opening.firstUserId = userId;
    return combat;
}

int Rules::gainOfLine(Kind kind, int cells) const {
    const auto& gains = _gains[size_t(kind) - 1];
    return gains[std::min(size_t(cells) - 3, gains.size() - 1)];
}

int Rules::woundsOfTurn(int blows, int fullHealth) const {
    const int borne = fullHealth * _toughness / 100;
    return std::min(blows, (borne + blows) / 2);
}

int Rules::withBonus(int amount, Skill skill, const Skills& skills) const {
    const Bonus& bonus = _bonuses[size_t(skill) - 1];
    return int(std::lround(amount * std::max(0.0, 1 + bonus.ofPoint * (skills[skill] - bonus.usualPoints))));
}

const Spell* Rules::findSpell(int id) const {
    const auto found = _spells.find(id);
    return found == _spells.end() ? nullptr : &found->second;
}

Duelist Rules::duelist(int monsterId, int userId) const {
    const auto found = _duelists.find(monsterId);
    if (found == _duelists.end())
        throw RulesError("There is no monster " + std::to_string(monsterId));
    Duelist duelist = found->second;
    duelist.userId = userId;
    duelist.skills[Skill::HEALTH] = duelist.skills[Skill::MAX_HEALTH];
    return duelist;
}

} // namespace sandbox::duel
