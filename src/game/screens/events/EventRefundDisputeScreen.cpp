#include "game/screens/events/EventRefundDisputeScreen.h"

#include "game/data/EventsConsts.h"
#include "game/ui/background/Plate.h"
#include "game/ui/offers/BillingOptionView.h"

namespace game::screens {

void EventRefundDisputeScreen::addContent(toolkit::SimpleGroup& area) {
    const auto view = ui::createBillingOptionView(tag(data::EventsConsts::META_PAYMENT_OPTION));
    if (!view)
        return;
    ui::addLight(area, LIGHT);
    area.addChild(view);
    view->center();
}

} // namespace game::screens
