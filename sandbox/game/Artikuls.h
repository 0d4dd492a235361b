#pragma once

#include "proto/Amounts.h"
#include "proto/dictionary/items.pb.h"
#include "proto/items.pb.h"

namespace sandbox::game {

using Artikul = proto::main::dictionaryData::ItemArtikul;

/// It belongs to an avatar and teaches a spell.
inline bool isCard(const Artikul& artikul) {
    using Types = proto::items::ItemTypes;
    return artikul.type_id() >= Types::ITEM_TYPE_WEAPON && artikul.type_id() <= Types::ITEM_TYPE_RELIC;
}

/// From 1 to 4.
inline int qualityOf(const Artikul& artikul) {
    return proto::Amounts::at(artikul.art_skills(), proto::items::ArtSkills::AS_QUALITY);
}

} // namespace sandbox::game
