#pragma once

namespace game::screens {

/// The ladder is drawn by layers: what is alike in all leagues together.
struct LadderLayers {
    static constexpr int DELIMITERS = -6;
    static constexpr int PLATES = -5;
    static constexpr int LINE = -2;
    static constexpr int BOSS_RANGE = -1;
    static constexpr int PROGRESS = 1;
    static constexpr int MARKS = 2;
    static constexpr int PLAYER = 3;
    static constexpr int NUMBERS = 4;
    static constexpr int REWARDS = 5;
    static constexpr int NAMES = 6;
    static constexpr int BUTTONS = 7;
    static constexpr int PLAYER_ROW = 10;
    static constexpr int PLAYER_ROW_TEXTS = 11;
};

/// Where the ladder's line stands, and how wide all leagues are.
struct LadderSizes {
    static constexpr double WIDTH = 1720;
    static constexpr double CENTER = WIDTH / 2;
};

} // namespace game::screens
