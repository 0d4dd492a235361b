#include "game/ui/report/ReportStyle.h"

#include "display/BitmapScale.h"
#include "display/Image.h"
#include "game/fonts/BitmapFonts.h"
#include "toolkit/textures/TexturesManager.h"

namespace game::ui {

using display::Rectangle;

display::VectorTextFormat ReportStyle::textFormat(double size, uint32_t color, const std::string& align) {
    return {.font = fonts::BitmapFonts::FONT_NAME_GOTHAM_MEDIUM, .size = size, .color = color, .align = align};
}

std::shared_ptr<display::VectorTextField> ReportStyle::addText(
    display::Container& parent, const std::string& text, double size, double width, const std::string& align) {
    const auto field = parent.add<display::VectorTextField>(width, size * 1.6);
    field->setFormat(textFormat(size, ACTIVE_COLOR, align));
    field->setMultiline(true);
    field->setWordWrap(true);
    field->setAutoSize(align);
    field->setText(text);
    field->setTouchable(false);
    return field;
}

std::shared_ptr<display::DisplayObject> ReportStyle::addPlate(
    display::Container& parent, const std::string& picture, double width, double height) {
    const auto texture = toolkit::TexturesManager::getInstance().getTextureFromEmbeds(picture);
    if (!texture)
        return parent.add<display::Quad>(width, height, 0xE3D3B4);
    const auto plate = parent.add<display::BitmapScale>(texture, Rectangle{10, 10, 12, 12});
    plate->setSize(width, height);
    return plate;
}

bool ReportStyle::isTap(const display::TouchEvent& event, const display::DisplayObject& object) {
    const auto* touch = event.touchOn(object);
    return touch && touch->phase == display::TouchPhase::ENDED &&
           object.bounds(nullptr).contains(touch->positionIn(object));
}

} // namespace game::ui
