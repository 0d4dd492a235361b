#pragma once

#include "toolkit/component/groups/SimpleGroup.h"

#include <set>

namespace game::data {
class ItemData;
}

namespace game::combat {

/// A rune that a player wears.
class PlayerRuneView : public toolkit::SimpleGroup {
public:
    /// Its spells can bring this modifying effect.
    bool hasLongEffect(int effectId) const { return _possibleLongEffects.contains(effectId); }
    /// Our middle on the stage: from here its projectiles fly.
    display::Point emittingGlobalPosition() const { return localToGlobal({width() / 2, height() / 2}); }

protected:
    explicit PlayerRuneView(std::shared_ptr<data::ItemData> item) : _item(std::move(item)) {}
    void initInstance() override;
    void createChildren() override;

private:
    std::shared_ptr<data::ItemData> _item;
    std::set<int> _possibleLongEffects;
};

} // namespace game::combat
