#pragma once

#include "game/core/GameManager.h"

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

/// Lets pop-ups wait their turn: one at a time, and only on the main screen, so that nobody is interrupted elsewhere. A
/// pop-up is named by its kind and the callback that shows it; its owner says when it is done.
class PopupWindowManager : public GameManager {
public:
    /// With the kind, also when it was queued already.
    static constexpr std::string_view NEW_POPUP_ADDED = "newPopupAdded";
    using Show = platform::Callback<void()>;

    static PopupWindowManager& getInstance();

    void addPopupToQueue(PopupWindowTypes type, Show callback);
    void popupClosed(PopupWindowTypes type, const Show& callback);
    void removePopupFromQueue(PopupWindowTypes type, const Show& callback);
    /// Between two of an owner's own pop-ups: others of a lower kind may go first.
    void tryShowNextPopup();
    /// For screens that want their kind shown at once, wherever the player is.
    void forceShowPopup(PopupWindowTypes type);

    void activate() override;

protected:
    PopupWindowManager() = default;
    void handleDeinit() override;

private:
    struct Popup {
        PopupWindowTypes type;
        Show callback;
        friend bool operator==(const Popup&, const Popup&) = default;
    };

    void tryShow();
    void show(Popup popup);

    std::vector<Popup> _popupsQueue;
    bool _isDisplayingPopup = false;
    PopupWindowTypes _lastShownPopupType{};
};

} // namespace game::navigation
