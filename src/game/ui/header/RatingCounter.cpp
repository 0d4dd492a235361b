#include "game/ui/header/RatingCounter.h"

#include "game/managers/RatingManager.h"
#include "game/ui/tooltips/RatingTooltip.h"

namespace game::ui {

using managers::RatingManager;

namespace {

constexpr double ICON_SIZE = 74;

} // namespace

void RatingCounter::initInstance() {
    HeaderCounter::initInstance();
    iconImage->setTextureKey("index.rating.button");
    iconImage->setSize(ICON_SIZE, ICON_SIZE); // As large as those of resources.
    setButton(false);
    setTooltip<RatingTooltip>();
    RatingManager::getInstance().addEventListener(
        RatingManager::USER_RATING_VALUE_CHANGED, {this, &RatingCounter::follow});
}

void RatingCounter::update() {
    moveTo(RatingManager::getInstance().userRating());
}

} // namespace game::ui
