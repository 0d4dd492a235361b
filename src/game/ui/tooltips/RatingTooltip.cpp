/*
 * Fills the inherited title, picture and description with fixed texts and a fixed texture,
 * ignoring its argument.
 */
#include "game/ui/tooltips/RatingTooltip.h"

#include "game/ui/GameImage.h"

namespace game::ui {

void RatingTooltip::setData(const std::any&) {
    title->setTextKey("tooltip.rating");
    iconImage->setTexture(textureOf("module.rating.icon"));
    descriptionField->setTextKey("user_info.rating");
}

} // namespace game::ui
