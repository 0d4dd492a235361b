#include "sandbox/dictionary/maker/SpellWords.h"

#include "corelib/StringUtil.h"
#include "proto/Amounts.h"
#include "proto/combat.pb.h"
#include "proto/dictionary.pb.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <utility>

namespace sandbox::dictionary {

namespace {

using proto::Amounts;
using proto::combat::EffectSkills;
using proto::combat::SpellSkills;
using proto::combat::UserSkills;

enum class Change { ANY, LOSS, GAIN };

struct Named {
    std::string_view name;
    int skillId;
    Change change = Change::ANY;
};

/// What effects change.
constexpr Named SKILLS[]{{"damage", UserSkills::US_CURR_HEALTH, Change::LOSS},
    {"health", UserSkills::US_CURR_HEALTH, Change::GAIN}, {"mana", UserSkills::US_CURR_MANA},
    {"rage", UserSkills::US_RAGE}, {"shield", UserSkills::US_DEFENCE}, {"attack", UserSkills::US_ATTACK},
    {"healing", UserSkills::US_HEALING}};

template <class Records>
auto* find(Records& records, int effectId) {
    const auto found = std::ranges::find(records, effectId, [](const auto& each) { return each.effect_id(); });
    return found == records.end() ? nullptr : &*found;
}

bool isGrowing(const std::vector<int>& amounts) {
    return std::ranges::adjacent_find(amounts, std::ranges::not_equal_to()) != amounts.end();
}

std::string list(const std::vector<int>& amounts) {
    std::vector<std::string> each;
    std::ranges::transform(amounts, std::back_inserter(each), [](int amount) { return std::to_string(amount); });
    return corelib::StringUtil::join(each, "/");
}

} // namespace

void SpellWords::write() {
    for (auto& spell : *_data.mutable_spells()) {
        if (isGrowing(amounts(spell, "price")))
            spell.mutable_description()->append("\n" + text("spell.price"));
        spell.set_description(tell(spell, spell.description()));
        for (const int id : spell.mod_effects())
            if (auto* effect = find(*_data.mutable_modifying_effects(), id))
                lend(spell, *effect);
        for (const int id : spell.field_effects())
            if (auto* effect = find(*_data.mutable_field_effects(), id))
                lend(spell, *effect);
        for (auto& artikul : *_data.mutable_item_artikuls())
            if (artikul.spell_id() == spell.spell_id())
                lend(spell, artikul);
    }
}

template <class Record>
void SpellWords::lend(const Spell& spell, Record& record) {
    if (!record.has_title())
        record.set_title(spell.title());
    record.set_description(record.has_description() ? tell(spell, record.description()) : spell.description());
}

/// "$(damage)$" is the number, or those of all levels: "18/20/22 (by level)". What belongs to it comes with it, as it
/// stands or in the form that the number asks for: "$(attack:% harder)$", "$(turns:turn,turns,turns)$".
std::string SpellWords::tell(const Spell& spell, const std::string& written) {
    std::string told;
    bool isExplained = false;
    size_t at = 0;
    for (size_t begin; (begin = written.find("$(", at)) != std::string::npos;) {
        const size_t end = std::min(written.find(")$", begin), written.size());
        const auto name = std::string_view(written).substr(begin + 2, end - begin - 2);
        const auto colon = std::min(name.find(':'), name.size());
        const auto all = amounts(spell, name.substr(0, colon));
        told += written.substr(at, begin - at);
        at = std::min(end + 2, written.size());
        if (all.empty()) {
            fail(spell, "has no number named " + std::string(name));
            continue;
        }
        told += isGrowing(all) ? list(all) : std::to_string(all.front());
        const auto word = name.substr(std::min(colon + 1, name.size()));
        told +=
            word.find(',') == word.npos ? std::string(word) : " " + corelib::StringUtil::declension(all.back(), word);
        if (isGrowing(all) && !std::exchange(isExplained, true))
            told += " " + text("spell.by_level");
    }
    return told + written.substr(at);
}

std::vector<int> SpellWords::amounts(const Spell& spell, std::string_view name) const {
    std::vector<int> all;
    for (int level = 1; level <= spell.levels_size(); ++level)
        if (const auto amount = amountAt(spell, name, level))
            all.push_back(*amount);
    return all;
}

std::optional<int> SpellWords::amountAt(const Spell& spell, std::string_view name, int level) const {
    const auto& own = spell.levels(level - 1);
    const auto unlessZero = [](int amount) { return amount == 0 ? std::nullopt : std::optional(std::abs(amount)); };
    if (name == "price")
        return own.use_price_user_skills().empty() ? std::nullopt : std::optional(own.use_price_user_skills(0).price());
    if (name == "delay")
        return unlessZero(Amounts::at(own.spell_skills(), SpellSkills::SS_DELAY));
    if (name == "limit" && own.user_skill_bounds().absolute_bounds_size() > 0)
        return own.user_skill_bounds().absolute_bounds(0).upper_bound();
    if (name == "cells") {
        const auto* effect =
            spell.field_effects().empty() ? nullptr : find(_data.field_effects(), spell.field_effects(0));
        return unlessZero(effect ? effect->field_template_size() : 0);
    }

    const auto* named = std::ranges::find(SKILLS, name, &Named::name);
    for (const int id : spell.mod_effects()) {
        const auto* effect = find(_data.modifying_effects(), id);
        if (!effect || effect->levels_size() < level)
            continue;
        const auto& grown = effect->levels(level - 1);
        if (const int turns = Amounts::at(grown.effect_skills(), EffectSkills::ES_DURATION);
            name == "turns" && turns > 0)
            return turns;
        if (named == std::end(SKILLS))
            continue;
        const int amount = Amounts::at(grown.mod_effect_user_skills().mods(), named->skillId);
        if (amount != 0 && (named->change == Change::ANY || (named->change == Change::GAIN) == (amount > 0)))
            return std::abs(amount);
    }
    return std::nullopt;
}

std::string SpellWords::text(const std::string& key) const {
    const auto found = std::ranges::find(_data.texts(), key, [](const auto& each) { return each.name(); });
    return found == _data.texts().end() ? key : found->text();
}

void SpellWords::fail(const Spell& spell, const std::string& text) {
    _problems.push_back("Spell " + std::to_string(spell.spell_id()) + " " + text);
}

} // namespace sandbox::dictionary
