#pragma once

#include "corelib/ServerTime.h"
#include "game/core/InputLock.h"
#include "platform/Callback.h"

#include <optional>
#include <string>

namespace game::core {

/// The root of all that the game shows, as those below it know it.
class IGame {
public:
    virtual ~IGame() = default;

    /// Builds what every screen stands on; several frames long. Once done, it is done for the life of the process.
    virtual void init(platform::Callback<void()> completeHandler) = 0;
    virtual bool inited() const = 0;
    /// Opens the first screen of a session.
    virtual void start() = 0;
    virtual bool isReadyToShow() const = 0;
    /// Calls once, when the first screen is whole.
    virtual void whenReadyToShow(platform::Callback<void()> handler) = 0;

    virtual InputLocks& inputLocks() = 0;
};

/// Windows that may have to open whatever else goes on.
class IGameWindows {
public:
    virtual ~IGameWindows() = default;

    /// Over everything, not closable by the player.
    virtual void showFatalError(const std::string& text) = 0;
    virtual void hideFatalError() = 0;
    /// Tells of an error that was reported.
    virtual void showError(const std::string& title) = 0;
    /// The server takes no more commands.
    virtual void showServerSoftStop() = 0;
    /// It will stop soon.
    virtual void showSoftStopNotice() = 0;
    virtual void showNotEnoughResource(int resourceId) = 0;
    /// Where more of it can be bought, for resources that the bank does not sell.
    virtual void showBuyResource(int resourceId) = 0;
    /// Why a part of the game is still closed. Nothing opens for one that the dictionary does not know.
    virtual void showLockedContent(int contentLockId) = 0;
    /// A new player's first word of the story; calls when he has read it.
    virtual void showIntroduction(platform::Callback<void()> passed) = 0;
    virtual void showNewsExpired() = 0;
    /// Calls when the player has closed it.
    virtual void showEventExpired(platform::Callback<void()> closed) = 0;
    /// The event that is to be shown is a new level. False when no window opens.
    virtual bool showNewLevel() = 0;
    /// Asks how the player likes the game, and calls when the window is closed. False when none opens.
    virtual bool showRateGame(platform::Callback<void()> closed) = 0;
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
};

} // namespace game::core
