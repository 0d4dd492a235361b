#pragma once

#include "display/Image.h"
#include "display/TouchEvent.h"
#include "platform/Events.h"

#include <functional>

namespace game::ui {

/// For developers: a switch above the game, green while something is on. One lets the game's time and picture stand and
/// go on, one stops the drawing by layers.
class DebugButton : public display::Quad {
public:
    /// "debug buttons on" in the console shows them, "off" takes them away. "debug rol + 2" adds a layer to those that
    /// are drawn alone, "debug rol - 2" takes it out.
    static void registerCommands();

protected:
    struct Switch {
        std::function<bool()> isOn;
        std::function<void(bool isOn)> turn;
    };
    DebugButton(double y, Switch what);
    void initInstance() override;
    void destroy() override;

private:
    void handleTouch(display::TouchEvent& event);
    void showState(bool isOn) { setColor(isOn ? 0x00FF00 : 0xFF0000); }
    static bool showOnlyLayer(const std::vector<std::string>& words);

    display::Rectangle _area; ///< In which taps close no window of the game.
    Switch _switch;
};

} // namespace game::ui
