#pragma once

#include "display/TouchEvent.h"
#include "display/VectorTextField.h"
#include "platform/Timer.h"
#include "platform/Window.h"

namespace display {

/// A text that the player edits, on the overlay. While it has the keyboard it raises the window's key events itself,
/// before anybody else hears them; one that prevents the default keeps the key from the text.
class TextInputField : public VectorTextField {
public:
    static constexpr std::string_view CHANGE = "change"; ///< Of edits by the player, not of `setText`.
    static constexpr std::string_view FOCUS_IN = "focusIn";
    static constexpr std::string_view FOCUS_OUT = "focusOut";

    /// Characters; 0 = any number.
    int maxChars() const { return _maxChars; }
    void setMaxChars(int count) { _maxChars = count; }
    /// Which characters can be typed: "a-zA-Z0-9_"; after a "^", which can't; a backslash before "-", "^" and itself.
    /// Empty: all.
    const std::string& restrict() const { return _restrict; }
    void setRestrict(const std::string& characters) { _restrict = characters; }

    void focus();
    bool hasFocus() const;

    /// The caret stands at the selection's end.
    int selectionBegin() const;
    int selectionEnd() const;
    void setSelection(int anchor, int caret);
    void moveCaretToEnd() { setSelection(length(), length()); }

    /// What the player does.
    void type(std::string_view text);
    /// What the system's keyboard has not settled yet: it stands at the caret, underlined, until more of it comes or it
    /// is typed. Left alone, it stays as it is.
    void compose(std::string_view text);
    void handleKey(platform::KeyEvent& event);

protected:
    explicit TextInputField(double width = 100, double height = 100) : VectorTextField(width, height) {}
    void initInstance() override;
    void destroy() override;
    void renderBehindText(Painter& painter) override;

private:
    void handleTouch(TouchEvent& event);
    void handleFocusIn();
    void handleFocusOut();

    void edit(platform::KeyEvent& event);
    void editWithControl(int keyCode);
    void moveCaret(int place, bool isSelecting);
    void replaceSelection(std::u32string_view inserted);
    bool isComposing() const;
    void dropComposed();
    void settleComposed();
    std::string selectedText() const;
    int nextPlace(int direction, bool isByWord) const;
    int placeInOtherLine(int lineStep) const;
    int placeAt(Point point) const;
    double caretX(const Line& line) const;
    void showCaret();
    void placeSuggestions() const;

    int _maxChars = 0;
    std::string _restrict;
    int _anchor = 0;
    int _caret = 0;
    std::u32string _composed; ///< Stands before the caret, unless the program has changed the text meanwhile.
    bool _isCaretShown = false;
    platform::Timer _blinking;
    int64_t _lastPress = -1000;
    Point _lastPlace;
};

} // namespace display
