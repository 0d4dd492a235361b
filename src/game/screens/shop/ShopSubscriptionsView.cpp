#include "game/screens/shop/ShopSubscriptionsView.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/BillingManager.h"
#include "game/ui/offers/PremiumSubscriptionWindow.h"

namespace game::screens {

using managers::SubscriptionsManager;
using ui::ShopSubscriptionItem;

void ShopSubscriptionsView::createChildren() {
    SimpleGroup::createChildren();
    fill();
    _strip = add<ui::TilesStrip>();
    _strip->addEmptyText("shop.no_offers");
    _strip->addEventListener(ShopSubscriptionItem::TRIGGERED, {this, &ShopSubscriptionsView::handleTriggered});
}

void ShopSubscriptionsView::initInstance() {
    SimpleGroup::initInstance();
    SubscriptionsManager::getInstance().addEventListener(
        SubscriptionsManager::SUBSCRIPTIONS_CHANGED, {this, &ShopSubscriptionsView::updateSubscriptions});
    dic().addEventListener(
        dictionary::DictionariesManager::PROCESSED, {this, &ShopSubscriptionsView::updateSubscriptions});
    updateSubscriptions();
}

void ShopSubscriptionsView::updateSubscriptions() {
    setContentReady(false);
    SubscriptionsManager::getInstance().getAllSubscriptions(
        whileAlive([this](const std::vector<ShopSubscriptionItem::SubscriptionPtr>& subscriptions) {
            _strip->show(subscriptions, &ShopSubscriptionItem::setSubscriptionData);
            setContentReady(true);
        }));
}

void ShopSubscriptionsView::handleTriggered(platform::Event& event) {
    event.stopPropagation();
    const auto& subscription = dynamic_cast<const ShopSubscriptionItem&>(*event.target()).subscriptionData();
    if (subscription->isPremium())
        platform::create<ui::PremiumSubscriptionWindow>(subscription)->open();
    else
        managers::BillingManager::getInstance().buyIntervalRewardOption(
            subscription->intervalRewardOptions().front(), true);
}

} // namespace game::screens
