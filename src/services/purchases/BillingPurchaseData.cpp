#include "services/purchases/BillingPurchaseData.h"

namespace services {

BillingPurchaseData::BillingPurchaseData(std::string productId, const corelib::Properties& receipt)
    : _id(std::move(productId)), _receiptString(receipt.isEmpty() ? "" : corelib::Value(receipt).toJsonText()),
      _purchase(receipt.text("signedData")), _signature(receipt.text("signature")) {}

} // namespace services
