#include "game/ui/header/RatingCounter.h"

#include "game/core/GameManagersController.h"
#include "game/managers/RatingManager.h"
#include "game/ui/tooltips/RatingTooltip.h"

namespace game::ui {

using core::GameManagersController;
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
}

void RatingCounter::setAutoUpdate(bool isFollowing) {
    auto& ratings = RatingManager::getInstance();
    auto& controller = GameManagersController::getInstance();
    const platform::EventHandler handler{this, &RatingCounter::update};
    if (isFollowing) {
        ratings.addEventListener(RatingManager::USER_RATING_VALUE_CHANGED, handler);
        controller.addEventListener(GameManagersController::EVENT_ALL_MANAGERS_ACTIVATED, handler);
        update();
    } else {
        ratings.removeEventListener(RatingManager::USER_RATING_VALUE_CHANGED, handler);
        controller.removeEventListener(GameManagersController::EVENT_ALL_MANAGERS_ACTIVATED, handler);
    }
}

void RatingCounter::update() {
    moveTo(RatingManager::getInstance().userRating());
}

} // namespace game::ui
