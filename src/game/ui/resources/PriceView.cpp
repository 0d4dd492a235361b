#include "game/ui/resources/PriceView.h"

#include "game/core/ClientPlatform.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/RecordImage.h"
#include "proto/dictionary/offers.pb.h"

namespace game::ui {

namespace {

constexpr double GAP = 10;

} // namespace

void PriceView::initInstance() {
    HorizontalGroup::initInstance();
    setGap(GAP);
    setVAlign(toolkit::VerticalAlign::CENTER);
}

void PriceView::setPrice(const PriceData& price) {
    removeAllChildren(true);
    if (price.isFree()) {
        add<GameTextField>(_format, "price_button.free");
    } else if (price.storePrice.empty()) {
        add<ResourcesView>(_format, _icon)->setResources(price.resources);
    } else {
        add<GameTextField>(_format)->setText(price.storePrice);
        if (const auto store = dic().getSocial(core::ClientPlatform::ID))
            add<RecordImage>(store->icon());
    }
}

} // namespace game::ui
