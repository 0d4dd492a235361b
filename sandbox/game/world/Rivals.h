#pragma once

#include <cstdint>
#include <optional>
#include <random>
#include <string>
#include <vector>

namespace sandbox::game {

/// Somebody who plays here too and is never met.
struct Rival {
    int id;
    std::string nick;
    int skill; ///< The rating to which he belongs.
    int rating;
    int eagerness; ///< So often he wins in a day.
};

/// The others: one of them ends a duel each second, so that places change while one looks.
class Rivals {
public:
    Rivals();

    /// Lets them play until now, also what nobody saw.
    void playUntil(int64_t now);

    std::vector<Rival>& all() { return _rivals; }
    const Rival* find(int id) const;

private:
    void playDuel(Rival& rival);

    std::vector<Rival> _rivals;
    std::optional<int64_t> _playedUntil;
    std::mt19937 _random; ///< With the same seed each time: so is the world.
};

} // namespace sandbox::game
