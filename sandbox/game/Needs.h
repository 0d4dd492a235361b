#pragma once

#include "sandbox/game/Player.h"

#include <vector>

namespace proto {
struct Dictionary;
}

namespace sandbox::game {

/// What a player can still use: cards that grow, runes and pets that have a place. Chests and shops look here before
/// they bring him something.
class Needs {
public:
    static constexpr int MOST_COPIES = 4; ///< Of a card that a chest brings at once.

    struct Copies {
        int artikulId = 0;
        int count = 0;
    };

    Needs(const proto::Dictionary& dictionary, const Player& player) : _dictionary(dictionary), _player(player) {}

    /// Whether more of it is of use, and his league is there already.
    bool isOfUse(int artikulId) const;
    /// Leagues open avatars: the cards of others come later.
    bool isWithinReach(int artikulId) const;
    /// The resources that he gets instead of what is of no use to him; nothing when it is.
    std::vector<int> refundFor(const Copies& copies) const;
    /// What would help him most, and as many of it as a chest may hold; no artikul when he has all cards.
    Copies mostNeededCard() const;
    /// All cards of use, from this quality on.
    std::vector<int> cards(int leastQuality = 1) const;

private:
    int lackingCard(bool isInReach) const;      ///< Of the avatar that is nearest to being his; 0 when he has all.
    bool isBroughtByLevel(int artikulId) const; ///< By one that is still to come.
    Copies growingCard(bool isInReach) const;   ///< The one that lacks the fewest copies.
    int countOf(int artikulId) const;           ///< Pieces that he has, worn ones too.

    const proto::Dictionary& _dictionary;
    const Player& _player;
};

} // namespace sandbox::game
