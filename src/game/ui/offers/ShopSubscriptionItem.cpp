#include "game/ui/offers/ShopSubscriptionItem.h"

#include "corelib/StringUtil.h"
#include "game/dictionary/Texts.h"
#include "game/ui/GameImage.h"
#include "game/ui/offers/OfferPrice.h"
#include "proto/dictionary/offers.pb.h"
#include "toolkit/utils/TimeController.h"

namespace game::ui {

using corelib::StringUtil;
using toolkit::Anchor;
using toolkit::TimeController;

namespace {

constexpr double DURATION_BOTTOM = 112;
constexpr double DURATION_MARGIN = 25;

} // namespace

void ShopSubscriptionItem::createChildren() {
    OfferTile::createChildren();
    _picture = addPicture();
    _durationBlock = marks->add<toolkit::SimpleGroup>();
    _durationBlock->place(Anchor::BOTTOM, {.bottom = DURATION_BOTTOM});
    const auto bar = _durationBlock->add<toolkit::HScale3Bar>(textureOf("shop.timer_bg"));
    bar->fillWidth().center();
    _durationText = _durationBlock->add<GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE);
    _durationText->place(Anchor::CENTER, {.left = DURATION_MARGIN, .right = DURATION_MARGIN});
}

void ShopSubscriptionItem::setSubscriptionData(const SubscriptionPtr& subscription) {
    _subscription = subscription;
    _picture->setLink(subscription->intervalReward()->big_icon());
    if (subscription->activeCountdown())
        TimeController::addSecondsHandler({this, &ShopSubscriptionItem::updateTitle});
    updateTitle();
    showOption();
}

void ShopSubscriptionItem::updateTitle() {
    const auto* countdown = _subscription->activeCountdown();
    const int seconds = countdown ? countdown->countdown() : 0;
    std::string text = _subscription->intervalReward()->title();
    title->setTextFormat(seconds > 0 ? BitmapTextFormats::MEDIUM_30_WHITE_CENTER : titleFormat());
    if (seconds > 0)
        text += "\n" + getText("tournament.time_left") + " " +
                StringUtil::secondsToTimeString(seconds, getText("interval.declensions.day"), true);
    else
        TimeController::removeSecondsHandler({this, &ShopSubscriptionItem::updateTitle});
    title->setText(text);
}

void ShopSubscriptionItem::showOption() {
    const auto& options = _subscription->intervalRewardOptions();
    const bool isOnOffer = !options.empty();
    setTouchable(isOnOffer);
    priceButton->setVisible(isOnOffer);
    _durationBlock->setVisible(isOnOffer);
    if (!isOnOffer)
        return;
    const auto& first = *options.front();
    priceButton->showPrice(storePriceOf(first.billing_option().option_id()));
    _durationText->setTextProvider([isAdded = _subscription->activeCountdown() != nullptr, seconds = first.duration()] {
        return (isAdded ? "+ " : "") +
               StringUtil::secondsToDaysDeclension(seconds, getText("interval.declensions.day"));
    });
}

} // namespace game::ui
