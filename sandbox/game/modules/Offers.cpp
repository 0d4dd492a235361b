#include "platform/formats/NumberText.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/offers.pb.h"
#include "proto/services.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace sandbox::game {

namespace {

namespace services = proto::services;
namespace records = proto::main::dictionaryData;
using Answer = proto::common::DefaultResponse;
using Kind = proto::common::reward::Id;

constexpr int PAYMENT_SUCCESS = 47; ///< An announcement's type.
constexpr int SUBSCRIPTION_BEGUN = 56;
constexpr int AVATAR_BOUGHT = 81;
constexpr int64_t OFFERED_FOR = 86'400'000;

/// Whoever takes one of a group does without the others.
void withdrawOffer(const proto::Dictionary& dictionary, Player& player, int optionId) {
    const auto groupOf = [&](int id) {
        const auto option = dictionary.paymentOptions.find(id);
        return option && option->has_group_id() ? option->group_id() : -1;
    };
    const int group = groupOf(optionId);
    std::erase_if(player.personalOffers, [&](const PersonalOffer& offer) {
        return offer.optionId == optionId || (group != -1 && groupOf(offer.optionId) == group);
    });
}

/// Hands over what an offer promises. False when there is no such offer.
bool handOver(GameServer& server, Player& player, Ledger& ledger, int optionId) {
    const auto dictionary = server.dictionary();
    if (const auto option = dictionary->paymentOptions.find(optionId)) {
        ledger.give(option->rewards());
        withdrawOffer(*dictionary, player, optionId);
        return true;
    }
    const auto subscription = dictionary->intervalRewardOptions.find(optionId);
    if (subscription)
        ledger.subscribe(subscription->item_id(), subscription->duration());
    return subscription != nullptr;
}

/// Once and for a time.
bool isForOnePlayer(const records::PaymentOption& option) {
    constexpr int OFFERED_ALONE = 3, OFFERED_AS_A_PICTURE = 4;
    return option.type_id() == OFFERED_ALONE || option.type_id() == OFFERED_AS_A_PICTURE;
}

bool isOffered(const Call& call, const records::PaymentOption& option) {
    if (!isForOnePlayer(option))
        return true;
    const auto& made = call.player.personalOffers;
    const auto offer = std::ranges::find(made, option.billing_option().option_id(), &PersonalOffer::optionId);
    return offer != made.end() && (offer->until == 0 || offer->until > call.server.wallMilliseconds());
}

int centsOf(const proto::Dictionary& dictionary, int optionId) {
    const auto option = dictionary.paymentOptions.find(optionId);
    const auto subscription = dictionary.intervalRewardOptions.find(optionId);
    const auto& prices =
        option ? option->billing_option().social_prices() : subscription->billing_option().social_prices();
    return prices.empty() ? 0 : prices[0].social_price();
}

/// At once, wherever the player is. The avatar's own window comes at home.
void celebrateAvatar(Call& call, int cardId) {
    const auto cult = call.server.dictionary()->cultsByArtikul.find(cardId);
    if (!cult)
        return;
    announce(call.server, call.player,
        {.typeId = AVATAR_BOUGHT,
            .numbers = {cult->cult_id()},
            .gifts = {{Kind::GIVE_AVATAR_SKIN, {cult->cult_id(), 0}}},
            .areGiftsTaken = true});
}

void buy(Call& call, const services::buyRewardOption::Request& request, Answer& answer) {
    const auto dictionary = call.server.dictionary();
    const auto option = dictionary->paymentOptions.find(request.option_id());
    const auto subscription = dictionary->intervalRewardOptions.find(request.option_id());
    const bool isForResources =
        (option && !option->price().empty()) || (subscription && !subscription->price().empty());
    if (!isForResources || (option && !isOffered(call, *option))) { // The rest costs money.
        answer.set_error_code(-1);
        return;
    }
    Ledger ledger(call.server, call.player);
    answer.set_error_code(ledger.charge(option ? option->price() : subscription->price()));
    if (answer.error_code() != 0)
        return;
    if (option && option->rewards(0).reward_id() == Kind::GIVE_ARTIKUL_UNBOUNDED)
        celebrateAvatar(call, option->rewards(0).params(0));
    handOver(call.server, call.player, ledger, request.option_id());
    if (option && isForOnePlayer(*option)) // What the shop always has is seen in the header.
        announce(call.server, call.player, {.typeId = PAYMENT_SUCCESS, .numbers = {request.option_id()}});
}

// --- Promo codes ---

struct PromoCode {
    const char* word;
    int errorCode; ///< 0: it brings something.
    std::vector<int> resources;
};

const std::vector<PromoCode>& promoCodes() {
    using Errors = services::activatePromoCode::Errors;
    static const std::vector<PromoCode> codes{{"WELCOME", 0, {500, 20}}, {"STARS", 0, {0, 50, 0, 0, 0, 0, 0, 0, 10}},
        {"OLD", Errors::PROMO_CODE_EXPIRED, {}}, {"GONE", Errors::ACTIVATIONS_NUM_EXCEEDED, {}},
        {"SLOWLY", Errors::REQUEST_RATE_TOO_HIGH, {}}, {"TOMORROW", Errors::DAILY_NUMBER_OF_ATTEMPTS_EXCEEDED, {}}};
    return codes;
}

void activatePromoCode(Call& call, const services::activatePromoCode::Request& request, Answer& answer) {
    using Errors = services::activatePromoCode::Errors;
    std::string word = request.promo_code();
    std::ranges::transform(word, word.begin(), [](char c) { return 'a' <= c && c <= 'z' ? char(c - 'a' + 'A') : c; });
    const auto code = std::ranges::find(promoCodes(), word, &PromoCode::word);
    auto& used = call.player.promoCodes;
    if (code == promoCodes().end())
        answer.set_error_code(Errors::NO_SUCH_PROMO_CODE);
    else if (std::ranges::find(used, word) != used.end())
        answer.set_error_code(Errors::ALREADY_ACTIVATED);
    else
        answer.set_error_code(code->errorCode);
    if (answer.error_code() != 0)
        return;
    used.push_back(word);
    Ledger ledger(call.server, call.player);
    ledger.give({Kind::RESOURCES, code->resources});
    ledger.give({Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED, {201, 2}});
}

// --- For one player alone ---

void offer(GameServer& server, Player& player, int optionId, int64_t until) {
    std::erase_if(player.personalOffers, [&](const auto& known) { return known.optionId == optionId; });
    player.personalOffers.push_back({optionId, until});
    server.tell(player.id, services::NewPersonalOptionEvent());
}

void tellPersonalOffers(Call& call, const NoRequest&, services::getPersonalOptions::Response& answer) {
    call.isAsking = true;
    const int64_t now = call.server.wallMilliseconds();
    std::erase_if(call.player.personalOffers,
        [now](const PersonalOffer& offer) { return offer.until != 0 && offer.until <= now; });
    for (const auto& offer : call.player.personalOffers) {
        auto& told = *answer.add_personal_options();
        told.set_option_id(offer.optionId);
        told.set_backtimer(offer.until == 0 ? -1 : call.server.secondsUntil(offer.until));
    }
}

} // namespace

