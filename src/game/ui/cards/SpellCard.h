#pragma once

#include "game/ui/cards/Card.h"

namespace proto::main::dictionaryData {
class Spell;
}

namespace game::ui {

/// A spell with what it costs and how long it rests, at the level that the player has learned.
class SpellCard : public Card {
public:
    using SpellPtr = std::shared_ptr<const proto::main::dictionaryData::Spell>;

    const SpellPtr& spell() const { return _spell; }
    /// Null, for a spell that the dictionary lacks, leaves the card empty.
    void setSpell(SpellPtr spell);

protected:
    SpellCard() = default;
    void createChildren() override;

private:
    SpellPtr _spell;
    std::shared_ptr<GameTextField> _castPrice;
    std::shared_ptr<GameTextField> _cooldown;
};

} // namespace game::ui
