#include "game/ui/rewards/BaseRewardViewProvider.h"

namespace game::ui {

BaseRewardViewProvider::ViewPtr BaseRewardViewProvider::createNextView() {
    if (_entries.empty())
        return nullptr;
    const auto entry = _entries.front();
    _entries.pop_front();
    return createView(*entry);
}

} // namespace game::ui
