#pragma once

#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "game/data/ItemData.h"

#include <google/protobuf/repeated_ptr_field.h>

#include <memory>
#include <string>
#include <vector>

namespace proto::common {
class Item;
}

namespace game::managers {

/// What all shops for items do alike, whatever is paid there: the server changes the offers from time to time, and
/// what was bought comes with the player's items.
class BaseShopManager : public GameManager {
public:
    static constexpr std::string_view SHOP_ITEMS_CHANGED = "shopItemsChanged";
    /// With the offer's `shopItemId`.
    static constexpr std::string_view SHOP_ITEM_WAS_BOUGHT = "shopItemWasBought";

    using ItemPtr = std::shared_ptr<data::ItemData>;
    using Items = std::vector<ItemPtr>;

    virtual void updateShopInfo() = 0;

protected:
    void handleInit() override;

    /// What avatars wear takes no touches until the answer.
    void lockItems();
    void unlockItems();
    /// The offers are in: the next ones are asked for in their time.
    void takeBacktimer(int seconds);
    void handleOffersRefused(int errorCode);
    /// The cheapest first. Always a new list: a view may be going through the old one.
    static Items readOffers(const google::protobuf::RepeatedPtrField<proto::common::Item>& offers);

    struct Purchase {
        ItemPtr item;
        std::string shopType; ///< For analytics.
        Handler succeeded;
        Handler failed;
        Handler takeFromShelf = {}; ///< Before anybody hears of it.
    };
    /// By the command whose request names the offer.
    template <class Command>
    void buy(const Purchase& purchase) {
        typename Command::Request request;
        request.set_item_id(purchase.item->shopItemId);
        lockItems();
        ServerRequester::ask<Command>(request, {this, [this, purchase] { handleBought(purchase); }},
            whileAlive([this, purchase](int errorCode) {
                handleRefused(purchase);
                if (errorCode == Command::Errors::ITEM_NOT_FOUND)
                    handleOfferOver();
            }),
            {.expected = {Command::Errors::ITEM_NOT_FOUND}});
    }

private:
    void handleBought(const Purchase& purchase);
    void handleRefused(const Purchase& purchase);
    void handleOfferOver();
};

} // namespace game::managers
