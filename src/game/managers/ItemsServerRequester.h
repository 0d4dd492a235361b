#pragma once

#include "corelib/Properties.h"
#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "game/data/ItemData.h"

#include <vector>

namespace proto::common {
class RefundedReward;
class Reward;
} // namespace proto::common

namespace game::managers {

/// What the player does with his items: the half of the items manager that asks the server. Nothing changes with an
/// answer; the events that follow it bring the changes. Refusals are told to the player here, then to the caller.
class ItemsServerRequester : public GameManager {
public:
    using ItemPtr = std::shared_ptr<data::ItemData>;
    using ResourcesData = core::ResourcesData;

    static constexpr std::string_view CONTAINERS_ENABLED_CHANGED = "containersEnabledChanged";
    /// False while a command about items waits for its answer: what avatars wear takes no touches then.
    bool containersEnabled() const { return _areContainersEnabled; }
    void setEnabledCurrentContainers(bool isEnabled);

    // Prices are what the player was shown; the server knows its own.
    void upgradeItem(const ItemPtr& item, Handler failed, const ResourcesData& price);

    void moveToWaist(int artifactId, int slotId, Handler failed);
    void moveToBag(const ItemPtr& item, Handler failed);

    // Runes and pets alike. An avatar is told by its cult.
    void equipRune(const ItemPtr& item, int cultId, Handler succeeded, Handler failed);
    void unequipRune(const ItemPtr& item, Handler succeeded, Handler failed);
    void destroyRune(const ItemPtr& item, bool isEquipped, Handler succeeded = {}, Handler failed = {});

    using UpgradeHandler = platform::Callback<void(bool isUpgraded, bool isBroken)>;
    /// Without a guarantee it may fail, or break the rune.
    void upgradeRune(
        const ItemPtr& item, const ResourcesData& price, bool isGuaranteed, UpgradeHandler succeeded, Handler failed);
    void feedPet(const ItemPtr& item, const ResourcesData& price, Handler succeeded, Handler failed);

    using Contents = std::vector<proto::common::Reward>;
    void getContainerInfo(const ItemPtr& item, platform::Callback<void(const Contents&)> succeeded);
    void getRewardsByArtikul(int artikulId, platform::Callback<void(const Contents&)> succeeded, Handler failed);
    using Rewards = std::vector<proto::common::RefundedReward>;
    void requestOpenContainer(const ItemPtr& item, platform::Callback<void(const Rewards&)> succeeded, Handler failed);

    /// The same value in resources that the player may have.
    void getConvertedPrice(const ResourcesData& price, platform::Callback<void(const ResourcesData&)> callback);

protected:
    void handleDeinit() override;
    void buyBeltSlot(Handler succeeded);
    static void log(const char* name, const corelib::Properties& properties);

private:
    template <class Command, class Succeeded>
    void send(const proto::RequestOf<Command>& request, Succeeded succeeded, ServerRequester::Refused refused,
        core::AskOptions options = {});

    bool _areContainersEnabled = true;
};

} // namespace game::managers
