#include "platform/PlayingFinger.h"

#include "platform/Loop.h"
#include "platform/Window.h"

#include <gtest/gtest.h>

using namespace platform;

namespace {

struct Step {
    int milliseconds; ///< Since the one before.
    std::string_view type;
    int finger;
    double place;
};

std::string playing(const std::vector<Step>& steps) {
    Loop loop{std::make_shared<ManualClock>()};
    std::string heard;
    PlayingFinger finger([&](std::string_view type, double x, double) {
        type.remove_prefix(std::string_view("pointer").size());
        heard += std::string(type) + " " + std::to_string(int(x * 100)) + ", ";
    });
    for (const auto& step : steps) {
        loop.advance(step.milliseconds);
        finger.handle(step.type, step.finger, step.place, 0.5);
    }
    return heard;
}

} // namespace

TEST(PlayingFinger, isTheOneThatMeansSomething) {
    constexpr auto DOWN = PointerEvent::DOWN, MOVE = PointerEvent::MOVE, UP = PointerEvent::UP;
    struct Case {
        const char* story;
        std::vector<Step> steps;
        const char* heard;
    };
    const Case cases[] = {
        {"whoever holds the device plays with another finger",
            {{0, DOWN, 0, 0}, {600, DOWN, 1, 0.5}, {10, MOVE, 0, 0.01}, {50, UP, 1, 0.5}, {900, DOWN, 1, 0.7},
                {50, UP, 1, 0.7}, {0, UP, 0, 0}},
            "Down 0, Cancel 0, Down 50, Up 50, Down 70, Up 70, "},
        {"a thumb that rests slips", {{0, DOWN, 0, 0}, {2'000, MOVE, 0, 0.05}, {500, DOWN, 1, 0.5}, {50, UP, 1, 0.5}},
            "Down 0, Move 5, Cancel 5, Down 50, Up 50, "},
        {"so does one that rests further in",
            {{0, DOWN, 0, 0.2}, {2'000, MOVE, 0, 0.24}, {600, DOWN, 1, 0.5}, {50, UP, 1, 0.5}},
            "Down 20, Move 24, Cancel 24, Down 50, Up 50, "},
        {"and takes no button at the edge from the others, however slowly they tap",
            {{0, DOWN, 0, 0.3}, {3'000, DOWN, 1, 0.98}, {800, UP, 1, 0.98}, {300, DOWN, 1, 0.98}, {80, UP, 1, 0.98}},
            "Down 30, Cancel 30, Down 98, Up 98, Down 98, Up 98, "},
        {"nor a stone that is looked at first",
            {{0, DOWN, 0, 0.2}, {900, DOWN, 1, 0.5}, {1'500, MOVE, 1, 0.51}, {20, MOVE, 1, 0.56}, {50, UP, 1, 0.6}},
            "Down 20, Cancel 20, Down 50, Move 56, Up 60, "},
        {"a thumb at the edge keeps nobody waiting who presses long",
            {{0, DOWN, 0, 0.05}, {900, DOWN, 1, 0.5}, {3'000, UP, 1, 0.5}}, "Down 5, Cancel 5, Down 50, Up 50, "},
        {"the heel of the hand takes no stone from him who thinks before he moves it",
            {{0, DOWN, 0, 0.5}, {5'000, DOWN, 1, 0.95}, {100, MOVE, 0, 0.6}, {900, UP, 0, 0.6}, {50, UP, 1, 0.95}},
            "Down 50, Move 60, Up 60, "},
        {"nor when it goes again",
            {{0, DOWN, 0, 0.5}, {2'000, DOWN, 1, 0.95}, {3'000, UP, 1, 0.95}, {100, MOVE, 0, 0.6}, {50, UP, 0, 0.6}},
            "Down 50, Move 60, Up 60, "},
        {"nor from him who thinks afterwards",
            {{0, DOWN, 0, 0.5}, {50, MOVE, 0, 0.6}, {5'000, DOWN, 1, 0.95}, {100, UP, 1, 0.95}, {100, MOVE, 0, 0.55},
                {0, DOWN, 1, 0.95}, {900, UP, 0, 0.55}, {50, UP, 1, 0.95}},
            "Down 50, Move 60, Move 55, Up 55, "},
        {"two thumbs tap in turn, and the second is faster than the first one lifts",
            {{0, DOWN, 0, 0.2}, {80, DOWN, 1, 0.8}, {40, UP, 0, 0.2}, {60, UP, 1, 0.8}},
            "Down 20, Up 20, Down 80, Up 80, "},
        {"and again, quickly",
            {{0, DOWN, 0, 0.2}, {80, DOWN, 1, 0.8}, {40, UP, 0, 0.2}, {40, DOWN, 0, 0.2}, {40, UP, 1, 0.8},
                {40, DOWN, 1, 0.8}, {40, UP, 0, 0.2}, {3'000, UP, 1, 0.8}},
            "Down 20, Up 20, Down 80, Up 80, Down 20, Up 20, Down 80, Up 80, "},
        {"a short swipe beside a thumb that rests further in is no tap",
            {{0, DOWN, 0, 0.2}, {900, DOWN, 1, 0.5}, {40, MOVE, 1, 0.52}, {40, UP, 1, 0.52}},
            "Down 20, Cancel 20, Down 50, Move 52, Up 52, "},
        {"the thumb lifts while a stone is looked at, which is dragged then",
            {{0, DOWN, 0, 0.2}, {900, DOWN, 1, 0.5}, {300, UP, 0, 0.2}, {100, MOVE, 1, 0.56}, {50, UP, 1, 0.56}},
            "Down 20, Up 20, Down 50, Move 56, Up 56, "},
        {"beside the thumb, the palm of him who taps touches the glass, too",
            {{0, DOWN, 0, 0.2}, {900, DOWN, 1, 0.5}, {40, DOWN, 2, 0.95}, {40, UP, 1, 0.5}, {40, UP, 2, 0.95}},
            "Down 20, Cancel 20, Down 50, Up 50, "},
        {"the thumb slides along the edge as it takes a better hold",
            {{0, DOWN, 0, 0.01}, {2'000, MOVE, 0, 0.05}, {30, MOVE, 0, 0.09}, {1'000, DOWN, 1, 0.5}, {80, UP, 1, 0.5}},
            "Down 1, Move 5, Move 9, Cancel 9, Down 50, Up 50, "},
        {"the end of one was never told",
            {{0, DOWN, 0, 0.5}, {100, MOVE, 0, 0.8}, {11'000, DOWN, 1, 0.3}, {50, UP, 1, 0.3}},
            "Down 50, Move 80, Cancel 80, Down 30, Up 30, "},
    };
    for (const auto& [story, steps, heard] : cases)
        EXPECT_EQ(playing(steps), heard) << story;
}
