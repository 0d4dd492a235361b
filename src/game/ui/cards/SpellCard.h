#pragma once

#include "game/ui/cards/Card.h"

namespace proto::main::dictionaryData {
class Spell;
}

namespace game::ui {

/// A spell with what it costs and how long it rests, at the level that the player has.
class SpellCard : public Card {
public:
    using SpellPtr = std::shared_ptr<const proto::main::dictionaryData::Spell>;

    const SpellPtr& spell() const { return _spell; }
    /// Null, for a spell that the dictionary lacks, leaves the card empty. A card that has just grown says its level:
    /// the player is told of the spell after that.
    void setSpell(SpellPtr spell, int levelOfCard = 1);

protected:
    SpellCard() = default;
    void createChildren() override;

private:
    SpellPtr _spell;
    std::shared_ptr<GameTextField> _castPrice;
    std::shared_ptr<GameTextField> _cooldown;
};

} // namespace game::ui
