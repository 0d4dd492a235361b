#pragma once

#include <string>
#include <vector>

namespace game::ui {

/// Which bar a screen wants above itself.
struct HeaderData {
    bool needShowHeader = false;
    std::vector<std::string> counterTypes = {}; ///< From left to right, by `HeaderCounterTypes`.
    bool needBackButton = false;                ///< Without it, Back and Escape do nothing here either.
    bool needHeaderBg = false;
    std::string title = {}; ///< As it stands; else `titleKey` counts.
    std::string titleKey = {};
};

struct HeaderCounterTypes {
    static constexpr const char* COINS = "coins";
    static constexpr const char* DIAMONDS = "diamonds";
    static constexpr const char* SHATTERS = "shatters";
    static constexpr const char* MARKS = "marks";
    static constexpr const char* ONYXES = "onyxes";
    static constexpr const char* PET_FOOD = "petFood";
    static constexpr const char* SNOWFLAKES = "snowflakes";
    static constexpr const char* RATING = "rating";
};

} // namespace game::ui
