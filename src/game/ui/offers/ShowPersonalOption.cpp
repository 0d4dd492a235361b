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

std::shared_ptr<LayoutPopupContainer> createPersonalOptionWindow(const managers::PersonalOptionData& option) {
    const auto record = option.getPaymentOption();
    if (!record)
        return nullptr;
    const auto* group = record->has_group_id()
                            ? managers::BillingManager::getInstance().getPersonalOptionGroup(record->group_id())
                            : nullptr;
    if (group)
        return create<PersonalOptionGroupBuyWindow>(*group);
    if (record->type_id() == PaymentOptionsConsts::TYPE_PERSONAL_PICTURE ||
        record->type_id() == PaymentOptionsConsts::TYPE_MESSAGE)
        return create<PersonalOptionPictureBuyWindow>(option);
    return nullptr;
}

bool openPersonalOptionScreen(const managers::PersonalOptionData& option, platform::Callback<void()> closed) {
    if (!option.getPaymentOption())
        return false;
    const auto params =
        std::make_shared<navigation::PaymentOptionInfoScreenParams>(option.optionId(), option.countdown());
    params->comesByItself = bool(closed); // Others wait for their turn behind it.
    params->closeCallback = std::move(closed);
    if (!navigation::ScreenManager::getInstance().openScreenByName(ScreenNames::PAYMENT_OPTION_INFO, params))
        return false;
    audio::SoundsManager::getInstance().playSoundEffect("banner_sale");
    return true;
}

void showPersonalOption(const managers::PersonalOptionData& option) {
    if (const auto window = createPersonalOptionWindow(option))
        window->open();
    else
        openPersonalOptionScreen(option, {});
}

} // namespace game::ui
