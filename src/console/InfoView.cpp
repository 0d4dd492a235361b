#include "console/InfoView.h"

#include "corelib/Logger.h"

namespace console {

using corelib::Logger;
using corelib::LoggerMessageStatus;

namespace {

constexpr double BUTTON_RADIUS = 10;
constexpr uint32_t BUTTON_COLOR = 0xFDB975;

} // namespace

void InfoView::initInstance() {
    const uint32_t grey = LoggerMessageStatus::getStatusColor(LoggerMessageStatus::INFO);
    _background = add<display::Quad>(1, 1, 0x000000);
    _background->setAlpha(0.7);

    _text = add<display::VectorTextField>();
    _text->setFormat({.color = grey});
    _text->setMultiline(true);
    _text->setAutoSize("left");
    _text->setBorder(grey);

    _button = add<display::Circle>(BUTTON_RADIUS, BUTTON_COLOR);
    _button->addEventListener(display::TouchEvent::TOUCH, {this, &InfoView::handleButton});
    hide();
}

void InfoView::adjustSize(double stageWidth, double) {
    _stageWidth = stageWidth;
    _button->setPosition(stageWidth - BUTTON_RADIUS, BUTTON_RADIUS * 3);
    if (_text->visible())
        show();
}

void InfoView::show() {
    _text->setText(Logger::getHeaderInfo() + "\n\n" + Logger::getSystemInfo());
    _text->setX(_stageWidth - _text->width());
    _background->setX(_text->x());
    _background->resize(_text->width(), _text->height());
    _text->setVisible(true);
    _background->setVisible(true);
}

void InfoView::hide() {
    _text->setVisible(false);
    _background->setVisible(false);
}

void InfoView::handleButton(display::TouchEvent& event) {
    if (event.touch().phase != display::TouchPhase::ENDED)
        return;
    if (_text->visible())
        hide();
    else
        show();
}

} // namespace console
