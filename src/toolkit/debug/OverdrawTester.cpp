#include "toolkit/debug/OverdrawTester.h"

#include "corelib/console/DebugCommand.h"
#include "display/Display.h"

namespace toolkit {

using display::Display;
using platform::Key;
using platform::KeyEvent;

namespace {

constexpr uint32_t WHITE = 0xFFFFFF;

class Tester : public platform::Object {
public:
    static Tester& getInstance() {
        static const auto instance = platform::create<Tester>();
        return *instance;
    }

    void setColor(uint32_t argb) {
        _color = argb;
        if (_isShown)
            Display::current()->setOverdrawColor(_color);
    }

    void setEnabled(bool isEnabled) {
        if (!Display::current() || std::exchange(_isEnabled, isEnabled) == isEnabled)
            return;
        auto& stage = Display::current()->stage();
        for (const auto type : {KeyEvent::DOWN, KeyEvent::UP}) {
            if (isEnabled)
                stage.addEventListener(type, {this, &Tester::handleKey});
            else
                stage.removeEventListener(type, {this, &Tester::handleKey});
        }
        _isSuspended = false;
        update();
    }

protected:
    Tester() = default;

private:
    void handleKey(KeyEvent& event) {
        if (event.code != Key::CONTROL)
            return;
        _isSuspended = event.type() == KeyEvent::DOWN;
        update();
    }

    void update() {
        const bool isShown = _isEnabled && !_isSuspended;
        if (std::exchange(_isShown, isShown) == isShown)
            return;
        auto& display = *Display::current();
        if (isShown)
            _stageColor = display.stage().color();
        display.stage().setColor(isShown ? WHITE : _stageColor);
        display.setOverdrawColor(isShown ? std::optional(_color) : std::nullopt);
    }

    uint32_t _color = 0x1A000000; ///< A tenth of black.
    uint32_t _stageColor = 0;     ///< What it was.
    bool _isEnabled = false;
    bool _isSuspended = false;
    bool _isShown = false;
};

} // namespace

void OverdrawTester::init() {
    corelib::DebugCommand::registerBooleanCallback(
        "overdraw", {[](bool isOn) { Tester::getInstance().setEnabled(isOn); }});
}

void OverdrawTester::setColor(uint32_t argb) {
    Tester::getInstance().setColor(argb);
}

} // namespace toolkit
