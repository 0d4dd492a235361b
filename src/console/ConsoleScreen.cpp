#include "console/ConsoleScreen.h"

#include "console/ConsoleInput.h"
#include "console/ConsoleView.h"
#include "console/InfoView.h"
#include "platform/device/Device.h"

#include <algorithm>

namespace console {

using display::Display;

ConsoleScreen::Area ConsoleScreen::area() {
    constexpr double USUAL_DPI = 160;
    const auto& display = *Display::current();
    const double pixels = std::max(1.0, platform::Device::facts().screenDpi / USUAL_DPI);
    const double scale = pixels / display.contentScale();
    return {display.overlay().width() / scale, display.overlay().height() / scale, scale};
}

void ConsoleScreen::initInstance() {
    _log = add<ConsoleView>();
    _input = add<ConsoleInput>();
    _info = add<InfoView>();
}

void ConsoleScreen::prerender() {
    const auto now = area();
    if (now.width == _area.width && now.height == _area.height && now.scale == _area.scale)
        return;
    _area = now;
    setScale(now.scale);
    _log->adjustSize(now.width, now.height);
    _input->adjustSize(now.width, now.height);
    _info->adjustSize(now.width, now.height);
}

void ConsoleScreen::show() {
    prerender();
    Display::current()->overlay().addChild(std::static_pointer_cast<ConsoleScreen>(shared_from_this()));
    _log->start();
    _input->start();
}

void ConsoleScreen::hide() {
    _log->stop();
    _input->stop();
    _info->hide();
    removeFromParent();
}

void ConsoleScreen::clear() {
    _log->clear();
}
void ConsoleScreen::setAutoScroll(bool isOn) {
    _log->setAutoScroll(isOn);
}
void ConsoleScreen::filterByStatus(const std::vector<std::string>& items) {
    _log->filterByStatus(items);
}
void ConsoleScreen::filterByTag(const std::vector<std::string>& items) {
    _log->filterByTag(items);
}
void ConsoleScreen::filterBody(const std::vector<std::string>& items) {
    _log->filterBody(items);
}
void ConsoleScreen::clearFilters() {
    _log->clearFilters();
}

} // namespace console
