#pragma once

#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "game/managers/PersonalOptionData.h"
#include "game/navigation/Turn.h"

#include <array>
#include <set>
#include <string>
#include <vector>

namespace corelib {
class Properties;
}
namespace proto::common {
class Reward;
}
namespace proto::main::dictionaryData {
class BillingOption;
class IntervalRewardOption;
class PaymentOption;
} // namespace proto::main::dictionaryData
namespace proto::services {
class BillingOptionBoughtEvent;
class getPersonalOptions_Response;
class getPersonalOptions_response_PersonalOption;
} // namespace proto::services

namespace game::managers {

/// The desk for paid offers. Which of them the player may see is the server's decision, and so is what a purchase
/// brings: it comes with the items and the balance.
///
/// What costs a resource is bought on the server. What costs money is paid where the game runs: there is a variant for
/// each place, and this one leaves it to the platform's own dialogue.
class BillingManager : public GameManager {
public:
    // The first two with the option's id, when the server has announced it.
    static constexpr std::string_view PAYMENT_OPTION_BOUGHT = "paymentBought";
    static constexpr std::string_view INTERVAL_REWARD_OPTION_BOUGHT = "intervalRewardBought";
    static constexpr std::string_view RESOURCE_REWARD_OPTION_BOUGHT = "resourceRewardBought";
    static constexpr std::string_view PERSONAL_OPTIONS_CHANGED = "personalOptionsChanged";
    /// The platform's store has told what it asks for.
    static constexpr std::string_view STORE_PRICES_CHANGED = "storePricesChanged";

    using BillingOption = proto::main::dictionaryData::BillingOption;
    using PaymentOptionPtr = std::shared_ptr<const proto::main::dictionaryData::PaymentOption>;
    using IntervalOptionPtr = std::shared_ptr<const proto::main::dictionaryData::IntervalRewardOption>;
    using OptionIds = std::vector<int>;

    static BillingManager& getInstance() { return *instance(); }
    /// The variant for this place: before the first session. Like all managers it lives as long as the process.
    static void setInstance(std::shared_ptr<BillingManager> variant) { instance() = std::move(variant); }

    void activate() override;

    // --- What is offered ---
    void getActiveOptions(int optionType, platform::Callback<void(const OptionIds&)> handler = {});
    void requestGetPaymentOptionRewards(
        int optionId, platform::Callback<void(const std::vector<proto::common::Reward>&)> callback);
    /// In the order in which they are shown.
    static std::vector<PaymentOptionPtr> getPaymentOptionsForResource(const OptionIds& activeOptionIds, int resourceId);
    /// The one that gives just enough, else the last one; the first one for any amount. Null when there is none.
    static PaymentOptionPtr getMinimalPaymentOptionForResource(
        const OptionIds& activeOptionIds, int resourceId, int amount = 0);
    void getActiveMinimalPaymentOptionForResource(
        platform::Callback<void(const PaymentOptionPtr&)> handler, int resourceId, int amount = 0);
    /// Of what costs money.
    virtual std::string getPriceStringForOption(int optionId) const;
    static int getSocialPriceForOption(int optionId);

    // --- What the player has not looked at yet ---
    ManagerChangesIndicator& newBankRubiesOptionIndicator() { return *_newOptions[RUBIES].indicator; }
    ManagerChangesIndicator& newBankChestsOptionIndicator() { return *_newOptions[CHESTS].indicator; }
    ManagerChangesIndicator& newBankMiscOptionIndicator() { return *_newOptions[MISC].indicator; }
    bool isOptionSeen(int optionId) const { return _seenOptionIds.contains(optionId); }
    void setOptionSeen(int optionId);
    void saveSeenOptions() const;
    void clearSeenOptions() { _seenOptionIds.clear(); }

    // --- Buying ---
    /// `isToConfirm`: on a screen that tells all about the offer, and buys it.
    void buyPaymentOption(const PaymentOptionPtr& option, bool isToConfirm);
    void buyIntervalRewardOption(const IntervalOptionPtr& option, bool isToConfirm);
    /// For a resource. Calls whatever comes of it.
    void requestBuyRewardOption(int optionId, Handler callback = {});
    /// For money. The server announces what was bought.
    void drawMoneyReal(const BillingOption& option);
    void requestActivatePromoCode(
        const std::string& promoCode, Handler succeeded, platform::Callback<void(int errorCode)> failed);

    // --- For this player alone ---
    const std::vector<PersonalOptionData>& personalOptions() const { return _personalOptions; }
    const std::vector<PersonalOptionGroupData>& personalOptionGroupsData() const { return _personalOptionGroupsData; }
    /// Null when none of its offers is there.
    const PersonalOptionGroupData* getPersonalOptionGroup(int groupId) const;
    void updatePersonalOptions();
    void refresh() override { updatePersonalOptions(); }
    /// The one that is new comes before the player when it is its turn. Nothing happens without one.
    void announceNewPersonalOption();

    // --- Analytics ---
    virtual corelib::Properties getPropertiesForLogging() const;
    double retrievePlatformPriceForLogging(const BillingOption& option) const;
    /// Of what "option_id" and "price" in them say.
    void logRevenueByProperties(const corelib::Properties& properties);

protected:
    using PersonalOption = proto::services::getPersonalOptions_response_PersonalOption;

    BillingManager() = default;
    void initInstance() override;
    void handleInit() override;
    void handleDeinit() override;

    virtual void showPaymentDialog(const BillingOption& option);
    virtual double formatSocialPriceForCurrentPlatform(int socialPrice) const { return socialPrice; }
    virtual void logRevenue(int optionId, double price, corelib::Properties properties);
    /// An offer that nobody could buy is none.
    virtual bool canOffer(int /*optionId*/) { return true; }

private:
    enum Tab { RUBIES, CHESTS, MISC, TABS };
    struct NewOptions {
        std::set<int> ids;
        std::shared_ptr<ManagerChangesIndicator> indicator = platform::create<ManagerChangesIndicator>();
    };

    static std::shared_ptr<BillingManager>& instance();
    static Tab tabOf(int optionType);

    template <class OptionPtr>
    void buy(const OptionPtr& option);
    void requestBankOptions();
    void handleActiveOptions(int optionType, const OptionIds& optionIds);
    void handleOptionBought(const proto::services::BillingOptionBoughtEvent& event);
    bool isKnown(int optionId);

    void handlePersonalOptions(const proto::services::getPersonalOptions_Response& answer);
    std::vector<PersonalOptionData> readPersonalOptions(const proto::services::getPersonalOptions_Response& answer);
    void setPersonalOptions(std::vector<PersonalOptionData> options);
    void handlePersonalOptionEnded();
    void findNewPersonalOption(const std::vector<PersonalOptionData>& known);
    void showNewPersonalOption(const navigation::Turn& turn);

    bool executeOptionsCommand(const std::vector<std::string>& words);
    bool executeOptionCommand(const std::vector<std::string>& words);

    std::set<int> _seenOptionIds;
    std::set<int> _unknownOptionIds; ///< Told to the log.
    std::array<NewOptions, TABS> _newOptions;

    std::vector<PersonalOptionData> _personalOptions;
    std::vector<PersonalOptionGroupData> _personalOptionGroupsData;
    std::optional<PersonalOptionData> _newPersonalOption; ///< To be shown when it is its turn.
    bool _arePersonalOptionsUpdating = false;
};

} // namespace game::managers
