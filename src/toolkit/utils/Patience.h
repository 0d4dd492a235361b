#pragma once

#include "display/FrameClock.h"

namespace toolkit {

/// Waits for pictures, but not for ever: after ten seconds what there is must do, if the internet can be reached at
/// all. Without it the count begins anew when it is back.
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
    void restart();

    platform::Callback<void()> _ended;
    display::Scheduled _waiting;
};

} // namespace toolkit
