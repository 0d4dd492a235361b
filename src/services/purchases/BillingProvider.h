#pragma once

#include "platform/Events.h"
#include "services/purchases/BillingProductData.h"

#include <map>
#include <optional>
#include <set>
#include <vector>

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
};

/// The way to the device's store. Every receipt goes to the web host, one at a time; only what the host accepts is
/// consumed. The goods come from the game server. Lives as long as the process.
class BillingProvider : public platform::EventDispatcher {
public:
    static BillingProvider& getInstance();

    void initialize(const std::string& publicApiKey, const std::string& validatePurchaseUrl);
    /// The game's own id of the player: receipts wait for it.
    void setUserId(int userId);

    void clearProductsList();
    void addProductsList(const std::vector<std::string>& productIds);
    void requestProductsInfo();

    using ProductsById = std::map<std::string, BillingProductData>;
    /// Nothing before the store's first answer.
    const std::optional<ProductsById>& getAllBillingProducts() const { return _productDatasById; }
    const BillingProductData* getProductDataById(const std::string& productId) const;
    bool canBuyProduct(const std::string& productId) const;
    void buyProduct(const std::string& productId);

protected:
    BillingProvider() = default;

private:
    std::optional<ProductsById> _productDatasById;
    std::optional<std::set<std::string>> _productIds;
};

} // namespace services
