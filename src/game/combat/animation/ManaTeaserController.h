#pragma once

#include "display/FrameClock.h"
#include "platform/Callback.h"

#include <vector>

namespace game::combat {

/// The beat at which the player's mana bar and all spells that can be paid from it shine together while there is mana
/// in plenty. One for each duel; the mana bar starts and stops it.
class ManaTeaserController : public platform::Object {
public:
    /// From this much mana on it shines.
    static constexpr int LEFT_PLAYER_MANA_VALUE_TEASER = 70;
    /// How long one shine takes, and how long it is from one to the next.
    static constexpr double ANIMATION_TIME = 0.8;
    static constexpr double REANIMATION_DELAY = 1.6;

    static ManaTeaserController& getInstance();
    /// The next duel begins with a new one.
    static void destroyInstance();

    /// At each beat. The same handler is held once.
    void registerActivateCallback(platform::Callback<void()> callback);
    /// When it stops.
    void registerDeactivateCallback(platform::Callback<void()> callback);

    /// The first beat comes after the usual delay.
    void activate();
    void deactivate();
    /// The duel is over: it shines no more, whatever bars still do.
    void finish();

protected:
    ManaTeaserController() = default;

private:
    using Callbacks = std::vector<platform::Callback<void()>>;
    static void callAll(const Callbacks& callbacks);

    display::Scheduled _beat;
    bool _isFinished = false;
    Callbacks _activateCallbacks;
    Callbacks _deactivateCallbacks;
};

} // namespace game::combat
