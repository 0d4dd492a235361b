#include "game/ui/offers/ShowPersonalOption.h"

#include "game/audio/SoundsManager.h"
#include "game/data/PaymentOptionsConsts.h"
#include "game/managers/BillingManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/offers/PersonalOptionGroupBuyWindow.h"
#include "game/ui/offers/PersonalOptionPictureBuyWindow.h"
#include "proto/dictionary/offers.pb.h"

namespace game::ui {

using data::PaymentOptionsConsts;
using platform::create;

namespace {

bool open(const std::shared_ptr<LayoutPopupContainer>& window, platform::Callback<void()> closed) {
    window->closeHandler = std::move(closed);
    window->open();
    return true;
}

} // namespace

bool showPersonalOption(const managers::PersonalOptionData& option, platform::Callback<void()> closed) {
    const auto record = option.getPaymentOption();
    if (!record)
        return false;
    const auto* group = record->has_group_id()
                            ? managers::BillingManager::getInstance().getPersonalOptionGroup(record->group_id())
                            : nullptr;
    if (group)
        return open(create<PersonalOptionGroupBuyWindow>(*group), std::move(closed));
    if (record->type_id() == PaymentOptionsConsts::TYPE_PERSONAL_PICTURE ||
        record->type_id() == PaymentOptionsConsts::TYPE_MESSAGE)
        return open(create<PersonalOptionPictureBuyWindow>(option), std::move(closed));

    const auto params =
        std::make_shared<navigation::PaymentOptionInfoScreenParams>(option.optionId(), option.countdown());
    params->closeCallback = std::move(closed);
    if (!navigation::ScreenManager::getInstance().openScreenByName(ScreenNames::PAYMENT_OPTION_INFO, params))
        return false;
    audio::SoundsManager::getInstance().playSoundEffect("banner_sale");
    return true;
}

} // namespace game::ui
