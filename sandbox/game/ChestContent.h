#pragma once

#include "proto/common.pb.h"
#include "sandbox/game/Needs.h"

#include <vector>

namespace proto::main::dictionaryData {
class itemArtikul_Container;
}

namespace sandbox::game {

/// What comes out of a chest when a player opens it: as its record promises, else by chance.
class ChestContent {
public:
    using Container = proto::main::dictionaryData::itemArtikul_Container;
    using Rewards = std::vector<proto::common::RefundedReward>;

    ChestContent(const proto::Dictionary& dictionary, const Player& player)
        : _dictionary(dictionary), _player(player), _needs(dictionary, player) {}

    Rewards open(const Container& container);

private:
    void addResources(const Container& container);
    void addPotion();
    /// The first chest of a day holds the card that the player needs most. Says how many it has added.
    int addNeededCard();
    void addRolled(const Container& container);
    void addThings(const Container& container);
    /// A card, a rune or a pet.
    void addThing(int quality);
    void add(const Needs::Copies& copies);
    bool holds(int artikulId) const;

    const proto::Dictionary& _dictionary;
    const Player& _player;
    Needs _needs;
    Rewards _rewards;
};

} // namespace sandbox::game
