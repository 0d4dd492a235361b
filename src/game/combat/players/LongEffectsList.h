#pragma once

#include "game/combat/players/LongEffectView.h"

namespace game::combat {

/// The effects that lie on a player, the newest on top.
class LongEffectsList : public toolkit::SimpleGroup {
public:
    /// Null when it is not shown.
    std::shared_ptr<LongEffectView> getLongEffectView(int longEffectId) const;
    /// Counted from 1 at the top; null when there is none.
    std::shared_ptr<LongEffectView> getLongEffectByPosition(int position) const;

protected:
    explicit LongEffectsList(bool leftPlayerAlign) : _isLeft(leftPlayerAlign) {}

private:
    [[maybe_unused]] bool _isLeft;
};

} // namespace game::combat
