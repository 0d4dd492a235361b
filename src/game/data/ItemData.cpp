#include "game/data/ItemData.h"

#include "game/dictionary/DictionariesManager.h"
#include "proto/Amounts.h"
#include "proto/dictionary/items.pb.h"
#include "proto/items.pb.h"

#include <algorithm>

namespace game::data {

using proto::Amounts;
using ArtSkills = proto::items::ArtSkills;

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

} // namespace game::data
