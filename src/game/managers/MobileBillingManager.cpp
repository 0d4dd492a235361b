#include "game/managers/MobileBillingManager.h"

#include "corelib/Logger.h"
#include "corelib/StageProvider.h"
#include "game/core/Core.h"
#include "game/managers/UserManager.h"
#include "game/managers/UserProperties.h"
#include "game/navigation/IPlayerWindows.h"
#include "proto/dictionary/offers.pb.h"
#include "services/purchases/BillingProvider.h"

namespace game::managers {

using corelib::Logger;
using corelib::StageProvider;
using navigation::IPlayerWindows;
using services::BillingProvider;
using services::BillingProviderEvent;

namespace {

double rate(const char* currency) {
    return dic().getParameterNumber(std::string("mobile.rate_rub_to_") + currency);
}

} // namespace

void MobileBillingManager::initInstance() {
    BillingManager::initInstance();
    auto& provider = BillingProvider::getInstance();
    provider.addEventListener(
        BillingProviderEvent::PRODUCTS_RECEIVED_OK, {this, &MobileBillingManager::handleProducts});
    provider.addEventListener(BillingProviderEvent::PURCHASE_OK, {this, &MobileBillingManager::waitForGoods});
    provider.addEventListener(BillingProviderEvent::VALIDATION_END, {this, &MobileBillingManager::stopWaiting});
}

void MobileBillingManager::activate() {
    BillingManager::activate();
    StageProvider::addCallbackForActivate({this, &MobileBillingManager::handleActivated});
    listen(dic(), dictionary::DictionariesManager::PROCESSED, {this, &MobileBillingManager::initPlatformBilling});
    initPlatformBilling();
}

void MobileBillingManager::handleDeinit() {
    StageProvider::removeCallbackForActivate({this, &MobileBillingManager::handleActivated});
    stopWaiting();
    BillingManager::handleDeinit();
}

// --- Products ---

/// With each session: the store names the purchases that were paid and never validated, and they are this player's.
void MobileBillingManager::initPlatformBilling() {
    Logger::logInfo(this, "init platform billing");
    std::vector<std::string> ids;
    for (const auto& option : dic().billingOptions())
        if (option->is_active())
            ids.push_back(std::to_string(option->option_id()));
    auto& provider = BillingProvider::getInstance();
    provider.addProductsList(ids);
    provider.setUserId(UserManager::getInstance().userId());
    provider.requestProductsInfo();
}

void MobileBillingManager::handleProducts(platform::Event& event) {
    const auto& products = BillingProvider::getInstance().getAllBillingProducts();
    if (event.data<std::string>() || !products)
        return; // The store's excuse: what is known stays.
    Logger::logInfo(this, "billing products info received");
    _productDataByOptionId = *products;
    for (const auto& [id, product] : _productDataByOptionId) {
        if (_userCurrency.empty())
            _userCurrency = product.priceCurrency;
        Logger::logInfo(this, "for optionId: " + id + " set price: " + product.priceText);
    }
    UserProperties::send(getPropertiesForLogging());
    raise(STORE_PRICES_CHANGED);
    if (inited() && std::exchange(_isOfferWithheld, false))
        updatePersonalOptions();
}

std::string MobileBillingManager::getPriceStringForOption(int optionId) const {
    const auto product = _productDataByOptionId.find(std::to_string(optionId));
    return product == _productDataByOptionId.end() ? "?" : product->second.priceText;
}

bool MobileBillingManager::canOffer(int optionId) {
    const bool canBuy = getSocialPriceForOption(optionId) <= 0 ||
                        BillingProvider::getInstance().canBuyProduct(std::to_string(optionId));
    _isOfferWithheld = _isOfferWithheld || !canBuy;
    return canBuy;
}

// --- Buying ---

void MobileBillingManager::showPaymentDialog(const BillingOption& option) {
    const auto id = std::to_string(option.option_id());
    Logger::logInfo(this, "showPaymentDialog() productId: " + id);
    auto& provider = BillingProvider::getInstance();
    if (provider.canBuyProduct(id)) {
        Logger::logInfo(this, "Buy product: " + id);
        provider.buyProduct(id);
        return;
    }
    if (!provider.getAllBillingProducts())
        Logger::logWarning(this, "Cancel payment. Products not received yet.");
    else if (!provider.getProductDataById(id))
        Logger::logWarning(this, "Cancel payment. Bad internal product id:" + id);
    else
        Logger::logWarning(this, "Can not buy product: " + id);
    showError();
}

void MobileBillingManager::waitForGoods() {
    if (!core::Core::userState().isIdle())
        return; // The store let it through late: he has other things to do.
    _awaitedGoods.begin();
}

void MobileBillingManager::showError() {
    _isErrorPending = !StageProvider::isActive();
    if (!_isErrorPending)
        IPlayerWindows::getInstance().showStoreUnavailable();
}

void MobileBillingManager::handleActivated() {
    if (_isErrorPending)
        showError();
}

// --- Analytics ---

corelib::Properties MobileBillingManager::getPropertiesForLogging() const {
    if (_userCurrency.empty())
        return {};
    return {{"currency", _userCurrency}};
}

void MobileBillingManager::logRevenue(int optionId, double price, corelib::Properties properties) {
    const auto product = _productDataByOptionId.find(std::to_string(optionId));
    const bool isKnown = product != _productDataByOptionId.end();
    properties.set("hasPriceData", isKnown);
    BillingManager::logRevenue(optionId, isKnown ? dollarsFor(product->second, price) : price, properties);
}

/// By way of roubles. The offer's own price where a rate is missing.
double MobileBillingManager::dollarsFor(const services::BillingProductData& product, double price) const {
    const double dollars = rate("usd");
    const double own = product.priceCurrency == "RUB"   ? 1
                       : product.priceCurrency == "UAH" ? rate("uah")
                       : product.priceCurrency == "KZT" ? rate("kzt")
                                                        : 0;
    return dollars > 0 && own > 0 ? product.priceAmount / own * dollars : price;
}

} // namespace game::managers
