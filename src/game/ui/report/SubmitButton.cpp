#include "game/ui/report/SubmitButton.h"

#include "game/dictionary/Texts.h"

namespace game::ui {

using display::TouchEvent;

namespace {

constexpr double WIDTH = 200;
constexpr double HEIGHT = 50;

} // namespace

void SubmitButton::initInstance() {
    Container::initInstance();
    ReportStyle::addPlate(*this, "backgrounds/kayako/new/kayako_button.png", WIDTH, HEIGHT);
    const auto label = ReportStyle::addText(*this, getText("bug_report.submit"), 16, WIDTH, "center");
    label->setColor(0xFFFFFF);
    label->setY(HEIGHT / 2 - 3 - label->height() / 2);
    addEventListener(TouchEvent::TOUCH, whileAlive([this](TouchEvent& event) {
        if (ReportStyle::isTap(event, *this))
            dispatchEventWith(TRIGGERED);
    }));
    setEnabled(false);
}

void SubmitButton::setEnabled(bool isEnabled) {
    setTouchable(isEnabled);
    setAlpha(isEnabled ? 1 : 0.5);
}

} // namespace game::ui
