#pragma once

#include "display/FrameClock.h"
#include "game/core/InputLock.h"

namespace toolkit {
class Patience;
}

namespace game::core {

/// Shows the player that what he has asked for is on its way; meanwhile the game takes no touches. A field of whoever
/// waits: it ends when it is told to, when he has waited long enough, and with its owner.
class Waiting {
public:
    using Handler = platform::Callback<void()>;
    static constexpr double USUAL = 10; ///< Seconds: the server would long have told.

    Waiting() = default;
    Waiting(const Waiting&) = delete; // The clock calls it where it stands.
    Waiting& operator=(const Waiting&) = delete;
    ~Waiting() { end(); }

    /// For an answer: every question has one, or its session ends.
    void begin();
    /// For pictures: after as long as `toolkit::Patience` has it, what there is must do.
    void beginForPictures(Handler givenUp);
    /// What follows an answer as an event may never come. It may have come before, too: then this does nothing.
    void endAfter(double seconds = USUAL, Handler givenUp = {});
    void end();
    explicit operator bool() const { return bool(_lock); }

private:
    void giveUp(const Handler& givenUp);

    InputLock _lock;
    display::Scheduled _limit;
    std::shared_ptr<toolkit::Patience> _patience;
};

} // namespace game::core
