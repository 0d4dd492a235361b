#include "game/ui/report/StopStartRenderingButton.h"

#include "corelib/console/DebugCommand.h"
#include "display/Display.h"
#include "game/ui/report/ReportStyle.h"

namespace game::ui {

using display::Display;
using display::TouchEvent;

void StopStartRenderingButton::registerCommand() {
    corelib::DebugCommand::registerBooleanCallback("buttons", [](bool isOn) {
        static std::weak_ptr<StopStartRenderingButton> button;
        if (const auto shown = button.lock(); shown && !isOn)
            shown->removeFromParent(true);
        else if (!shown && isOn)
            button = Display::current()->overlay().add<StopStartRenderingButton>();
    });
}

void StopStartRenderingButton::initInstance() {
    Quad::initInstance();
    setPosition(PADDING, PADDING);
    addEventListener(TouchEvent::TOUCH, {this, [this](TouchEvent& event) {
                                             if (!ReportStyle::isTap(event, *this))
                                                 return;
                                             auto& display = *Display::current();
                                             if (display.isStarted())
                                                 display.stop();
                                             else
                                                 display.start();
                                             showState();
                                         }});
    showState();
}

void StopStartRenderingButton::showState() {
    setColor(Display::current()->isStarted() ? 0x00FF00 : 0xFF0000);
}

} // namespace game::ui
