#include "sandbox/game/duel/Rules.h"

#include "proto/Dictionary.h"
#include "proto/dictionary_records.pb.h"

#include <algorithm>
#include <sstream>

namespace sandbox::duel {

namespace records = proto::main::dictionaryData;

namespace {

std::vector<int> numbers(const proto::Dictionary& dictionary, const std::string& name) {
    const auto parameter = dictionary.parameters.find(name);
    if (!parameter)
        throw RulesError("There is no parameter " + name);
    std::istringstream words(parameter->pvalue());
    std::vector<int> numbers;
    for (int number = 0; words >> number;)
        numbers.push_back(number);
    return numbers;
}

template <class List, class Amounts>
void copy(const List& list, Amounts& amounts) {
    std::copy_n(list.begin(), std::min<size_t>(size_t(list.size()), size_t(amounts.end() - amounts.begin())),
                amounts.begin());
}

} // namespace

Rules::Rules(const proto::Dictionary& dictionary) {
    for (int kind = 1; kind <= KINDS; ++kind)
        _gains[size_t(kind) - 1] = numbers(dictionary, "duel.cells." + std::to_string(kind));

    for (const auto& record : dictionary.modifyingEffects.all()) {
        Effect& effect = _effects[record->effect_id()];
        effect.id = record->effect_id();
        effect.isOnCaster = record->flags() & records::modifyingEffect::Flags::FLAG_SELF_TARGET;
        for (const auto& level : record->levels())
            copy(level.mod_effect_user_skills().mods(), effect.levels.emplace_back().skills);
    }
    for (const auto& record : dictionary.spells.all()) {
        Spell& spell = _spells[record->spell_id()];
        spell.id = record->spell_id();
        for (const auto& from : record->levels()) {
            auto& level = spell.levels.emplace_back();
            copy(from.spell_skills(), level.skills);
            for (const auto& price : from.use_price_user_skills())
                level.prices.emplace_back(Skill(price.skill_id()), price.price());
        }
        for (const int id : record->mod_effects())
            spell.effects.push_back(&_effects.at(id));
    }
    for (const auto& record : dictionary.monsters.all()) {
        Duelist& duelist = _duelists[int(record->monster_id())];
        copy(record->skills(), duelist.skills);
        for (const auto& spell : record->spells())
            duelist.spells.push_back({.key = {spell.spell_id()}, .level = spell.level()});
    }
}

int Rules::gain(Kind kind, int cells) const {
    const auto& gains = _gains[size_t(kind) - 1];
    if (cells < 3)
        return gains.front() * cells / 3;
    return gains[std::min(size_t(cells) - 3, gains.size() - 1)];
}

const Rules::Spell* Rules::findSpell(int id) const {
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
