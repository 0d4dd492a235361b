#include "sandbox/game/ChestContent.h"

#include "platform/Random.h"
#include "proto/Amounts.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "proto/items.pb.h"

#include <algorithm>
#include <map>
#include <set>

namespace sandbox::game {

namespace {

using platform::Random;
using proto::Amounts;
using proto::common::Resources;
using Kind = proto::common::reward::Id;
using Types = proto::items::ItemTypes;
using Artikul = proto::main::dictionaryData::ItemArtikul;

constexpr int MOST_COPIES = 4; // Of a common card at once.
constexpr int BEST_QUALITY = 4;
constexpr int REFUND_COINS = 10; // More, and full chests would pay for the next ones.
constexpr int REFUND_PET_FOOD = 1;
constexpr int MOST_RUNES = 3; // Alike: an avatar has no place for more.

bool isSpellCard(const Artikul& artikul) {
    return artikul.type_id() >= Types::ITEM_TYPE_WEAPON && artikul.type_id() <= Types::ITEM_TYPE_RELIC;
}

int qualityOf(const Artikul& artikul) {
    return Amounts::at(artikul.art_skills(), proto::items::ArtSkills::AS_QUALITY);
}

/// How far the copies of a card reach. Of two, the lesser one needs more of them.
struct Growth {
    bool isPossible = false; ///< To the next level at least.
    int missing = 0;         ///< For the first level that they don't reach; 0 when they reach all.

