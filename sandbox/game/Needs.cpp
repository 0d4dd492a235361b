#include "sandbox/game/Needs.h"

#include "platform/Random.h"
#include "proto/Dictionary.h"
#include "proto/common.pb.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/progress.pb.h"
#include "sandbox/game/Artikuls.h"

#include <algorithm>

namespace sandbox::game {

namespace {

using platform::Random;
using proto::Amounts;
using proto::common::Resources;
using Kind = proto::common::reward::Id;
using Types = proto::items::ItemTypes;

constexpr int MOST_RUNES = 3;    ///< Alike: an avatar has no place for more.
constexpr int REFUND_COINS = 10; ///< More, and full chests would pay for the next ones.
constexpr int REFUND_PET_FOOD = 1;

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

} // namespace

bool Needs::isOfUse(int artikulId) const {
    return isWithinReach(artikulId) && refundFor({artikulId, 1}).empty();
}

bool Needs::isWithinReach(int artikulId) const {
    const auto cult = _dictionary.cultsByArtikul.find(artikulId);
    return !cult || std::ranges::any_of(_dictionary.ratingRanksList, [&](const auto& league) {
        return int(league->threshold()) <= _player.bestRating &&
               std::ranges::count(league->cult_ids(), cult->cult_id());
    });
}

std::vector<int> Needs::refundFor(const Copies& copies) const {
    const auto artikul = _dictionary.itemArtikuls.find(copies.artikulId);
    const Item* held = _player.findItem(copies.artikulId);
    std::vector<int> refund;
    if (!artikul || !held)
        return refund;
    if (isCard(*artikul)) {
        if (growthOf(*artikul, *held).missing == 0)
            Amounts::add(refund, Resources::COINS, REFUND_COINS * qualityOf(*artikul) * copies.count);
    } else if (artikul->type_id() == Types::ITEM_TYPE_PET) {
        if (held->count >= Amounts::at(artikul->art_skills(), proto::items::ArtSkills::AS_MAX_DURAB))
            Amounts::add(refund, Resources::PET_FOOD, REFUND_PET_FOOD * copies.count);
    } else if (artikul->type_id() == Types::ITEM_TYPE_RUNE && countOf(copies.artikulId) >= MOST_RUNES) {
        Amounts::add(refund, artikul->rune_breaking_resources());
    }
    return refund;
}

/// What the next leagues open comes early to who needs nothing else.
Needs::Copies Needs::mostNeededCard() const {
    for (const bool isInReach : {true, false}) {
        if (const int lacking = lackingCard(isInReach))
            return {lacking, 1};
        if (const Copies growing = growingCard(isInReach); growing.artikulId != 0)
            return growing;
    }
    return {};
}

std::vector<int> Needs::cards(int leastQuality) const {
    std::vector<int> cards;
    for (const auto& artikul : _dictionary.itemArtikuls.all())
        if (isCard(*artikul) && qualityOf(*artikul) >= leastQuality && isOfUse(artikul->artikul_id()))
            cards.push_back(artikul->artikul_id());
    return cards;
}

int Needs::lackingCard(bool isInReach) const {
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

bool Needs::isBroughtByLevel(int artikulId) const {
    return std::ranges::any_of(_dictionary.userLevels.all(), [&](const auto& level) {
        return int(level->level_id()) > _player.level && std::ranges::any_of(level->rewards(), [&](const auto& reward) {
            return reward.reward_id() == Kind::GIVE_ARTIKUL_QUANTITY_UNBOUNDED &&
                   Amounts::at(reward.params(), 1) == artikulId;
        });
    });
}

Needs::Copies Needs::growingCard(bool isInReach) const {
    int artikulId = 0;
    Growth least;
    for (const auto& card : _player.items) {
        const auto artikul = _dictionary.itemArtikuls.find(card.artikulId);
        if (!artikul || !isCard(*artikul) || isWithinReach(card.artikulId) != isInReach)
            continue;
        const Growth growth = growthOf(*artikul, card);
        if (growth.missing > 0 && (artikulId == 0 || growth < least)) {
            artikulId = card.artikulId;
            least = growth;
        }
    }
    return {artikulId, std::min(least.missing, MOST_COPIES)};
}

int Needs::countOf(int artikulId) const {
    return int(std::ranges::count(_player.items, artikulId, &Item::artikulId) +
               std::ranges::count(_player.wornItems, artikulId, [](const auto& worn) { return worn.item.artikulId; }));
}

} // namespace sandbox::game
