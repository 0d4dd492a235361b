#include "game/ui/report/DebugButton.h"

#include "corelib/Logger.h"
#include "corelib/console/DebugCommand.h"
#include "display/Display.h"
#include "game/ui/report/ReportStyle.h"
#include "toolkit/display/LayerRenderer.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"
#include "toolkit/popup/PopupOrganizer.h"

#include <cstdlib>

namespace game::ui {

using display::Display;
using toolkit::PopupOrganizer;
using Layered = toolkit::SmartDisplayObjectContainer;

namespace {

constexpr double SIZE = 20;
constexpr double PADDING = 10;

} // namespace

DebugButton::DebugButton(double y, Switch what)
    : Quad(SIZE, SIZE), _area(PADDING, y, SIZE, SIZE), _switch(std::move(what)) {}

void DebugButton::registerCommands() {
    corelib::DebugCommand::registerBooleanCallback("buttons", [](bool isOn) {
        static std::vector<std::weak_ptr<DebugButton>> buttons;
        for (const auto& button : std::exchange(buttons, {}))
            if (const auto shown = button.lock())
                shown->removeFromParent(true);
        if (!isOn)
            return;
        auto& overlay = Display::current()->overlay();
        buttons = {overlay.add<DebugButton>(PADDING, Switch{[] { return Display::current()->isStarted(); },
                                                         [](bool isStarted) {
                                                             if (isStarted)
                                                                 Display::current()->start();
                                                             else
                                                                 Display::current()->stop();
                                                         }}),
            overlay.add<DebugButton>(2 * PADDING + SIZE,
                Switch{[] { return toolkit::LayerRenderer::isAllowed; }, Layered::setAllowRenderLayers})};
    });
    corelib::DebugCommand::registerCallback("rol", &DebugButton::showOnlyLayer);
}

bool DebugButton::showOnlyLayer(const std::vector<std::string>& words) {
    static std::optional<std::set<int>> layers;
    if (words.size() != 2 || (words[0] != "+" && words[0] != "-"))
        return false;
    const int layer = std::atoi(words[1].c_str());
    if (words[0] == "+") {
        layers = layers.value_or(std::set<int>());
        layers->insert(layer);
    } else if (layers) {
        layers->erase(layer);
    }
    Layered::setRenderOnlyLayers(layers);
    std::string list;
    for (const int shown : layers.value_or(std::set<int>()))
        list += (list.empty() ? "" : ",") + std::to_string(shown);
    corelib::Logger::logInfo("DebugButton", "renderOnlyLayers: " + list);
    return true;
}

void DebugButton::initInstance() {
    Quad::initInstance();
    setPosition(_area.x, _area.y);
    PopupOrganizer::ignoreRectAtClosePopup(_area);
    addEventListener(display::TouchEvent::TOUCH, {this, &DebugButton::handleTouch});
    showState(_switch.isOn());
}

void DebugButton::destroy() {
    PopupOrganizer::clearIgnoredRect(_area);
    Quad::destroy();
}

void DebugButton::handleTouch(display::TouchEvent& event) {
    if (!ReportStyle::isTap(event, *this))
        return;
    const bool isOn = !_switch.isOn();
    _switch.turn(isOn);
    showState(isOn);
}

} // namespace game::ui
