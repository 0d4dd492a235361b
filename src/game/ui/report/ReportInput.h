#pragma once

#include "display/TextInputField.h"
#include "game/ui/report/ReportStyle.h"

namespace game::ui {

/// The base of the fields of the bug report: while nothing is written in one, it says what belongs there.
class ReportInput : public display::Container {
public:
    static constexpr std::string_view CHANGE = "change"; ///< Of edits by the player.

    /// What the player has written, without blanks round it: phones' keyboards end words with one.
    std::string text() const;

protected:
    ReportInput(double width, double height, std::string placeholder, int maxChars)
        : boxWidth(width), boxHeight(height), _placeholder(std::move(placeholder)), _maxChars(maxChars) {}
    void initInstance() override;
    display::TextInputField& input() { return *_input; }
    int maxChars() const { return _maxChars; }
    virtual void handleEdited() {}
    virtual void handleLeft() {}

    const double boxWidth;
    const double boxHeight;

private:
    void handleFocusIn();
    void handleFocusOut();
    void showPlaceholder();

    std::string _placeholder;
    int _maxChars;
    std::shared_ptr<display::TextInputField> _input;
    bool _isPlaceholderShown = true;
};

} // namespace game::ui
