#pragma once

#include "corelib/ServerTime.h"
#include "game/data/SelectedRuneData.h"
#include "game/navigation/IScreen.h"

#include <optional>
#include <string>
#include <vector>

namespace game::data {
class EventData;
class ItemData;
} // namespace game::data
namespace game::managers {
class TimerChestData;
}
namespace proto::main::dictionaryData {
class Avatar;
}

namespace game::navigation {

/// For screens with tabs.
struct ScreenWithTabsParams : BaseScreenParams {
    explicit ScreenWithTabsParams(std::string tab = {}) : startingTabName(std::move(tab)) {}

    std::string startingTabName;
};

struct ShopScreenTabs {
    static constexpr const char* BANK = "bank";
    static constexpr const char* SUBSCRIPTIONS = "subscriptions";
    static constexpr const char* CHESTS = "chests";
    static constexpr const char* CONSUMABLES = "consumables";
    static constexpr const char* LOGIN_REWARDS = "loginRewards";
    static constexpr const char* SLOTS = "slots";
};

/// The shelves of the bank.
struct ShopBankTabs {
    static constexpr const char* MISC = "misc";
    static constexpr const char* CHESTS = "chests";
    static constexpr const char* RUBIES = "runies"; // As the server spells it.
};

struct ShopScreenParams : ScreenWithTabsParams {
    explicit ShopScreenParams(std::string tab, std::string bankTab = {})
        : ScreenWithTabsParams(std::move(tab)), bankTabName(std::move(bankTab)) {}

    std::string bankTabName;  ///< Within the bank.
    int wantedResourceId = 0; ///< Offers that bring it come first there.
};

/// An item of a shop that the player may buy.
struct BuyItemScreenParams : BaseScreenParams {
    explicit BuyItemScreenParams(std::shared_ptr<data::ItemData> item, bool ofTournament = false)
        : itemData(std::move(item)), isTournamentShop(ofTournament) {}

    std::shared_ptr<data::ItemData> itemData;
    bool isTournamentShop;
};

/// An offer that the player may buy, by its billing option.
struct PaymentOptionInfoScreenParams : BaseScreenParams {
    explicit PaymentOptionInfoScreenParams(int option, std::optional<corelib::CountdownData> timeLeft = {})
        : optionId(option), countdown(timeLeft) {}

    int optionId;
    std::optional<corelib::CountdownData> countdown; ///< None: it stays.
    bool comesByItself = false;
};

struct IntervalRewardOptionInfoScreenParams : BaseScreenParams {
    explicit IntervalRewardOptionInfoScreenParams(int option) : optionId(option) {}

    int optionId;
};

/// An announcement. Whoever shows it takes its rewards, and tells the events manager when it is gone.
struct BaseEventScreenParams : BaseScreenParams {
    explicit BaseEventScreenParams(std::shared_ptr<data::EventData> event) : eventData(std::move(event)) {}

    std::shared_ptr<data::EventData> eventData;
};

/// What a duel has changed, for the ladder to show.
struct RatingScreenParams : BaseScreenParams {
    explicit RatingScreenParams(int delta = 0, int topPlace = 0) : deltaRating(delta), lastTopPlace(topPlace) {}

    int deltaRating;
    int lastTopPlace; ///< Among the best, before.
};

/// A chest that is to be looked at.
struct ChestInfoScreenParams : BaseScreenParams {
    explicit ChestInfoScreenParams(std::shared_ptr<data::ItemData> chest) : itemData(std::move(chest)) {}

    std::shared_ptr<data::ItemData> itemData;
};

/// A chest that is to be opened.
struct OpenChestScreenParams : BaseScreenParams {
    explicit OpenChestScreenParams(
        std::shared_ptr<data::ItemData> chest, std::shared_ptr<const managers::TimerChestData> timerChest = nullptr)
        : itemData(std::move(chest)), timerChestData(std::move(timerChest)) {}

    std::shared_ptr<data::ItemData> itemData;
    std::shared_ptr<const managers::TimerChestData> timerChestData; ///< When it opens with time.
};

struct UpgradeSpellScreenParams : BaseScreenParams {
    enum Reason { WISHED, COMES_BY_ITSELF };

    explicit UpgradeSpellScreenParams(std::shared_ptr<data::ItemData> card, Reason why = WISHED)
        : itemData(std::move(card)), reason(why) {}

    std::shared_ptr<data::ItemData> itemData;
    Reason reason;
};

struct AvatarInfoScreenParams : BaseScreenParams {
    explicit AvatarInfoScreenParams(int cult, std::vector<int> newCards = {})
        : cultId(cult), newArtikulIds(std::move(newCards)) {}

    int cultId;
    std::vector<int> newArtikulIds; ///< Cards that the player never had before.
};

/// A rune that is to be looked at, put on, or made stronger.
struct RunesScreenParams : BaseScreenParams {
    explicit RunesScreenParams(data::SelectedRuneData rune) : selectedRuneData(std::move(rune)) {}

    data::SelectedRuneData selectedRuneData;
};

struct PetsScreenParams : BaseScreenParams {
    explicit PetsScreenParams(data::SelectedRuneData pet, int cult = 0)
        : selectedPetData(std::move(pet)), cultId(cult) {}

    data::SelectedRuneData selectedPetData;
    int cultId; ///< Who shall take it along; 0: the first who can.
};

/// A look of an avatar.
struct SkinsScreenParams : BaseScreenParams {
    using AvatarPtr = std::shared_ptr<const proto::main::dictionaryData::Avatar>;
    explicit SkinsScreenParams(AvatarPtr avatar) : selectedAvatar(std::move(avatar)) {}

    AvatarPtr selectedAvatar;
};

} // namespace game::navigation
