#include "game/ui/offers/BillingOptionView.h"

#include "game/data/PaymentOptionsConsts.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/offers/BankOption.h"
#include "game/ui/offers/OfferPrice.h"
#include "game/ui/offers/PersonalOptionInGroup.h"
#include "game/ui/offers/ShopSubscriptionItem.h"
#include "proto/dictionary/offers.pb.h"

namespace game::ui {

using data::PaymentOptionsConsts;
using platform::create;
using toolkit::Anchor;

namespace {

constexpr double TITLE_MARGIN = 14;

/// An offer made for one player: its picture, and its title over the lower edge of it.
class PersonalPaymentOption : public toolkit::SimpleGroup {
protected:
    explicit PersonalPaymentOption(BankOption::OptionPtr option) : _option(std::move(option)) {}

    void createChildren() override {
        SimpleGroup::createChildren();
        const auto& offer = _option->billing_option();
        add<RecordImage>(offer.picture())->place(Anchor::BOTTOM);
        const auto title = add<GameTextField>(BitmapTextFormats::MEDIUM_24_GOLD);
        title->setTextProvider([id = offer.option_id()] { return titleOfOption(id); });
        title->place(Anchor::BOTTOM, {.bottom = TITLE_MARGIN});
    }

private:
    BankOption::OptionPtr _option;
};

std::shared_ptr<toolkit::SmartDisplayObjectContainer> createView(const BankOption::OptionPtr& option) {
    switch (option->type_id()) {
    case PaymentOptionsConsts::TYPE_BANK_RUBIES:
    case PaymentOptionsConsts::TYPE_BANK_CHESTS:
    case PaymentOptionsConsts::TYPE_BANK_MISC: {
        const auto tile = create<BankOption>();
        tile->setPaymentOption(option);
        return tile;
    }
    case PaymentOptionsConsts::TYPE_PERSONAL:
        if (option->has_group_id())
            return create<PersonalOptionInGroup>(option);
        return create<PersonalPaymentOption>(option);
    default:
        return nullptr;
    }
}

} // namespace

std::shared_ptr<toolkit::SmartDisplayObjectContainer> createBillingOptionView(int billingOptionId) {
    std::shared_ptr<toolkit::SmartDisplayObjectContainer> view;
    if (const auto option = dic().getPaymentOption(billingOptionId)) {
        view = createView(option);
    } else {
        const auto duration = dic().getIntervalRewardOption(billingOptionId);
        const auto reward = duration ? dic().getIntervalReward(duration->item_id()) : nullptr;
        if (!reward)
            return nullptr;
        const auto subscription = std::make_shared<managers::SubscriptionData>(reward);
        subscription->addIntervalRewardOption(duration);
        const auto tile = create<ShopSubscriptionItem>();
        tile->setSubscriptionData(subscription);
        view = tile;
    }
    if (view)
        view->setTouchable(false);
    return view;
}

} // namespace game::ui
