#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/offers/OfferTile.h"

namespace proto::main::dictionaryData {
class PaymentOption;
}

namespace game::ui {

/// An offer of the bank.
class BankOption : public OfferTile {
public:
    using OptionPtr = std::shared_ptr<const proto::main::dictionaryData::PaymentOption>;

    const OptionPtr& paymentOption() const { return _paymentOption; }
    /// It is marked as new until it is given one again.
    void setPaymentOption(const OptionPtr& option);

protected:
    BankOption() = default;
    void createChildren() override;

private:
    OptionPtr _paymentOption;
    std::shared_ptr<RecordImage> _picture;
    std::shared_ptr<GameImage> _newMark;
};

} // namespace game::ui
