#pragma once

#include "platform/device/LocalServices.h"

namespace game::main {

/// The store of a machine that has none: it sells the game's offers at the dictionary's prices. The player is asked as
/// the phone would ask him, and may also see what happens when a payment fails.
class StoreCounter : public platform::LocalStoreService {
protected:
    StoreCounter() = default;
    Product describe(const std::string& productId) const override;
    void ask(const std::string& productId, const Product& product) override;
};

} // namespace game::main
