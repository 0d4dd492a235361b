#pragma once

#include "corelib/ServerTime.h"
#include "platform/Callback.h"

#include <optional>

namespace game::navigation {

/// Windows that managers put before the player without knowing them. Whoever shows them is there as long as the game.
class IPlayerWindows {
public:
    static IPlayerWindows& getInstance();
    virtual ~IPlayerWindows();

    /// The server will stop soon.
    virtual void showSoftStopNotice() = 0;
    /// Where more of it can be bought, for resources that the bank does not sell.
    virtual void showBuyResource(int resourceId) = 0;
    /// Why a part of the game is still closed. Nothing opens for one that the dictionary does not know.
    virtual void showLockedContent(int contentLockId) = 0;
    /// A new player's first word of the story; calls when he has read it.
    virtual void showIntroduction(platform::Callback<void()> passed) = 0;
    virtual void showNewsExpired() = 0;
    virtual void showOfferExpired() = 0;
    /// Calls when the player has closed it.
    virtual void showEventExpired(platform::Callback<void()> closed) = 0;
    /// The event that is to be shown is a new level. False when no window opens.
    virtual bool showNewLevel() = 0;
    /// Asks how the player likes the game, and calls when the window is closed.
    virtual void showRateGame(platform::Callback<void()> closed) = 0;
    /// An offer made for the player alone, or all of its group; nothing for `timeLeft`: it stays. Calls when the player
    /// has closed it. False when nothing opens.
    virtual bool showPersonalOption(
        int optionId, const std::optional<corelib::CountdownData>& timeLeft, platform::Callback<void()> closed) = 0;
    /// The device's store does not sell what the player wants, at least not now.
    virtual void showStoreUnavailable() = 0;
    // Why a rune or a pet can't be put on.
    virtual void showPetIsHungry() = 0;
    virtual void showNoFreePetSlots() = 0;
    virtual void showNoFreeRuneSlots() = 0;
    /// Nobody needs the key any more: the accounts are one.
    virtual void closeMergeKey() = 0;
    /// Those that tell something, also if the player may not close them.
    virtual void closeInfoWindows() = 0;

protected:
    IPlayerWindows();
};

} // namespace game::navigation