    auto operator<=>(const Growth&) const = default;
};

Growth growthOf(const Artikul& artikul, const Item& card) {
    int copies = card.count;
    bool isPossible = false;
    for (const auto& next : artikul.artikul_levels()) {
        if (next.level() <= card.level)
            continue;
        if (copies < next.requirement_count())
            return {isPossible, next.requirement_count() - copies};
        isPossible = true;
        copies -= next.requirement_count() - 1;
    }
    return {isPossible, 0};
}

proto::common::RefundedReward rewardOf(int kind, const std::vector<int>& params) {
    proto::common::RefundedReward reward;
    reward.mutable_reward()->set_reward_id(kind);
    reward.mutable_reward()->mutable_params()->Add(params.begin(), params.end());
    return reward;
}

} // namespace

ChestContent::Rewards ChestContent::open(const Container& container) {
    if (container.roll_rewards_size() > 0) {
        addRolled(container);
    } else {
        addResources(container);
        if (Random::below(2) == 0)
            addCard(1, Types::ITEM_TYPE_ELIXIR); // On top of the cards that are promised.
        addCards(container);
    }
    for (auto& reward : _rewards)
        refundIfUseless(reward);
    return _rewards;
}

void ChestContent::addResources(const Container& container) {
    std::vector<int> amounts;
    for (int id = 1; id <= container.resourses_to_size(); ++id) {
        const int least = Amounts::at(container.resourses_from(), id);
        amounts.push_back(least + Random::below(container.resourses_to(id - 1) - least + 1));
    }
    if (!amounts.empty())
        _rewards.push_back(rewardOf(Kind::RESOURCES, amounts));
}

int ChestContent::addNeededCard() {
    const auto opened = _player.triggers.find(Trigger::CHESTS_OPENED_TODAY);
    if (opened != _player.triggers.end() && opened->second > 0)
        return 0;
    const auto [artikulId, count] = findNeededCard();
    if (artikulId == 0)
        return 0;
    _rewards.push_back(rewardOf(Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED, {artikulId, count}));
    return 1;
}

/// What the next leagues open comes early to who needs nothing else.
std::pair<int, int> ChestContent::findNeededCard() const {
    for (const bool isInReach : {true, false}) {
        if (const int lacking = findLackingCard(isInReach))
            return {lacking, 1};
        if (const auto growing = findCardToUpgrade(isInReach); growing.first != 0)
            return growing;
    }
    return {0, 0};
}

/// Of the avatar that is nearest to being his.
int ChestContent::findLackingCard(bool isInReach) const {
    std::vector<int> fewest;
    for (const auto& cult : _dictionary.cults.all()) {
        std::vector<int> lacking;
        if (const auto group = _dictionary.artikulGroups.find(cult->artikul_group_id()))
            std::ranges::copy_if(group->artikul_ids(), std::back_inserter(lacking),
                [&](int id) { return isWithinReach(id) == isInReach && !_player.findItem(id); });
        if (!lacking.empty() && (fewest.empty() || lacking.size() < fewest.size()))
            fewest = lacking;
    }
    // What the levels bring would only come twice.
    const auto others = std::ranges::partition(fewest, [this](int id) { return !isBroughtByLevel(id); });
    if (others.begin() != fewest.begin())
        fewest.erase(others.begin(), others.end());
    return fewest.empty() ? 0 : fewest[size_t(Random::below(int(fewest.size())))];
}

bool ChestContent::isBroughtByLevel(int artikulId) const {
    return std::ranges::any_of(_dictionary.userLevels.all(), [&](const auto& level) {
        return int(level->level_id()) > _player.level && std::ranges::any_of(level->rewards(), [&](const auto& reward) {
            return reward.reward_id() == Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED &&
                   Amounts::at(reward.params(), 1) == artikulId;
        });
    });
}

/// The one that lacks the fewest copies, and as many of them as a chest may hold.
std::pair<int, int> ChestContent::findCardToUpgrade(bool isInReach) const {
    int artikulId = 0;
    Growth least;
    for (const auto& card : _player.items) {
        const auto artikul = _dictionary.itemArtikuls.find(card.artikulId);
        if (!artikul || !isSpellCard(*artikul) || isWithinReach(card.artikulId) != isInReach)
            continue;
        const Growth growth = growthOf(*artikul, card);
        if (growth.missing > 0 && (artikulId == 0 || growth < least)) {
            artikulId = card.artikulId;
            least = growth;
        }
    }
    return {artikulId, std::min(least.missing, MOST_COPIES)};
}

void ChestContent::addRolled(const Container& container) {
    const auto probabilityOf = [this](const auto& each) { return isUseless(each.reward()) ? 0 : each.prob(); };
    int total = 0;
    for (const auto& each : container.roll_rewards())
        total += probabilityOf(each);
    for (int i = addNeededCard(); i < container.maximum_items() && total > 0; ++i) {
        int left = Random::below(total);
        for (const auto& each : container.roll_rewards())
            if ((left -= probabilityOf(each)) < 0) {
                const auto& params = each.reward().params();
                _rewards.push_back(rewardOf(each.reward().reward_id(), {params.begin(), params.end()}));
                break;
            }
    }
}

void ChestContent::addCards(const Container& container) {
    int left = container.maximum_items() - addNeededCard();
    for (int quality = container.quality_guarantee_size(); quality > 0; --quality)
        for (int i = 0; i < container.quality_guarantee(quality - 1) && left > 0; ++i, --left)
            addCard(quality);
    for (; left > 0; --left)
        addCard(1);
}

/// Also a rune or a pet, unless a type is wanted. Potions come only when they are. Who can use
/// nothing of this quality any more finds the next better one, or at last a lower one, or his chests
/// would hold coins alone.
void ChestContent::addCard(int quality, int typeId) {
    constexpr int USELESS = 2 * BEST_QUALITY;
    std::map<int, std::vector<const Artikul*>> possible; // The first of them are the best.
    for (const auto& artikul : _dictionary.itemArtikuls.all()) {
        const int id = artikul->artikul_id();
        const bool isIn = std::ranges::any_of(
            _rewards, [id](const auto& each) { return Amounts::at(each.reward().params(), 1) == id; });
        const bool isOfType =
            typeId != 0 ? artikul->type_id() == typeId : artikul->type_id() != Types::ITEM_TYPE_ELIXIR;
        if (!isOfType || qualityOf(*artikul) < 1 || artikul->has_container() || isIn || !isWithinReach(id))
            continue;
        const int more = qualityOf(*artikul) - quality;
        if (const bool isUseful = isOfUse(id); more == 0 || (isUseful && typeId == 0))
            possible[!isUseful ? USELESS : more >= 0 ? more : BEST_QUALITY - more].push_back(artikul.get());
    }
    if (possible.empty())
        return;
    const auto& best = possible.begin()->second;
    const Artikul& card = *best[size_t(Random::below(int(best.size())))];
    const int count = isSpellCard(card) ? 1 + Random::below(MOST_COPIES / qualityOf(card)) : 1;
    _rewards.push_back(rewardOf(Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED, {card.artikul_id(), count}));
}

int ChestContent::countOf(int artikulId) const {
    return int(std::ranges::count(_player.items, artikulId, &Item::artikulId) +
               std::ranges::count(_player.wornItems, artikulId, [](const auto& worn) { return worn.item.artikulId; }));
}

bool ChestContent::isWithinReach(int artikulId) const {
    const auto cult = _dictionary.cultsByArtikul.find(artikulId);
    return !cult || std::ranges::any_of(_dictionary.ratingRanksList, [&](const auto& league) {
        return int(league->threshold()) <= _player.bestRating &&
               std::ranges::count(league->cult_ids(), cult->cult_id());
    });
}

bool ChestContent::isOfUse(int artikulId) const {
    return isWithinReach(artikulId) &&
           !isUseless(rewardOf(Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED, {artikulId, 1}).reward());
}

bool ChestContent::isUseless(const proto::common::Reward& reward) const {
    proto::common::RefundedReward refunded;
    *refunded.mutable_reward() = reward;
    refundIfUseless(refunded);
    return refunded.refund_size() > 0;
}

void ChestContent::refundIfUseless(proto::common::RefundedReward& reward) const {
    if (reward.reward().reward_id() != Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED)
        return;
    const auto artikul = _dictionary.itemArtikuls.find(reward.reward().params(0));
    const Item* held = _player.findItem(reward.reward().params(0));
    if (!artikul || !held)
        return;
    const int count = reward.reward().params(1);
    std::vector<int> refund(Resources::PET_FOOD);
    if (isSpellCard(*artikul) && growthOf(*artikul, *held).missing == 0)
        refund[Resources::COINS - 1] = REFUND_COINS * qualityOf(*artikul) * count;
    else if (artikul->type_id() == Types::ITEM_TYPE_PET &&
             held->count >= Amounts::at(artikul->art_skills(), proto::items::ArtSkills::AS_MAX_DURAB))
        refund[Resources::PET_FOOD - 1] = REFUND_PET_FOOD * count;
    else if (artikul->type_id() == Types::ITEM_TYPE_RUNE && countOf(artikul->artikul_id()) >= MOST_RUNES)
        Amounts::add(refund, artikul->rune_breaking_resources());
    else
        return;
    reward.mutable_refund()->Add(refund.begin(), refund.end());
    reward.set_quantity(count);
}

} // namespace sandbox::game
