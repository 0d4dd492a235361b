#pragma once

#include "toolkit/component/ScaleImage.h"
#include "toolkit/text/SmartTextInput.h"

namespace game::ui {

/// A field of the game into which the player types: nicks, codes, letters to us. Its rim shines while it is written in.
class GameTextInput : public toolkit::SmartTextInput {
public:
    /// Without blanks round it: phones' keyboards end words with one.
    std::string text() const;
    void handleFocusIn() override;
    void handleFocusOut() override;

protected:
    GameTextInput();
    void createChildren() override;
    void handleSizeUpdated() override;

private:
    std::shared_ptr<toolkit::ScaleImage> _inputBg;
    std::shared_ptr<toolkit::ScaleImage> _focusIndicator;
};

} // namespace game::ui
