#include "game/ui/report/FixedLengthInputField.h"

namespace game::ui {

void FixedLengthInputField::initInstance() {
    ReportInput::initInstance();
    input().setMultiline(true);
    input().setWordWrap(true);
    _counter = ReportStyle::addText(*this, "", 14, boxWidth - 3, "right");
    _counter->setY(boxHeight + 5);
    handleEdited();
}

void FixedLengthInputField::handleEdited() {
    const int length = text().empty() ? 0 : input().length();
    _counter->setText(std::to_string(length) + "/" + std::to_string(maxChars()));
}

} // namespace game::ui
