#pragma once

#include "game/core/Waiting.h"
#include "game/managers/BillingManager.h"
#include "services/purchases/BillingProductData.h"

#include <map>

namespace game::managers {

/// Where the phone's store takes the money. Each offer is a product of the store, named by the option's id, at the
/// store's price. What was paid is validated by the game's web host, and then the game server announces it.
class MobileBillingManager : public BillingManager {
public:
    void activate() override;
    /// "?" until the store has told.
    std::string getPriceStringForOption(int optionId) const override;
    corelib::Properties getPropertiesForLogging() const override;

protected:
    MobileBillingManager() = default;
    void initInstance() override;
    void handleDeinit() override;

    void showPaymentDialog(const BillingOption& option) override;
    double formatSocialPriceForCurrentPlatform(int socialPrice) const override { return socialPrice / 100.0; }
    void logRevenue(int optionId, double price, corelib::Properties properties) override;
    bool canOffer(int optionId) override;

private:
    void initPlatformBilling();
    void handleProducts(platform::Event& event);
    void waitForGoods();
    void stopWaiting() { _awaitedGoods.end(); }
    void showError();
    void handleActivated();
    double dollarsFor(const services::BillingProductData& product, double price) const;

    std::map<std::string, services::BillingProductData> _productDataByOptionId;
    std::string _userCurrency;
    bool _isOfferWithheld = false; ///< Until the store knows it.
    bool _isErrorPending = false;  ///< The player was away: he is told when he comes back.
    core::Waiting _awaitedGoods;   ///< He has paid: they come, sooner or later.
};

} // namespace game::managers
