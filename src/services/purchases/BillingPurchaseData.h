#pragma once

#include "corelib/Properties.h"

namespace services {

/// One purchase on its way: bought in the store, not yet accepted by the web host.
class BillingPurchaseData {
public:
    BillingPurchaseData(std::string productId, const corelib::Properties& receipt);

    const std::string& id() const { return _id; }
    /// What is posted, and given back to the store. Empty when the store gave none.
    const std::string& receiptString() const { return _receiptString; }
    const std::string& purchase() const { return _purchase; }
    const std::string& signature() const { return _signature; }

    bool isReceiptSentToVerification = false;

    /// For the log: never the receipt.
    std::string toString() const { return "[BillingPurchaseData]{" + _id + "}"; }

private:
    std::string _id;
    std::string _receiptString;
    std::string _purchase;
    std::string _signature;
};

} // namespace services