void offerForLevel(GameServer& server, Player& player, int level) {
    struct Interest {
        int level;
        std::vector<int> optionIds;
    };
    static const std::vector<Interest> interests{{2, {41, 42, 43}}, {4, {45}}, {6, {46}}};
    // Who has just been beaten for the first time is not asked for money.
    if (player.triggers[Trigger::WINS] == 0 || server.options().isQuiet)
        return;
    for (const auto& [interested, optionIds] : interests)
        for (const int id : optionIds)
            if (interested == level)
                offer(server, player, id, server.wallMilliseconds() + OFFERED_FOR);
}

std::string acceptReceipt(GameServer& server, const std::map<std::string, std::string>& fields) {
    const auto text = [](const nlohmann::json& object, const char* name) {
        return object.is_object() ? object.value(name, std::string()) : std::string();
    };
    const auto read = [](const std::string& json) { return nlohmann::json::parse(json, nullptr, false); };
    if (!fields.contains("userId") || !fields.contains("receipt"))
        return "no receipt";
    const auto receipt = read(fields.at("receipt"));
    const auto order = read(text(receipt, "signedData"));
    const std::string orderId = text(order, "orderId");
    const int optionId = platform::parseInt(text(order, "productId"));
    Player* player = server.findPlayer(platform::parseInt(fields.at("userId")));
    if (!player || orderId.empty() || text(receipt, "signature") != "local")
        return "not of our store";
    if (std::ranges::any_of(server.players(),
            [&](const auto& each) { return std::ranges::count(each.second.paidOrders, orderId) > 0; }))
        return "success"; // The answer was lost. The goods were not.

    {
        Ledger ledger(server, *player);
        if (!handOver(server, *player, ledger, optionId))
            return "nothing of this name is sold";
        ledger.addToTrigger(Trigger::MONEY_SPENT, centsOf(*server.dictionary(), optionId) / 2);
    }
    player->paidOrders.push_back(orderId);
    server.save();
    services::BillingOptionBoughtEvent event;
    event.set_option_id(optionId);
    server.tell(player->id, event);
    if (const auto subscription = server.dictionary()->intervalRewardOptions.find(optionId))
        announce(server, *player, {.typeId = SUBSCRIPTION_BEGUN, .numbers = {subscription->item_id()}});
    else
        announce(server, *player, {.typeId = PAYMENT_SUCCESS, .numbers = {optionId}});
    return "success";
}

void registerOffers(GameServer& server) {
    server.on<services::buyRewardOption>(buy);
    server.on<services::activatePromoCode>(activatePromoCode);
    server.on<services::getActiveOptions>([](Call& call, const auto& request, auto& answer) {
        call.isAsking = true;
        for (const auto& option : call.server.dictionary()->paymentOptions.all())
            if (option->type_id() == request.type_id() && option->billing_option().is_active())
                answer.add_option_ids(option->billing_option().option_id());
    });
    server.on<services::getPersonalOptions>(tellPersonalOffers);
    server.on<services::getPaymentOptionRewards>([](Call& call, const auto& request, auto& answer) {
        const auto dictionary = call.server.dictionary();
        const auto subscription = dictionary->intervalRewardOptions.find(request.option_id());
        const auto daily = subscription ? dictionary->intervalRewards.find(subscription->item_id()) : nullptr;
        if (const auto option = dictionary->paymentOptions.find(request.option_id()))
            *answer.mutable_rewards() = option->rewards();
        else if (daily)
            *answer.mutable_rewards() = daily->rewards();
    });
    server.onOrder("offer", "41 to 46: it is offered to all who play, for a minute", [&server](const auto& optionId) {
        for (auto& [id, player] : server.players())
            offer(server, player, platform::parseInt(optionId), server.wallMilliseconds() + 60'000);
    });
}

} // namespace sandbox::game
