#pragma once

namespace game::navigation {

/// What managers put before the player on their own; the lower kinds go first.
enum class PopupWindowTypes {
    TYPE_IMPORTANT_NEWS = 1,
    TYPE_OPEN_CHEST,
    TYPE_EVENT,
    TYPE_NEW_CARD,
    TYPE_UPGRADE_SPELL,
    TYPE_SAFE_BILLING,
    TYPE_LOGIN_REWARDS,
    TYPE_MINI_RATINGS_REWARDS,
    TYPE_PERSONAL_OPTION,
    TYPE_RATE_GAME,
};

} // namespace game::navigation
