#pragma once

#include <array>

namespace game::data {

/// Where the player can watch a video for a reward; the server and the store's counts know them by these names.
struct VideoAdPlaces {
    static constexpr const char* MAIN = "main";
    static constexpr const char* SLOTS = "slots";
    static constexpr const char* CHEST = "chest";
    static constexpr std::array PLACES_LIST{MAIN, SLOTS, CHEST};
};

} // namespace game::data
