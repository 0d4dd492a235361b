#pragma once

#include "game/combat/players/PlayerRuneView.h"
#include "toolkit/component/groups/HorizontalGroup.h"

#include <google/protobuf/repeated_ptr_field.h>

namespace proto::common {
class ArtifactInfoFull;
}

namespace game::combat {

/// The runes of a player that do something.
class PlayerRunesList : public toolkit::HorizontalGroup {
public:
    void startGame(const google::protobuf::RepeatedPtrField<proto::common::ArtifactInfoFull>& runes);
    bool hasRunes() const { return !_runeViews.empty(); }
    /// The first one that can bring this modifying effect, or null.
    std::shared_ptr<PlayerRuneView> getRuneForEffect(int effectId) const;

protected:
    PlayerRunesList() : HorizontalGroup(6) {}

private:
    std::vector<std::shared_ptr<PlayerRuneView>> _runeViews;
};

} // namespace game::combat
