#pragma once

#include <string>

namespace services {

/// What the store says of one product.
struct BillingProductData {
    std::string id;
    std::string title;
    std::string description;
    double priceAmount = 0;
    std::string priceCurrency; ///< "USD"
    std::string priceText;     ///< For the player: amount and code in the device's way.

    /// For the log.
    std::string toString() const;
};

} // namespace services
