#include "platform/formats/NumberText.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/events.pb.h"
#include "proto/events.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"

#include <algorithm>

namespace sandbox::game {

namespace {

namespace events = proto::events;
using Answer = proto::common::DefaultResponse;
using Kind = proto::common::reward::Id;

constexpr int64_t KEPT_MILLISECONDS = 7 * 86'400'000LL;
constexpr int REWARDS_TAKEN = 4;
constexpr int REWARDED_VIDEO = 60; ///< The announcement's type.

Ledger::Rewards rewardsOf(const Announcement& announcement) {
    Ledger::Rewards rewards;
    for (const auto& gift : announcement.gifts) {
        auto& reward = *rewards.Add();
        reward.set_reward_id(gift.kind);
        reward.mutable_params()->Add(gift.params.begin(), gift.params.end());
    }
    return rewards;
}

void fill(
    const GameServer& server, const Announcement& announcement, events::getUserEvents::response::UserEvent& event) {
    event.set_event_num(announcement.number);
    event.set_event_ts(int(announcement.happenedAt / 1'000));
    event.set_event_id(announcement.typeId);
    event.mutable_int_params()->Add(announcement.numbers.begin(), announcement.numbers.end());
    event.mutable_str_params()->Add(announcement.words.begin(), announcement.words.end());
    *event.mutable_rewards() = rewardsOf(announcement);
    event.set_flags(announcement.areGiftsTaken ? REWARDS_TAKEN : 0);
    event.set_expiration_backtimer(
        int((announcement.happenedAt + KEPT_MILLISECONDS - server.wallMilliseconds()) / 1'000));
}

/// Null when there is none.
Announcement* find(Player& player, int number) {
    const auto found = std::ranges::find(player.announcements, number, &Announcement::number);
    return found == player.announcements.end() ? nullptr : &*found;
}

void giveRewards(Call& call, const events::getEventReward::Request& request, Answer& answer) {
    using Errors = events::readEvent::Errors;
    Announcement* announcement = find(call.player, request.event_num());
    if (!announcement || announcement->areGiftsTaken) {
        answer.set_error_code(announcement ? Errors::REWARD_ALREADY_TAKEN : Errors::EVENT_NOT_FOUND);
        return;
    }
    answer.set_error_code(0);
    announcement->areGiftsTaken = true;
    Ledger ledger(call.server, call.player);
    for (const auto& gift : std::vector(announcement->gifts)) // It may bring the next announcement.
        ledger.give(gift);
}

void read(Call& call, const events::readEvent::Request& request, Answer& answer) {
    using Errors = events::readEvent::Errors;
    const Announcement* announcement = find(call.player, request.event_num());
    const bool isExpired = announcement && !announcement->areGiftsTaken && // He has them: it is not too late.
                           announcement->happenedAt + KEPT_MILLISECONDS < call.server.wallMilliseconds();
    answer.set_error_code(!announcement ? int(Errors::EVENT_NOT_FOUND) : isExpired ? int(Errors::EVENT_EXPIRED) : 0);
    std::erase_if(call.player.announcements, [&](const auto& each) { return each.number == request.event_num(); });
}

/// Something of each kind that a type can speak of.
std::vector<int> exampleOf(const proto::main::dictionaryData::EventType& type) {
    static const std::map<int, std::vector<int>> EXAMPLES{{1, {5}}, {4, {11}}, {7, {501}}, {8, {1, 1}}, {10, {2}},
        {25, {100, 5, 0, 0, 0}}, {28, {43'000}}, {35, {21}}, {36, {12}}, {37, {1}}, {38, {4}}, {39, {3}}, {40, {0}},
        {41, {46}}, {42, {1}}};
    std::vector<int> numbers;
    for (const int tag : type.tag_sequence())
        if (const auto example = EXAMPLES.find(tag); example != EXAMPLES.end())
            numbers.insert(numbers.end(), example->second.begin(), example->second.end());
    return numbers;
}

void announceExample(GameServer& server, Player& player, const proto::main::dictionaryData::EventType& type) {
    announce(
        server, player, {.typeId = type.event_id(), .numbers = exampleOf(type), .gifts = {{Kind::RESOURCES, {100}}}});
}

} // namespace

void announce(GameServer& server, Player& player, Announcement announcement, const Ledger::Rewards& rewards) {
    auto& all = player.announcements;
    announcement.number = player.lastAnnouncement = player.lastAnnouncement + 1;
    announcement.happenedAt = server.wallMilliseconds();
    for (const auto& reward : rewards)
        announcement.gifts.push_back({reward.reward_id(), {reward.params().begin(), reward.params().end()}});
    all.push_back(std::move(announcement));
    server.tell(player.id, events::NewEventEvent());
}

void rewardVideo(GameServer& server, const std::map<std::string, std::string>& fields) {
    static const std::map<std::string, Gift> GIFTS{{"main", {Kind::RESOURCES, {0, 1}}},
        {"slots", {Kind::GIVE_SLOT_MACHINE_TICKETS, {1}}}, {"chest", {Kind::UNLOCKABLE_CONTAINER_ADVANCED, {30}}}};
    if (!fields.contains("user") || !fields.contains("place"))
        return;
    Player* player = server.findPlayer(platform::parseInt(fields.at("user")));
    const auto gift = GIFTS.find(fields.at("place"));
    if (!player || gift == GIFTS.end())
        return;
    announce(server, *player, {.typeId = REWARDED_VIDEO, .words = {"{}"}, .gifts = {gift->second}});
    server.save();
}

void registerEvents(GameServer& server) {
    // What a running session knows already it is not told again.
    const auto told = std::make_shared<std::map<int, int>>();
    server.on<events::getUserEvents>([told](Call& call, const auto& request, auto& answer) {
        int& last = (*told)[call.player.id];
        if (request.full_list())
            last = 0;
        for (const auto& announcement : call.player.announcements)
            if (announcement.number > last)
                fill(call.server, announcement, *answer.add_events());
        last = call.player.lastAnnouncement;
    });
    server.on<events::getEventReward>(giveRewards);
    server.on<events::readEvent>(read);
    server.onOrder("announce", "TYPE: all who play are told of such an event; all: of one of each type",
        [&server](const std::string& wish) {
            for (const auto& type : server.dictionary()->eventTypes.all())
                for (auto& [id, player] : server.players())
                    if (wish == "all" || platform::parseInt(wish) == type->event_id())
                        announceExample(server, player, *type);
        });
}

} // namespace sandbox::game
