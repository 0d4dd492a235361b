#include "game/data/ItemsUtils.h"

#include "game/core/ResourcesData.h"
#include "game/data/PowerFormulas.h"
#include "game/data/PreviewItem.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/Amounts.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"

#include <algorithm>
#include <tuple>

namespace game::data {

using proto::Amounts;

namespace {

double globalScaler() {
    return dic().getParameterNumber("items.global_budget_scaler");
}

} // namespace

ItemsUtils::ItemPtr ItemsUtils::generateItemDataFromArtikul(int artikulId) {
    return std::make_shared<ItemData>(
        std::make_shared<ItemData::Info>(PreviewItem::make(*dic().dictionary(), artikulId, globalScaler())));
}

ItemsUtils::ItemPtr ItemsUtils::generateItemDataWithLevel(int artikulId, int level) {
    return std::make_shared<ItemData>(std::make_shared<ItemData::Info>(
        PreviewItem::makeWithLevel(*dic().dictionary(), artikulId, level, globalScaler())));
}

bool ItemsUtils::isStackable(int artikulId) {
    const auto artikul = dic().getItemArtikul(artikulId);
    return artikul && (artikul->flags() & proto::main::dictionaryData::itemArtikul::Flags::FLAG_STACKABLE);
}

ItemsUtils::RuneLevelPtr ItemsUtils::findRuneLevel(const ItemData& item, int level) {
    if (item.artikulDic())
        for (const auto& each : dic().getRuneLevels(item.artikulDic()->rune_rule_id()))
            if (each->level() == level)
                return each;
    return nullptr;
}

int ItemsUtils::getTotalRuneLevels(const ItemData& item) {
    int highest = 0;
    if (item.artikulDic())
        for (const auto& each : dic().getRuneLevels(item.artikulDic()->rune_rule_id()))
            highest = std::max(highest, int(each->level()));
    return highest;
}

std::vector<int> ItemsUtils::getSkillsDeltaForNextLevel(const ArtikulLevel& nextLevel, int power) {
    const auto& mods = nextLevel.add_user_skills().mods();
    std::vector<int> delta(mods.begin(), mods.end());
    PowerFormulas::addDeltaCalculatedSkills(
        dic().powerFormulas(), delta, power, power + Amounts::at(mods, SKILL_POWER));
    return delta;
}

bool ItemsUtils::isBeforeInShop(const ItemData& item1, const ItemData& item2) {
    const auto rank = [](const ItemData& item) {
        const ResourcesData price = item.price();
        return std::tuple(price.shatters(), price.marks(), price.diamonds(), price.coins(), item.artikulId());
    };
    return rank(item1) < rank(item2);
}

const ItemsUtils::ArtikulLevel* ItemsUtils::findLevel(const ItemData& item, int level) {
    if (item.artikulDic())
        for (const auto& each : item.artikulDic()->artikul_levels())
            if (each.level() == level)
                return &each;
    return nullptr;
}

int ItemsUtils::countPlaces(int cultId, bool ofPets) {
    int count = 0;
    for (const auto& places : dic().getRuneSlots(cultId))
        if (isPetSlot(places->slot_id()) == ofPets)
            count += places->slots_number();
    return count;
}

bool ItemsUtils::hasPlaceFor(int cultId, const ItemData& item) {
    return item.artikulDic() && std::ranges::any_of(dic().getRuneSlots(cultId), [&](const auto& places) {
        return places->slot_id() == item.artikulDic()->slot_id();
    });
}

} // namespace game::data
