/*
 * Fills the inherited title, picture and description with fixed texts and a fixed texture; the
 * argument goes unused.
 */
#include "game/ui/tooltips/SlotTicketTooltip.h"

#include "game/ui/GameImage.h"

namespace game::ui {

void SlotTicketTooltip::setData(const std::any&) {
    title->setTextKey("tooltip.slot_ticket.title");
    iconImage->setTexture(textureOf("slot_ticket_icon.big"));
    descriptionField->setTextKey("tooltip.slot_ticket.description");
}

} // namespace game::ui
