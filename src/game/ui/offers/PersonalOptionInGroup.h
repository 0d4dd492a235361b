#pragma once

#include "game/ui/RecordImage.h"
#include "game/ui/buttons/PlainButton.h"

namespace proto::main::dictionaryData {
class PaymentOption;
}

namespace game::ui {

/// One of several offers that belong together: a picture that can be tapped.
class PersonalOptionInGroup : public PlainButton {
public:
    using OptionPtr = std::shared_ptr<const proto::main::dictionaryData::PaymentOption>;

    const OptionPtr& paymentOption() const { return _paymentOption; }

protected:
    explicit PersonalOptionInGroup(OptionPtr option);
    void createChildren() override;

private:
    OptionPtr _paymentOption;
};

} // namespace game::ui
