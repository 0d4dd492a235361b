#pragma once

#include "display/FrameClock.h"
#include "game/core/InputLock.h"

namespace toolkit {
class Patience;
}

namespace game::core {

/// Shows the player that what he has asked for is on its way; meanwhile the game takes no touches. A field of whoever
/// waits: it ends when it is told to, with its owner, and in any case when he has waited long enough.
class Waiting {
public:
    using Handler = platform::Callback<void()>;
    static constexpr double USUAL = 10; ///< Seconds: the server would long have told.

    Waiting() = default;
    Waiting(const Waiting&) = delete; // The clock calls it where it stands.
    Waiting& operator=(const Waiting&) = delete;
    ~Waiting() { end(); }

    /// For the server. Its answer comes, or the session ends; what it tells after that may be lost. When it has been
    /// silent for so long, managers ask anew: what was lost is told then. Whoever still waits is given up.
    void begin(Handler givenUp = {}, double seconds = USUAL);
    /// For pictures and texts: after as long as `toolkit::Patience` has it, what there is must do.
    void beginForFiles(Handler givenUp);
    void end();
    explicit operator bool() const { return bool(_lock); }

private:
    void lock();
    void listen(const Handler& givenUp, double seconds, bool isAskedAnew);
    void giveUp(Handler givenUp);

    InputLock _lock;
    display::Scheduled _silence;
    std::shared_ptr<toolkit::Patience> _patience;
};

} // namespace game::core
