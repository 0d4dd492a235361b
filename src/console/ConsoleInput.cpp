#include "console/ConsoleInput.h"

#include "corelib/console/Console.h"
#include "display/Display.h"

namespace console {

using corelib::Console;

namespace {

constexpr double INDICATOR_WIDTH = 20;

} // namespace

void ConsoleInput::initInstance() {
    _background = add<display::Quad>(1, HEIGHT, 0x222222);

    _indicator = add<display::VectorTextField>(INDICATOR_WIDTH, HEIGHT);
    _indicator->setFormat({.color = 0xFFFFFF, .isBold = true, .align = "right"});
    _indicator->setText(">");

    _field = add<display::TextInputField>(100, HEIGHT);
    _field->setX(INDICATOR_WIDTH);
    _field->setFormat({.color = 0xFFFFFF});
    _field->addEventListener(platform::KeyEvent::UP, {this, &ConsoleInput::handleKey});
}

void ConsoleInput::adjustSize(double stageWidth, double stageHeight) {
    setY(stageHeight - HEIGHT);
    _background->resize(stageWidth, HEIGHT);
    _field->setWidth(stageWidth - INDICATOR_WIDTH);
}

void ConsoleInput::start() {
    _field->setText("");
    _field->focus();
}

void ConsoleInput::stop() {
    if (_field->hasFocus())
        display::Display::current()->setFocus(nullptr);
    _field->setText("");
}

void ConsoleInput::handleKey(platform::KeyEvent& event) {
    if (event.code == platform::Key::UP)
        showCommand(Console::getPrevCommand(-1));
    if (event.code == platform::Key::DOWN)
        showCommand(Console::getPrevCommand(1));
    if (event.code == platform::Key::ENTER) {
        const std::string line = _field->text();
        _field->setText("");
        Console::executeCommand(line);
    }
}

void ConsoleInput::showCommand(const std::string& command) {
    _field->setText(command);
    _field->moveCaretToEnd();
}

} // namespace console
