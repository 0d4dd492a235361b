#pragma once

#include "platform/Events.h"
#include "platform/PlayingFinger.h"
#include "platform/Timer.h"

#include <cstdint>
#include <string>

namespace platform {

struct Bitmap;

/// Codes of the keys that the client knows, the same on every system.
struct Key {
    static constexpr int BACKSPACE = 8;
    static constexpr int ENTER = 13;
    static constexpr int CONTROL = 17;
    static constexpr int ESCAPE = 27;
    static constexpr int END = 35;
    static constexpr int HOME = 36;
    static constexpr int LEFT = 37;
    static constexpr int UP = 38;
    static constexpr int RIGHT = 39;
    static constexpr int DOWN = 40;
    static constexpr int DELETE = 46;
    static constexpr int BACK = 16777238; ///< The device's own.
    // Letters and digits have the code of their capital: 'A'.
};

class KeyEvent : public Event {
public:
    static constexpr std::string_view DOWN = "keyDown";
    static constexpr std::string_view UP = "keyUp";

    KeyEvent(std::string_view type, int keyCode, bool withControl = false, bool withShift = false)
        : Event(type), code(keyCode), isControlDown(withControl), isShiftDown(withShift) {}

    int code;
    bool isControlDown;
    bool isShiftDown;
};

/// A finger or the mouse, in device pixels from the top left corner.
class PointerEvent : public Event {
public:
    static constexpr std::string_view DOWN = "pointerDown";
    static constexpr std::string_view MOVE = "pointerMove";
    static constexpr std::string_view UP = "pointerUp";
    static constexpr std::string_view CANCEL = "pointerCancel"; ///< Its touch is over, and has decided nothing.
    static constexpr std::string_view LEAVE = "pointerLeave";
    static constexpr std::string_view WHEEL = "pointerWheel";

    PointerEvent(std::string_view type, double atX, double atY, int wheelDelta = 0)
        : Event(type), x(atX), y(atY), delta(wheelDelta) {}

    double x;
    double y;
    int delta;             ///< Of the wheel; positive away from the player.
    bool isFinger = false; ///< It is nowhere once it lifts, a mouse stays and hovers.
};

/// Text that the player typed, composed by the system.
class TextInputEvent : public Event {
public:
    static constexpr std::string_view TEXT = "textInput";
    /// Not settled yet: shown at the caret, replaced by the next one and by the text itself.
    static constexpr std::string_view COMPOSING = "textComposing";

    explicit TextInputEvent(std::string typed, std::string_view type = TEXT) : Event(type), text(std::move(typed)) {}

    std::string text;
};

/// The window of the client with its OpenGL ES context, and all that the player does to it. Raises "frame" at its frame
/// rate whatever the game does, "resize", "focusIn", "focusOut" and "close", and the events above.
///
/// A test raises the player's events by itself: `window.dispatchEvent(press)`.
class Window : public EventDispatcher {
public:
    static constexpr std::string_view FRAME = "frame";
    static constexpr std::string_view RESIZE = "resize";
    static constexpr std::string_view EXPOSED = "exposed"; ///< Something had covered it, and what it showed is lost.
    static constexpr std::string_view FOCUS_IN = "focusIn";
    static constexpr std::string_view FOCUS_OUT = "focusOut";
    static constexpr std::string_view FULL_SCREEN = "fullScreen";
    static constexpr std::string_view CLOSE = "close";
    /// The window went out of sight or came back; `Application` raises its own notices after these.
    static constexpr std::string_view HIDDEN = "hidden";
    static constexpr std::string_view SHOWN = "shown";
    static constexpr std::string_view KEYBOARD_SHOWN = "keyboardShown";
    static constexpr std::string_view KEYBOARD_HIDDEN = "keyboardHidden";

    enum class Size {
        EXACT,
        AT_MOST, ///< Maximised, where the desktop has no room for more.
    };

    /// Device pixels.
    int width() const { return _width; }
    int height() const { return _height; }
    void resize(int width, int height);
    /// For the desktop's lists of windows.
    void setIcon(Bitmap picture);

    double frameRate() const { return _frameRate; }
    void setFrameRate(double framesPerSecond);

    /// Shows what was drawn.
    void present();
    /// How many frames ago the picture was shown that is drawn over now; 0: it may be anything.
    int bufferAge() const;
    /// Throws the context away and makes a new one, as a device does at its worst moments.
    void recreateContext();
    /// Until `recreateContext` there is none, and its pictures take no memory.
    void deleteContext();
    /// Another one for each context of the process: names of GPU objects belong to one of them.
    int contextNumber() const { return _contextNumber; }

    bool isFullScreen() const;
    /// Raises "fullScreen" when it changes, whoever changed it.
    void setFullScreen(bool isFullScreen);

    /// While text input is on, typing raises `TextInputEvent`; phones show their keyboard.
    void startTextInput();
    void stopTextInput();
    /// Where the text stands in device pixels: the system puts its suggestions beside it.
    void setTextInputArea(int x, int y, int width, int height);
    static bool hasVirtualKeyboard();
    /// For tests: plays a phone's keyboard, with its notices, where there is none.
    static void pretendVirtualKeyboard(bool isThere);

protected:
    /// Without a screen to show it on, the window exists all the same.
    Window(std::string title, int width, int height, Size size = Size::EXACT)
        : _title(std::move(title)), _width(width), _height(height), _size(size) {}
    void initInstance() override;
    void destroy() override;

private:
    void createContext();
    void countContext();
    void scheduleFrame();
    void runFrame();
    void pollEvents();
    void handleFinger(std::string_view type, double x, double y);
    void noticeVisibility(bool isShown);
    void noticeKeyboard(bool isShown);
    void watchKeyboard();

    std::string _title;
    int _width;
    int _height;
    Size _size;
    double _frameRate = 60;
    double _nextFrame = 0;
    int _contextNumber = 0;
    PlayingFinger _finger{[this](std::string_view type, double x, double y) { handleFinger(type, x, y); }};
    void* _window = nullptr;
    void* _context = nullptr;
    bool _isKeyboardShown = false;
    bool _wasKeyboardInSight = false; ///< It takes its time to come up.
    Loop::Registration _frameTimer;
    Timer _inputTimer;
};

} // namespace platform
