#pragma once

#include "proto/common.pb.h"
#include "sandbox/game/Player.h"

#include <vector>

namespace proto {
struct Dictionary;
}
namespace proto::main::dictionaryData {
class ItemArtikul;
class itemArtikul_Container;
} // namespace proto::main::dictionaryData

namespace sandbox::game {

/// What comes out of a chest when a player opens it: as its record promises, else by chance.
class ChestContent {
public:
    using Container = proto::main::dictionaryData::itemArtikul_Container;
    using Rewards = std::vector<proto::common::RefundedReward>;

    ChestContent(const proto::Dictionary& dictionary, const Player& player)
        : _dictionary(dictionary), _player(player) {}

    Rewards open(const Container& container);
    /// Whether the player can get and use more of it.
    bool isOfUse(int artikulId) const;

private:
    void addResources(const Container& container);
    /// The first chest of a day holds the card that the player needs most. Says how many it has added.
    int addNeededCard();
    /// And how many of it; 0 when nobody needs any card any more.
    std::pair<int, int> findNeededCard() const;
    int findLackingCard(bool isInReach) const;                   ///< 0 when he has all of them.
    bool isBroughtByLevel(int artikulId) const;                  ///< By one that is still to come.
    std::pair<int, int> findCardToUpgrade(bool isInReach) const; ///< And how many of it.
    void addRolled(const Container& container);
    void addCards(const Container& container);
    void addCard(int quality, int typeId = 0);
    /// Leagues open avatars: the cards of others come later.
    bool isWithinReach(int artikulId) const;
    int countOf(int artikulId) const; ///< Pieces that the player has.
    bool isUseless(const proto::common::Reward& reward) const;
    /// Turned into resources when the player has no use for it any more.
    void refundIfUseless(proto::common::RefundedReward& reward) const;

    const proto::Dictionary& _dictionary;
    const Player& _player;
    Rewards _rewards;
};

} // namespace sandbox::game
