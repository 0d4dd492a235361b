#pragma once

namespace proto {
struct Dictionary;
}
namespace proto::common {
class Item;
}

namespace sandbox::game {

struct Call;
struct Player;

/// Something on a shelf, and what it costs.
struct Ware {
    int artikulId;
    int count;
    int resourceId;
    int price;

    /// As the client is told of it.
    void show(const proto::Dictionary& dictionary, const Player& player, int offerId, proto::common::Item& item) const;
    /// Answers 0, or the code that says what is lacking.
    int sellIn(Call& call) const;
};

} // namespace sandbox::game
