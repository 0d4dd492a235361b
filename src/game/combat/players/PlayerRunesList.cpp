#include "game/combat/players/PlayerRunesList.h"

#include "game/data/ItemData.h"
#include "proto/common.pb.h"

namespace game::combat {

void PlayerRunesList::startGame(const google::protobuf::RepeatedPtrField<proto::common::ArtifactInfoFull>& runes) {
    for (const auto& rune : runes)
        if (!rune.spells().empty())
            _runeViews.push_back(add<PlayerRuneView>(
                std::make_shared<data::ItemData>(std::make_shared<proto::common::ArtifactInfoFull>(rune))));
}

std::shared_ptr<PlayerRuneView> PlayerRunesList::getRuneForEffect(int effectId) const {
    for (const auto& rune : _runeViews)
        if (rune->hasLongEffect(effectId))
            return rune;
    return nullptr;
}

} // namespace game::combat
