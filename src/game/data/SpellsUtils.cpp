/*
 * Pairs the avatar spells of a cult with the item cards that name them. Spells without a card are
 * left out, and so are cards whose spell is not in the cult's list.
 */
#include "game/data/SpellsUtils.h"

#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"

#include <algorithm>

namespace game::data {

namespace {

constexpr int SPELL_TYPE_OF_AVATARS = 1;

} // namespace

std::vector<AvatarSpellData> SpellsUtils::getUpgradableAvatarSpellsData(int cultId) {
    const auto cult = dic().getCult(cultId);
    // An unknown cult ends like a missing group, with an empty result.
    const auto cards = cult ? dic().getArtikulGroup(cult->artikul_group_id()) : nullptr;
    if (!cards)
        return {};
    std::map<int, int> cardsBySpell;
    // If two cards name one spell, the later one wins.
    for (const int artikulId : cards->artikul_ids())
        if (const auto artikul = dic().getItemArtikul(artikulId); artikul && artikul->has_spell_id())
            cardsBySpell[artikul->spell_id()] = artikulId;
    auto spells = dic().getSpellsList(cultId, {SPELL_TYPE_OF_AVATARS});
    // Stable, so spells of equal order stay as the dictionary listed them.
    std::ranges::stable_sort(spells, {}, [](const auto& spell) { return spell->sort_order(); });
    std::vector<AvatarSpellData> upgradable;
    for (const auto& spell : spells)
        if (const auto card = cardsBySpell.find(spell->spell_id()); card != cardsBySpell.end())
            upgradable.push_back({spell->spell_id(), card->second});
    return upgradable;
}

} // namespace game::data
