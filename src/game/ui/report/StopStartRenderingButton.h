#pragma once

#include "display/Image.h"
#include "platform/Events.h"

namespace game::ui {

/// For developers: lets the game's time and picture stand, and go on. Green while they run.
class StopStartRenderingButton : public display::Quad {
public:
    /// "debug buttons on" in the console shows it, "off" takes it away.
    static void registerCommand();

protected:
    StopStartRenderingButton() : Quad(SIZE, SIZE) {}
    void initInstance() override;

private:
    static constexpr double SIZE = 20;
    static constexpr double PADDING = 10;

    void showState();
};

} // namespace game::ui
