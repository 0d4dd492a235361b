#pragma once

#include "corelib/ServerTime.h"
#include "game/core/ResourcesData.h"

#include <memory>
#include <optional>

namespace proto::common {
class ArtifactInfoFull;
}
namespace proto::main::dictionaryData {
class ItemArtikul;
}

namespace game::data {

using core::ResourcesData;

/// One item: of the player, of the shop, of a reward. It joins what the server tells of it with what the dictionary
/// knows of its kind.
class ItemData {
public:
    using Info = proto::common::ArtifactInfoFull;
    using Artikul = proto::main::dictionaryData::ItemArtikul;

    /// The record is shared: what is changed here, all its holders see.
    explicit ItemData(std::shared_ptr<Info> artifactInfo);

    int quantity = 1;      ///< Shown beside it.
    int shopItemId = 0;    ///< The offer that it stands for in a shop.
    int currentSlotId = 0; ///< Where the player wears it.

    const std::shared_ptr<Info>& artifactInfo() const { return _info; }
    int artikulId() const;  ///< Its kind.
    int artifactId() const; ///< This one.
    /// Null for a kind that the dictionary does not know.
    const std::shared_ptr<const Artikul>& artikulDic() const { return _artikul; }
    /// The dictionary is another one.
    void updateDic();

    int maxDurab() const { return skill(1); }
    int stackLimit() const { return skill(1); }
    int minLevel() const { return skill(2); }
    /// Of what can be stacked, and of pets that are still collected: how many there are.
    int currentDurab() const { return skill(5); }
    void setCurrentDurab(int value);
    int satiety() const { return skill(11); }
    int maxSatiety() const { return skill(12); }
    int qualityId() const;
    int level() const;
    ResourcesData price() const;

    /// Seconds until the chest can be opened.
    int containerTimer() const { return _containerTimer ? _containerTimer->countdown() : 0; }
    bool hasContainerTimer() const { return containerTimer() > 0; }
    /// Only a chest that had a time to wait for gets another one.
    void setContainerTimer(int seconds);

    bool isNotForRepair() const { return hasFlag(2); }
    bool isNotForSale() const { return hasFlag(16); }
    bool isStackable() const { return hasFlag(32); }
    bool isEquipment() const { return typeId() >= 1 && typeId() <= 6; }
    bool isElixir() const { return typeId() == 7; }
    bool isKey() const { return typeId() == 8 || typeId() == 9; }
    int typeId() const;

private:
    int skill(int id) const;
    bool hasFlag(int flag) const;

    std::shared_ptr<Info> _info;
    std::shared_ptr<const Artikul> _artikul;
    std::optional<corelib::CountdownData> _containerTimer;
};

} // namespace game::data
