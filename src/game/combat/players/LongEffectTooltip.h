#pragma once

#include "game/ui/tooltips/BaseTooltip.h"

namespace game::combat {

struct LongEffectTooltipData {
    int effectId;
    int turnsLeft;
    bool isRune; ///< It comes from a rune, and has no end.
};

/// What an effect does to its bearer, and how long still. Its data is a `LongEffectTooltipData`.
class LongEffectTooltip : public ui::BaseTooltip {
public:
    void setData(const std::any& data) override;

protected:
    LongEffectTooltip() = default;
};

} // namespace game::combat
