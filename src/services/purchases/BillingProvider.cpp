#include "services/purchases/BillingProvider.h"

#include "corelib/GameCookie.h"
#include "corelib/Logger.h"
#include "corelib/StringUtil.h"
#include "platform/device/Services.h"
#include "platform/formats/Digest.h"
#include "platform/formats/NumberText.h"
#include "services/MobilePlatformInfo.h"
#include "services/SmartURLLoader.h"
#include "services/device/TBLXExtension.h"

#include <algorithm>

namespace services {

using corelib::GameCookie;
using corelib::Logger;
using corelib::Properties;
using platform::StoreService;

namespace {

constexpr std::string_view REPORTED_RECEIPTS = "reportedReceipts";
constexpr int NEXT_TRY_MILLISECONDS = 10'000;
/// What refused may only have been a page that tells of maintenance, and a store may be busy.
constexpr int LATER_TRY_MILLISECONDS = 600'000;

} // namespace

std::string BillingProductData::toString() const {
    return "[BillingProductData]{" + id + ", " + title + ", " + priceText + "}";
}

BillingProvider& BillingProvider::getInstance() {
    static const auto instance = platform::create<BillingProvider>();
    return *instance;
}

void BillingProvider::initialize(const std::string& publicApiKey, const std::string& validatePurchaseUrl) {
    _validatePurchaseUrl = validatePurchaseUrl;
    if (MobilePlatformInfo::isAndroid() && publicApiKey.empty()) {
        Logger::logWarning(this, "Public API key not defined for android platform");
        return;
    }
    if (auto* store = StoreService::current()) {
        _purchases.clear();
        listenToStore(*store);
        store->start(publicApiKey, Logger::isDebugger());
    }
}

void BillingProvider::listenToStore(StoreService& store) {
    const auto on = [&](std::string_view type, std::function<void(const std::string& text)> act) {
        store.removeEventListeners(type);
        store.addEventListener(
            type, whileAlive([act = std::move(act)](platform::ServiceEvent& event) { act(event.text); }));
    };
    const auto log = [&](std::string_view type) {
        on(type, [this, type](const std::string&) { Logger::logInfo(this, type); });
    };
    const auto logError = [&](std::string_view type) {
        on(type, [this, type](const std::string& text) { Logger::logError(this, type, text); });
    };

    on(StoreService::INITIALIZED, [this](auto&) { handlePurchasesPossible(); });
    on(StoreService::PURCHASES_ENABLED, [this](auto&) { handlePurchasesPossible(); });
    on(StoreService::INITIALIZATION_FAILED, [this](auto& text) { handlePurchasesImpossible(text, false); });
    on(StoreService::PURCHASES_DISABLED, [this](auto& text) { handlePurchasesImpossible(text, true); });

    on(StoreService::PRODUCTS_RECEIVED, [this](auto& text) { handleProducts(text); });
    on(StoreService::PRODUCTS_FAILED, [this](auto& text) {
        Logger::logError(this, "No information about products", text);
        dispatchEventWith(BillingProviderEvent::PRODUCTS_RECEIVED_FAIL, false, text);
    });

    on(StoreService::PURCHASE_SUCCEEDED, [this](auto& text) { handlePurchaseSucceeded(text); });
    on(StoreService::PURCHASE_FAILED, [this](auto& text) {
        Logger::logError(this, "Purchase failed", text);
        handlePurchaseEnd(BillingProviderEvent::PURCHASE_FAIL, text);
    });

    log(StoreService::CONSUME_SUCCEEDED);
    on(StoreService::CONSUME_FAILED, [this](const std::string& text) {
        Logger::logError(this, StoreService::CONSUME_FAILED, text);
        tryLater(); // Until then the store sells no second one.
    });
    log(StoreService::RESTORE_SUCCEEDED);
    logError(StoreService::RESTORE_FAILED);
}

void BillingProvider::handlePurchasesPossible() {
    _canMakePurchases = true;
    requestProductsInfo();
    dispatchEventWith(BillingProviderEvent::BILLING_SUPPORT_OK);
}

void BillingProvider::handlePurchasesImpossible(const std::string& reason, bool isTold) {
    _canMakePurchases = false;
    Logger::logError(this, "Purchases are impossible", reason);
    dispatchEventWith(BillingProviderEvent::BILLING_SUPPORT_FAIL, false, isTold ? std::any(reason) : std::any());
}

void BillingProvider::setUserId(int userId) {
    _userId = userId;
    validateNextPurchase();
}

void BillingProvider::addProductsList(const std::vector<std::string>& productIds) {
    if (!_productIds)
        _productIds.emplace();
    _productIds->insert(productIds.begin(), productIds.end());
}

void BillingProvider::requestProductsInfo() {
    auto* store = StoreService::current();
    if (store && _canMakePurchases && _productIds)
        store->requestProducts({_productIds->begin(), _productIds->end()});
}

const BillingProductData* BillingProvider::getProductDataById(const std::string& productId) const {
    if (!_productDatasById)
        return nullptr;
    const auto found = _productDatasById->find(productId);
    return found == _productDatasById->end() ? nullptr : &found->second;
}

bool BillingProvider::canBuyProduct(const std::string& productId) const {
    const auto* product = getProductDataById(productId);
    return product && !product->title.empty();
}

void BillingProvider::buyProduct(const std::string& productId) {
    auto* store = StoreService::current();
    if (store && canBuyProduct(productId))
        store->purchase(productId);
}

void BillingProvider::handleProducts(const std::string& text) {
    constexpr double MICROS = 1'000'000;
    const auto answer = corelib::Value::parseJson(text);
    const auto* object = answer ? answer->object() : nullptr;
    if (!object) {
        Logger::logError(this, "Unreadable information about products");
        dispatchEventWith(BillingProviderEvent::PRODUCTS_RECEIVED_FAIL, false, std::string("unreadable answer"));
        return;
    }
    if (!_productDatasById)
        _productDatasById.emplace();
    const auto* details = object->find("details");
    if (details && details->object())
        for (const auto& [id, value] : *details->object()) {
            const Properties none;
            const auto& detail = value.object() ? *value.object() : none;
            auto& product = (*_productDatasById)[id];
            product.id = id;
            product.title = detail.text("title");
            product.description = detail.text("description");
            product.priceAmount = platform::parseNumber(detail.text("price_amount_micros")) / MICROS;
            product.priceCurrency = detail.text("price_currency_code");
            product.priceText = platform::currencyText(product.priceAmount, product.priceCurrency);
            Logger::logInfo(this, product);
        }

    _nextTry.stop();
    // The store lists all that were not consumed. Who still waits for his turn may have paid after it was asked.
    std::erase_if(_purchases, [](const auto& purchase) { return purchase->isReceiptSentToVerification; });
    const auto* purchases = object->find("purchases");
    if (purchases && purchases->list())
        for (const auto& purchase : *purchases->list())
            addPurchase(purchase);
    dispatchEventWith(BillingProviderEvent::PRODUCTS_RECEIVED_OK);
}

void BillingProvider::handlePurchaseSucceeded(const std::string& text) {
    if (const auto purchase = corelib::Value::parseJson(text))
        addPurchase(*purchase);
    else
        Logger::logError(this, "Unreadable purchase");
    handlePurchaseEnd(BillingProviderEvent::PURCHASE_OK, text);
}

void BillingProvider::handlePurchaseEnd(std::string_view type, const std::string& text) {
    dispatchEventWith(type, false, text);
    dispatchEventWith(BillingProviderEvent::PURCHASE_END);
}

void BillingProvider::addPurchase(const corelib::Value& value) {
    const Properties none;
    const auto& object = value.object() ? *value.object() : none;
    const auto* receipt = object.find("receipt");
    const auto purchase = std::make_shared<BillingPurchaseData>(
        object.text("productId"), receipt && receipt->object() ? *receipt->object() : none);
    if (!getProductDataById(purchase->id()))
        Logger::logWarning(this, "Not found internal id for product with name :" + purchase->id());

    if (findPurchase(purchase->receiptString()) == _purchases.end()) // The store may tell of one purchase twice.
        _purchases.push_back(purchase);
    validateNextPurchase();
}

BillingProvider::Purchases::iterator BillingProvider::findPurchase(const std::string& receipt) {
    return std::find_if(_purchases.begin(), _purchases.end(),
        [&](const auto& purchase) { return purchase->receiptString() == receipt; });
}

void BillingProvider::validateNextPurchase() {
    if (_userId == 0 || _verifyingPurchaseData)
        return;
    for (const auto& purchase : _purchases) {
        if (purchase->isReceiptSentToVerification)
            continue;
        if (purchase->receiptString().empty()) {
            Logger::logWarning(this, "Ignore empty receipt for product: " + purchase->toString());
        } else if (purchase->id().empty()) {
            Logger::logWarning(this, "Ignore empty id for product: " + purchase->toString());
        } else {
            validate(purchase);
            return;
        }
    }
}

void BillingProvider::validate(const std::shared_ptr<BillingPurchaseData>& purchase) {
    _verifyingPurchaseData = purchase;
    purchase->isReceiptSentToVerification = true;

    platform::HttpRequest request{.url = _validatePurchaseUrl, .isPost = true};
    request.fields = {{"userId", std::to_string(_userId)}, {"receipt", purchase->receiptString()}};
    if (const auto* product = getProductDataById(purchase->id())) {
        request.fields.emplace_back("currency", product->priceCurrency);
        request.fields.emplace_back("price", platform::shortestText(product->priceAmount));
    }
    platform::create<SmartURLLoader>(SmartURLLoader::CompleteCallback(this, &BillingProvider::handleValidationAnswer),
        SmartURLLoader::FailCallback(this, &BillingProvider::handleValidationFail))
        ->load(std::move(request));
    reportPayment(*purchase);
}

/// A payment is one, however often and at how many starts its receipt goes to the host.
void BillingProvider::reportPayment(const BillingPurchaseData& purchase) {
    const std::string mark = platform::md5(purchase.receiptString()); // Years of receipts would fill the file.
    auto reported = GameCookie::getSet(REPORTED_RECEIPTS, GameCookie::SCOPE_BILLING);
    if (reported.has(mark) || !TBLXExtension::instance().sendPaymentInfo(purchase.purchase(), purchase.signature()))
        return;
    reported.add(mark);
    GameCookie::setSet(REPORTED_RECEIPTS, reported, GameCookie::SCOPE_BILLING, GameCookie::Flush::NOW);
}

void BillingProvider::handleValidationAnswer(const std::string&, std::string& answer) {
    const auto purchase = std::exchange(_verifyingPurchaseData, nullptr);
    if (corelib::StringUtil::trim(answer) == "success") {
        // Not by the record: the store may have listed the purchase anew meanwhile.
        if (const auto known = findPurchase(purchase->receiptString()); known != _purchases.end())
            _purchases.erase(known);
        if (auto* store = StoreService::current())
            store->consume(purchase->id(), purchase->receiptString());
    } else {
        Logger::logWarning(this, "Purchase was not accepted: " + purchase->toString());
        tryLater();
    }
    dispatchEventWith(BillingProviderEvent::VALIDATION_END);
    validateNextPurchase();
}

void BillingProvider::tryLater() {
    if (!_nextTry.isRunning())
        _nextTry.startRepeating(LATER_TRY_MILLISECONDS, {this, &BillingProvider::requestProductsInfo});
}

void BillingProvider::handleValidationFail() {
    Logger::logWarning(this, "purchaseLoadFailCallback");
    _verifyingPurchaseData = nullptr;
    dispatchEventWith(BillingProviderEvent::VALIDATION_END);
    // Until the store has listed it again: it may be as far away as the web host.
    _nextTry.startRepeating(NEXT_TRY_MILLISECONDS, {this, &BillingProvider::requestProductsInfo});
}

} // namespace services
