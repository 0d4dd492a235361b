#pragma once

#include "corelib/Properties.h"
#include "platform/Events.h"
#include "platform/Timer.h"
#include "services/purchases/BillingProductData.h"
#include "services/purchases/BillingPurchaseData.h"

#include <map>
#include <optional>
#include <set>
#include <vector>

namespace platform {
class StoreService;
}

namespace services {

/// Notices of the store. `data<std::string>()` holds the store's text, if there is one.
struct BillingProviderEvent {
    static constexpr std::string_view BILLING_SUPPORT_OK = "billingSupportOk";
    static constexpr std::string_view BILLING_SUPPORT_FAIL = "billingSupportFail";
    static constexpr std::string_view PRODUCTS_RECEIVED_OK = "productsReceivedOk";
    /// The same notice: a failure is told by its data.
    static constexpr std::string_view PRODUCTS_RECEIVED_FAIL = "productsReceivedOk";
    static constexpr std::string_view PURCHASE_OK = "purchaseOk";
    static constexpr std::string_view PURCHASE_FAIL = "purchaseFail";
    /// After either of the two.
    static constexpr std::string_view PURCHASE_END = "purchaseEnd";
    /// The web host has judged a purchase that was paid, or could not be asked.
    static constexpr std::string_view VALIDATION_END = "validationEnd";
};

/// The way to the device's store. Every receipt goes to the web host, one at a time; only what the host accepts is
/// consumed. After any other answer, or none, the store is asked again for what was paid, and the receipt goes out
/// anew. The goods come from the game server. Lives as long as the process.
class BillingProvider : public platform::EventDispatcher {
public:
    static BillingProvider& getInstance();

    void initialize(const std::string& publicApiKey, const std::string& validatePurchaseUrl);
    /// The game's own id of the player: receipts wait for it.
    void setUserId(int userId);

    void clearProductsList() { _productIds.emplace(); }
    void addProductsList(const std::vector<std::string>& productIds);
    /// Asked before purchases are possible, nothing happens: the store is asked as soon as they are.
    void requestProductsInfo();

    using ProductsById = std::map<std::string, BillingProductData>;
    /// Nothing before the store's first answer.
    const std::optional<ProductsById>& getAllBillingProducts() const { return _productDatasById; }
    /// Null when the store did not name it.
    const BillingProductData* getProductDataById(const std::string& productId) const;
    bool canBuyProduct(const std::string& productId) const;
    void buyProduct(const std::string& productId);

protected:
    BillingProvider() = default;

private:
    using Purchases = std::vector<std::shared_ptr<BillingPurchaseData>>;

    void listenToStore(platform::StoreService& store);
    void handlePurchasesPossible();
    void handlePurchasesImpossible(const std::string& reason, bool isTold);
    void handleProducts(const std::string& text);
    void handlePurchaseSucceeded(const std::string& text);
    void handlePurchaseEnd(std::string_view type, const std::string& text);
    void addPurchase(const corelib::Value& purchase);
    Purchases::iterator findPurchase(const std::string& receipt);

    void validateNextPurchase();
    void validate(const std::shared_ptr<BillingPurchaseData>& purchase);
    static void reportPayment(const BillingPurchaseData& purchase);
    void handleValidationAnswer(const std::string& url, std::string& answer);
    void tryLater();
    void handleValidationFail();

    std::string _validatePurchaseUrl;
    int _userId = 0;
    bool _canMakePurchases = false;
    std::optional<std::set<std::string>> _productIds;
    std::optional<ProductsById> _productDatasById;
    /// By receipt, not by product: one may be bought again while its first purchase is still being validated.
    Purchases _purchases;
    std::shared_ptr<BillingPurchaseData> _verifyingPurchaseData;
    platform::Timer _nextTry; ///< Runs while there is a receipt that was not accepted, or could not be consumed.
};

} // namespace services
