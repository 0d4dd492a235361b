#pragma once

#include <string>
#include <string_view>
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
    static constexpr std::string_view COINS = "coins";
    static constexpr std::string_view DIAMONDS = "diamonds";
    static constexpr std::string_view SHATTERS = "shatters";
    static constexpr std::string_view MARKS = "marks";
    static constexpr std::string_view ONYXES = "onyxes";
    static constexpr std::string_view PET_FOOD = "petFood";
    static constexpr std::string_view SNOWFLAKES = "snowflakes";
    static constexpr std::string_view RATING = "rating";
};

} // namespace game::ui
