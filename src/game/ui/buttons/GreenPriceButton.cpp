#include "game/ui/buttons/GreenPriceButton.h"

#include "display/FrameClock.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/UserManager.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::ui {

using core::ResourcesData;
using display::FrameClock;
using managers::UserManager;

namespace {

constexpr double GAP = -5;
constexpr double RISE = 14; // The button is thick: its face lies above its middle.
constexpr double TIME_TO_READ = 1;

} // namespace

void GreenPriceButton::createChildren() {
    BigGreenButton::createChildren();
    const auto column = contentGroup->add<toolkit::VerticalGroup>(GAP, toolkit::HorizontalAlign::CENTER);
    column->margin().setBottom(RISE);
    _textField = column->add<GameTextField>(BitmapTextFormats::MEDIUM_60_DARK_GREEN);
    _priceView = column->add<PriceView>(BitmapTextFormats::MEDIUM_38_DARK_GREEN);
    hidePrice();
}

void GreenPriceButton::showPrice(const PriceData& price) {
    _convertiblePrice.reset();
    setPrice(price);
}

void GreenPriceButton::showPriceWithConversion(const ResourcesData& price) {
    _convertiblePrice = price;
    UserManager::getInstance().addEventListener(
        UserManager::RESOURCES_CHANGED, {this, &GreenPriceButton::convertPrice});
    convertPrice();
}

void GreenPriceButton::hidePrice() {
    _convertiblePrice.reset();
    ++_priceNumber;
    _isPriceAwaited = false;
    _resourcePrice = {};
    _priceView->setVisible(false);
    setContentReady(true);
}

void GreenPriceButton::setPrice(const PriceData& price) {
    ++_priceNumber;
    _isPriceAwaited = false;
    _resourcePrice = price.resources;
    _priceView->setPrice(price);
    _priceView->setVisible(true);
    setContentReady(true);
}

void GreenPriceButton::convertPrice() {
    if (!_convertiblePrice)
        return;
    const ResourcesData price = *_convertiblePrice;
    if (UserManager::getInstance().hasResources(price)) {
        setPrice({.resources = price});
        return;
    }
    _isPriceAwaited = true;
    _resourcePrice = price;
    setContentReady(false);
    managers::ItemsManager::getInstance().getConvertedPrice(
        price, whileAlive([this, price, number = ++_priceNumber](const ResourcesData& converted) {
            if (number != _priceNumber)
                return;
            if (_priceView->visible()) // He may be tapping on the former one.
                rest(TIME_TO_READ);
            setPrice({.resources = UserManager::getInstance().hasResources(converted) ? converted : price});
        }));
}

void GreenPriceButton::rest(double seconds) {
    _restsUntil = FrameClock::game().time() + seconds;
}

void GreenPriceButton::handleDown(display::Point onStage) {
    BigGreenButton::handleDown(onStage);
    _priceUnderFinger = _resourcePrice;
}

void GreenPriceButton::dispatchRequiredEvent() {
    // That of a chest falls with each second.
    const bool isPriceRead = !_isPriceAwaited && _priceUnderFinger.greaterThen(_resourcePrice);
    if (isPriceRead && FrameClock::game().time() >= _restsUntil)
        BigGreenButton::dispatchRequiredEvent();
}

} // namespace game::ui
