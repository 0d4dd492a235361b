#pragma once

#include "game/core/GameManager.h"
#include "game/navigation/PopupWindowTypes.h"
#include "game/navigation/Turn.h"

namespace game::navigation {

/// Lets pop-ups wait their turn: one at a time, and only where the player's screen admits their kind, so that nobody is
/// interrupted elsewhere. A pop-up is known by its kind and the callback that shows it.
class PopupWindowManager : public GameManager {
public:
    using Show = platform::Callback<void(Turn)>;

    static PopupWindowManager& getInstance();

    /// Once, until it is shown. Who has more to show than one turn allows queues himself again.
    void addPopupToQueue(PopupWindowTypes type, Show show);
    void removePopupFromQueue(PopupWindowTypes type, const Show& show);
    /// Wherever the player is, if nothing else is before him.
    void forceShowPopup(PopupWindowTypes type);
    /// For what the player has opened himself and wants to see to its end.
    Turn takeTurn(PopupWindowTypes type);

    void activate() override;

protected:
    PopupWindowManager() = default;
    void handleDeinit() override;

private:
    struct Popup {
        PopupWindowTypes type;
        Show show;
        friend bool operator==(const Popup&, const Popup&) = default;
    };
    using Queue = std::vector<Popup>;

    void tryShow();
    void show(Queue::iterator place);

    Queue _popupsQueue;
    int _turns = 0; ///< Under way.
    int _session = 0;
    PopupWindowTypes _lastShownPopupType{};
};

} // namespace game::navigation
