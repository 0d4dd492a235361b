#include "toolkit/text/SmartTextInput.h"

#include "display/Display.h"
#include "toolkit/stage/FullScreenController.h"

namespace toolkit {

using display::Display;
using display::TextInputField;
using platform::KeyEvent;

void SmartTextInput::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    setOriginalSize(DEFAULT_WIDTH, DEFAULT_HEIGHT);
    _field = platform::create<TextInputField>(DEFAULT_WIDTH, DEFAULT_HEIGHT);
    _field->setVisible(false);
    _field->addEventListener(TextInputField::CHANGE, {this, [this] { dispatchEventWith(CHANGE); }});
    _field->addEventListener(KeyEvent::DOWN, {this, &SmartTextInput::handleKey});
    _field->addEventListener(TextInputField::FOCUS_IN, {this, &SmartTextInput::handleFocusIn});
    _field->addEventListener(TextInputField::FOCUS_OUT, {this, &SmartTextInput::handleFocusOut});
    _still = add<display::VectorTextField>(DEFAULT_WIDTH, DEFAULT_HEIGHT);
}

void SmartTextInput::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setTextFormat(_format);
    addEventListener(ADDED_TO_STAGE, {this, &SmartTextInput::handleAdded});
    addEventListener(REMOVED_FROM_STAGE, whileAlive([this] {
        endEditing();
        _field->removeFromParent();
    }));
    addEventListener(display::TouchEvent::TOUCH, {this, &SmartTextInput::handleTouch});
    FocusOrganizer::registerFocusableItem(this);
}

void SmartTextInput::destroy() {
    FocusOrganizer::unregisterFocusableItem(this);
    _field->dispose();
    SmartDisplayObjectContainer::destroy();
}

void SmartTextInput::handleAdded() {
    if (auto* display = Display::current())
        display->overlay().addChildAt(_field, 0); // Below windows that stand there themselves.
    place();
}

// --- What it shows ---

void SmartTextInput::setText(const std::string& text) {
    _field->setText(text);
    _still->setText(text);
}

void SmartTextInput::setTextFormat(const display::VectorTextFormat& format) {
    _field->setFormat(format);
    _still->setFormat(format);
    place();
}

void SmartTextInput::setMultiline(bool isMultiline) {
    for (auto* field : {static_cast<display::VectorTextField*>(_field.get()), _still.get()}) {
        field->setMultiline(isMultiline);
        field->setWordWrap(isMultiline);
    }
    place();
}

void SmartTextInput::handleSizeUpdated() {
    SmartDisplayObjectContainer::handleSizeUpdated();
    place();
}

void SmartTextInput::place() {
    // One line stands in the middle of the box, several begin at its top. Letters look too high in the very middle.
    constexpr double LOWERING = 2;
    const double boxHeight = sizeComponent().height();
    const double lineHeight = _still->format().size * 1.4;
    const double height = _still->multiline() ? boxHeight : std::min(boxHeight, lineHeight);
    const double top = std::trunc((boxHeight - height) / 2) + LOWERING;
    for (auto* field : {static_cast<display::VectorTextField*>(_field.get()), _still.get()}) {
        field->setWidth(sizeComponent().width());
        field->setHeight(height);
    }
    _still->setY(top);
    const display::Point onStage = localToGlobal({0, top});
    _field->setPosition(onStage.x, onStage.y);
}

// --- Editing ---

display::DisplayObject* SmartTextInput::hitTest(display::Point local, bool isForTouch) {
    if (isForTouch && (!visible() || !touchable()))
        return nullptr;
    return containsPoint(local) ? this : nullptr;
}

void SmartTextInput::handleTouch(display::TouchEvent& event) {
    const auto* touch = event.touchOn(*this);
    if (!touch || touch->phase != display::TouchPhase::ENDED || touch->isCancelled)
        return;
    // With the release: the press itself ends whatever else is being edited.
    focus();
    dispatchEventWith(TOUCH_BEGAN);
}

void SmartTextInput::handleKey(KeyEvent& event) {
    if (event.code != platform::Key::ENTER || _field->multiline())
        return;
    dispatchEventWith(ENTER_PRESSED, true);
    endEditing();
}

void SmartTextInput::focus() {
    FullScreenController::getInstance().checkKeyboard();
    place();
    _field->setVisible(true);
    _field->focus(); // Which tells us.
}

void SmartTextInput::endEditing() {
    if (auto* display = Display::current(); display && _field->hasFocus())
        display->setFocus(nullptr);
}

void SmartTextInput::handleFocusIn() {
    if (std::exchange(_isEditing, true))
        return;
    addEventListener(ENTER_FRAME, {this, &SmartTextInput::place}); // Where the box goes, the field goes too.
    _still->setVisible(false);
    _field->setVisible(true);
    _field->moveCaretToEnd();
    dispatchEventWith(FOCUS_IN);
}

void SmartTextInput::handleFocusOut() {
    if (_field->hasFocus()) {
        endEditing(); // Comes back here.
        return;
    }
    _isEditing = false;
    removeEventListener(ENTER_FRAME, {this, &SmartTextInput::place});
    _still->setText(_field->text());
    _still->setVisible(true);
    _field->setVisible(false);
    dispatchEventWith(FOCUS_OUT);
}

} // namespace toolkit
