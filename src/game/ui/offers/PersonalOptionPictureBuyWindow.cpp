#include "game/ui/offers/PersonalOptionPictureBuyWindow.h"

#include "game/audio/SoundsManager.h"
#include "game/data/PaymentOptionsConsts.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/RecordImage.h"
#include "game/ui/buttons/PlainButton.h"
#include "proto/dictionary/offers.pb.h"
#include "toolkit/utils/TimeController.h"

namespace game::ui {

namespace {

constexpr double SMALL_PICTURE = 800; // Narrower ones are shown larger.
constexpr double ENLARGED = 1.8;

} // namespace

PersonalOptionPictureBuyWindow::PersonalOptionPictureBuyWindow(managers::PersonalOptionData option)
    : _personalOption(std::move(option)) {
    showBg = true;
}

void PersonalOptionPictureBuyWindow::createChildren() {
    LayoutPopupContainer::createChildren();
    const auto button = mainGroup->add<PlainButton>();
    const auto picture = button->add<RecordImage>(_personalOption.getPaymentOption()->billing_option().picture());
    if (picture->texture()->width() < SMALL_PICTURE)
        button->setScale(ENLARGED);
    button->addEventListener(PlainButton::TRIGGERED, whileAlive([this](platform::Event& event) {
        event.stopImmediatePropagation();
        showOffer();
        close();
    }));
}

void PersonalOptionPictureBuyWindow::initInstance() {
    LayoutPopupContainer::initInstance();
    managers::UserProperties::sendEvent("window", "personal option", {{"option_id", _personalOption.optionId()}});
}

void PersonalOptionPictureBuyWindow::handleReadyForOpen() {
    if (const auto& countdown = _personalOption.countdown()) // A session may end while the window waits.
        toolkit::TimeController::registerCountdownCompleteHandler(
            {this, &PersonalOptionPictureBuyWindow::close}, *countdown);
    LayoutPopupContainer::handleReadyForOpen();
    audio::SoundsManager::getInstance().playSoundEffect("banner_sale");
}

void PersonalOptionPictureBuyWindow::showOffer() {
    if (_personalOption.getPaymentOption()->type_id() == data::PaymentOptionsConsts::TYPE_MESSAGE)
        return; // It has said all that it has to say.
    navigation::ScreenManager::getInstance().openScreenByName(
        ScreenNames::PAYMENT_OPTION_INFO, std::make_shared<navigation::PaymentOptionInfoScreenParams>(
                                              _personalOption.optionId(), _personalOption.countdown()));
}

} // namespace game::ui
