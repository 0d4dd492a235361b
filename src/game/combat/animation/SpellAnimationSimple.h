#pragma once

#include "game/combat/animation/CombatAnimation.h"
#include "proto/combat.pb.h"
#include "toolkit/component/SmartImage.h"

namespace game::combat {

/// What an item does when it has no animation of its own: its picture appears above the player for a moment.
class SpellAnimationSimple : public CombatAnimation {
public:
    void show() override;

protected:
    explicit SpellAnimationSimple(proto::combat::SpellKey spellKey) : _spellKey(std::move(spellKey)) {}
    void createChildren() override;

private:
    std::string pictureLink() const;

    proto::combat::SpellKey _spellKey;
    std::shared_ptr<toolkit::SmartImage> _image;
};

} // namespace game::combat
