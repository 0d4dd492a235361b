#include "game/data/ItemData.h"

#include "game/managers/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "proto/Amounts.h"
#include "proto/PowerFormulas.h"
#include "proto/PreviewItem.h"
#include "proto/dictionary_records.pb.h"
#include "proto/items.pb.h"

#include <algorithm>
#include <tuple>

namespace game::data {

using managers::DictionariesManager;
using proto::Amounts;
using ArtSkills = proto::items::ArtSkills;

namespace {

DictionariesManager& dic() {
    return DictionariesManager::getInstance();
}

double globalScaler() {
    return dic().getParameterNumber("items.global_budget_scaler");
}

constexpr int SKILL_POWER = 51;

} // namespace

ItemData::ItemData(std::shared_ptr<Info> artifactInfo) : _info(std::move(artifactInfo)) {
    if (_info->container_backtimer() > 0)
        _containerTimer.emplace(_info->container_backtimer());
    updateDic();
}

void ItemData::updateDic() {
    _artikul = dic().getItemArtikul(artikulId());
}

int ItemData::artikulId() const {
    return _info->artikul_id();
}

int ItemData::artifactId() const {
    return _info->artifact_id();
}

int ItemData::skill(int id) const {
    return Amounts::at(_info->art_skills(), id);
}

void ItemData::setCurrentDurab(int value) {
    Amounts::add(*_info->mutable_art_skills(), ArtSkills::AS_CURR_DURAB, value - currentDurab());
}

int ItemData::qualityId() const {
    const int highest = dic().itemQualityMaxValue(), lowest = dic().itemQualityMinValue();
    return std::max(std::min(skill(ArtSkills::AS_QUALITY), highest), lowest);
}

int ItemData::level() const {
    return _info->has_level() ? _info->level() : currentDurab() != 0;
}

ResourcesData ItemData::price() const {
    using Resources = proto::common::Resources;
    ResourcesData price;
    price.setAmount(Resources::COINS, skill(ArtSkills::AS_COIN_PRICE));
    price.setAmount(Resources::DIAMONDS, skill(ArtSkills::AS_DIAMOND_PRICE));
    price.setAmount(Resources::SHATTERS, skill(ArtSkills::AS_SHATTER_PRICE));
    price.setAmount(Resources::MARKS, skill(ArtSkills::AS_MARK_PRICE));
    return price;
}

void ItemData::setContainerTimer(int seconds) {
    if (_containerTimer)
        _containerTimer->setCountdown(seconds);
}

int ItemData::typeId() const {
    return _artikul ? _artikul->type_id() : 0;
}

bool ItemData::hasFlag(int flag) const {
    return _artikul && (_artikul->flags() & flag);
}

// --- Rules ---

ItemsUtils::ItemPtr ItemsUtils::generateItemDataFromArtikul(int artikulId) {
    return std::make_shared<ItemData>(
        std::make_shared<ItemData::Info>(proto::PreviewItem::make(*dic().dictionary(), artikulId, globalScaler())));
}

ItemsUtils::ItemPtr ItemsUtils::generateItemDataWithLevel(int artikulId, int level) {
    return std::make_shared<ItemData>(std::make_shared<ItemData::Info>(
        proto::PreviewItem::makeWithLevel(*dic().dictionary(), artikulId, level, globalScaler())));
}

bool ItemsUtils::isStackable(int artikulId) {
    const auto artikul = dic().getItemArtikul(artikulId);
    return artikul && (artikul->flags() & proto::main::dictionaryData::itemArtikul::Flags::FLAG_STACKABLE);
}

const ItemsUtils::ArtikulLevel* ItemsUtils::findLevel(const ItemData& item, int level) {
    if (item.artikulDic())
        for (const auto& each : item.artikulDic()->artikul_levels())
            if (each.level() == level)
                return &each;
    return nullptr;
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

std::vector<int> ItemsUtils::getSkillsDeltaForNextLevel(const ArtikulLevel& nextLevel) {
    const auto& mods = nextLevel.add_user_skills().mods();
    std::vector<int> delta(mods.begin(), mods.end());
    const int power = managers::UserManager::getInstance().getUserSkillValue(SKILL_POWER);
    proto::PowerFormulas::addDeltaCalculatedSkills(dic().powerFormulas(), delta, power,
                                                   power + Amounts::at(mods, SKILL_POWER));
    return delta;
}

bool ItemsUtils::isBeforeInShop(const ItemData& item1, const ItemData& item2) {
    const auto rank = [](const ItemData& item) {
        const ResourcesData price = item.price();
        return std::tuple(price.shatters(), price.marks(), price.diamonds(), price.coins(), item.artikulId());
    };
    return rank(item1) < rank(item2);
}

} // namespace game::data
