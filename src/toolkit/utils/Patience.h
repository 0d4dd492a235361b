#pragma once

#include "display/FrameClock.h"

namespace toolkit {

/// Waits for pictures, but not for ever: after ten seconds what there is must do, if the internet can be reached at
/// all. Without it the count begins anew when it is back. After 25 what there is must do in any case: it is the files'
/// host that tells of the internet, which may have trouble of its own while the game's server is well.
class Patience : public platform::Object {
public:
    static constexpr double SECONDS = 10;
    static constexpr double MOST_SECONDS = 25;

    void start(platform::Callback<void()> ended);
    void stop();

protected:
    Patience() = default;

private:
    void restart();
    void stopListening();
    void check();
    void end();

    platform::Callback<void()> _ended;
    display::Scheduled _waiting;
    display::Scheduled _limit;
};

} // namespace toolkit
