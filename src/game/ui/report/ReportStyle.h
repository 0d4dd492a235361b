#pragma once

#include "display/Container.h"
#include "display/TouchEvent.h"
#include "display/VectorTextField.h"

namespace game::ui {

/// What the parts of the bug report have in common. They stand on the overlay, above the game's stage: whatever hangs
/// there, the player can tell us.
struct ReportStyle {
    static constexpr double FIELD_WIDTH = 218;
    static constexpr double FIELD_HEIGHT = 36;
    static constexpr double TEXT_FIELD_OFFSET = 10;
    static constexpr uint32_t ACTIVE_COLOR = 0x7B6773;
    static constexpr uint32_t INACTIVE_COLOR = 0x97848A; ///< Of what stands in for a text.

    static constexpr const char* FIELD_PICTURE = "backgrounds/mini_bg/new/input_bg.png";
    static constexpr const char* LIST_PICTURE = "backgrounds/mini_bg/new/kayako_list_bg.png";
    static constexpr const char* LIST_SELECTED_PICTURE = "backgrounds/mini_bg/new/kayako_list_selected_bg.png";

    static display::VectorTextFormat textFormat(
        double size, uint32_t color = ACTIVE_COLOR, const std::string& align = "left");
    /// A text that is only read, in a box as wide as given.
    static std::shared_ptr<display::VectorTextField> addText(display::Container& parent, const std::string& text,
        double size, double width, const std::string& align = "left");
    /// A picture that came with the program, with whole rims at any size; a plain box when it is missing.
    static std::shared_ptr<display::DisplayObject> addPlate(
        display::Container& parent, const std::string& picture, double width, double height);
    /// A finger that went down on the object has gone up on it.
    static bool isTap(const display::TouchEvent& event, const display::DisplayObject& object);
};

} // namespace game::ui
