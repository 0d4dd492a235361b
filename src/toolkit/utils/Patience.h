#pragma once

#include "display/FrameClock.h"

namespace toolkit {

/// Waits for pictures, but not for ever: after ten seconds what there is must do. Without the internet the count begins
/// anew when it is back, unless that takes too long as well.
class Patience : public platform::Object {
public:
    static constexpr double SECONDS = 10;

    void start(platform::Callback<void()> ended);
    void stop();

protected:
    Patience() = default;
    void destroy() override { stop(); }

private:
    void check();
    void giveUp();
    void restart();

    platform::Callback<void()> _ended;
    display::Scheduled _waiting;
};

} // namespace toolkit
