#pragma once

#include "game/ui/tooltips/ThingTooltip.h"

namespace game::ui {

struct SpellTooltipData {
    int spellId;
    int level; ///< From 1.
};

/// What a spell does, what it costs and how long it rests. Its data is a `SpellTooltipData`.
class SpellTooltip : public ThingTooltip {
public:
    void setData(const std::any& data) override;

protected:
    SpellTooltip() = default;
    /// In a duel a rune's spell has no price: it works by itself.
    void showSpell(int spellId, int level, bool isForCombat);
};

} // namespace game::ui
