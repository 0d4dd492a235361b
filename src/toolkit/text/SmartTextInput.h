#pragma once

#include "display/TextInputField.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"
#include "toolkit/utils/FocusOrganizer.h"

namespace toolkit {

/// A box into which the player writes. While it is written, the text stands in a field above the stage, where the
/// system can edit it; else it is part of the picture like everything here.
class SmartTextInput : public SmartDisplayObjectContainer, public IFocusable {
public:
    static constexpr std::string_view CHANGE = "change";
    static constexpr std::string_view ENTER_PRESSED = "enterPressed"; ///< Bubbles.
    static constexpr std::string_view FOCUS_IN = "focusIn";
    static constexpr std::string_view FOCUS_OUT = "focusOut"; ///< Also when it was not being edited.
    static constexpr std::string_view TOUCH_BEGAN = "touchBegan";
    static constexpr double DEFAULT_WIDTH = 480;
    static constexpr double DEFAULT_HEIGHT = 50;

    const std::string& text() const { return _field->text(); }
    void setText(const std::string& text);
    void setTextFormat(const display::VectorTextFormat& format);
    int maxChars() const { return _field->maxChars(); }
    void setMaxChars(int count) { _field->setMaxChars(count); }
    /// Which characters can be typed: "a-zA-Z0-9".
    void setRestrict(const std::string& characters) { _field->setRestrict(characters); }
    void setMultiline(bool isMultiline);
    /// It only shows its text.
    void setStatic() { setTouchable(false); }

    void focus();
    bool isEditing() const { return _isEditing; }
    void handleFocusIn() override;
    void handleFocusOut() override;

    display::DisplayObject* hitTest(display::Point local, bool isForTouch = false) override;

protected:
    explicit SmartTextInput(const display::VectorTextFormat& format = {}) : _format(format) {}
    void initInstance() override;
    void createChildren() override;
    void destroy() override;
    void handleSizeUpdated() override;

private:
    void handleAdded();
    void handleTouch(display::TouchEvent& event);
    void handleKey(platform::KeyEvent& event);
    void endEditing();
    void place();

    display::VectorTextFormat _format;
    std::shared_ptr<display::TextInputField> _field; ///< On the overlay.
    std::shared_ptr<display::VectorTextField> _still;
    bool _isEditing = false;
};

} // namespace toolkit
