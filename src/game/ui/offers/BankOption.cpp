#include "game/ui/offers/BankOption.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/BillingManager.h"
#include "game/ui/offers/OfferPrice.h"
#include "proto/dictionary/offers.pb.h"

namespace game::ui {

void BankOption::createChildren() {
    OfferTile::createChildren();
    _picture = addPicture();
    _newMark = marks->add<GameImage>("indicator");
    _newMark->place(toolkit::Anchor::TOP_RIGHT);
}

void BankOption::setPaymentOption(const OptionPtr& option) {
    _paymentOption = option;
    const int id = option->billing_option().option_id();
    title->setTextProvider([id] { return titleOfOption(id); });
    _picture->setLink(option->billing_option().picture());
    priceButton->showPrice(priceOf(*option));
    _newMark->setVisible(!managers::BillingManager::getInstance().isOptionSeen(id));
}

} // namespace game::ui
