#include "game/ui/report/ReportInput.h"

#include "corelib/StringUtil.h"
#include "toolkit/stage/FullScreenController.h"

namespace game::ui {

using display::TextInputField;

void ReportInput::initInstance() {
    Container::initInstance();
    ReportStyle::addPlate(*this, ReportStyle::FIELD_PICTURE, boxWidth, boxHeight);
    constexpr double OFFSET = ReportStyle::TEXT_FIELD_OFFSET;
    const double top = boxHeight > ReportStyle::FIELD_HEIGHT ? OFFSET : 8;
    _input = add<TextInputField>(boxWidth - 2 * OFFSET, boxHeight - top);
    _input->setPosition(OFFSET, top);
    _input->setFormat(ReportStyle::textFormat(16));
    _input->setMaxChars(_maxChars);
    _input->addEventListener(TextInputField::FOCUS_IN, {this, &ReportInput::handleFocusIn});
    _input->addEventListener(TextInputField::FOCUS_OUT, {this, &ReportInput::handleFocusOut});
    _input->addEventListener(TextInputField::CHANGE, whileAlive([this] {
        handleEdited();
        dispatchEventWith(CHANGE);
    }));
    showPlaceholder();
}

std::string ReportInput::text() const {
    return _isPlaceholderShown ? "" : std::string(corelib::StringUtil::trim(_input->text()));
}

void ReportInput::handleFocusIn() {
    toolkit::FullScreenController::getInstance().checkKeyboard();
    if (!std::exchange(_isPlaceholderShown, false))
        return;
    _input->setText("");
    _input->setColor(ReportStyle::ACTIVE_COLOR);
}

void ReportInput::handleFocusOut() {
    if (_input->text().empty())
        showPlaceholder();
    handleEdited();
    handleLeft();
}

void ReportInput::showPlaceholder() {
    _isPlaceholderShown = true;
    _input->setText(_placeholder);
    _input->setColor(ReportStyle::INACTIVE_COLOR);
}

} // namespace game::ui
