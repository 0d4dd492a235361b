#include "display/TransitionFunctions.h"

#include <gtest/gtest.h>

using namespace display;
using F = TransitionFunctions;

TEST(TransitionFunctions, passThroughTheirLandmarks) {
    const struct {
        const char* name;
        double (*curve)(double);
        double ratio;
        double value;
    } cases[] = {
        {"easeIn", F::easeIn, 0.5, 0.125},
        {"easeOut", F::easeOut, 0.5, 0.875},
        {"easeInOut", F::easeInOut, 0.25, 0.0625},
        {"easeInOut", F::easeInOut, 0.75, 0.9375},
        {"backOut", F::backOut, 0, 0},
        {"backOut", F::backOut, 0.5, 1.0876975},
        {"elasticOut", F::elasticOut, 0, 0},
        {"elasticOut", F::elasticOut, 0.15, 1 + 0.35355339059327373},
        {"elasticOut", F::elasticOut, 1, 1},
        {"bounceOut", F::bounceOut, 1 / 2.75, 1},
        {"bounceOut", F::bounceOut, 1.5 / 2.75, 0.75},
        {"bounceOut", F::bounceOut, 2.25 / 2.75, 0.9375},
        {"bounceOut", F::bounceOut, 1, 1},
        {"quadInOut", F::quadInOut, 0.25, 0.125},
        {"quadInOut", F::quadInOut, 0.5, 0.5},
        {"quadOutIn", F::quadOutIn, 0.25, 0.375},
        {"quadOutIn", F::quadOutIn, 0.5, 0.5},
        {"explosionIn", F::explosionIn, 0.2, -0.05},
        {"explosionIn", F::explosionIn, 0.5, 0.09765625},
        {"explosionBigIn", F::explosionBigIn, 0.3, -0.3},
        {"explosionBigIn", F::explosionBigIn, 1, 1},
        {"sine", F::sine, 0.25, 1},
        {"sine", F::sine, 1, 0.5},
        {"rotate", F::rotate, 0.75, -1},
        {"sin", F::sin, 0.5, 0.5},
        {"sinl", F::sinl, 0.25, 0.198223304703363},
        {"cos", F::cos, 0.5, 1},
        {"cameraZ", F::cameraZ, 0.15, -0.03},
        {"cameraZ", F::cameraZ, 0, 0},
        {"cameraZ", F::cameraZ, 1, 1},
        {"coinRotation", F::coinRotation, 0.7, 1.1},
        {"coinRotation", F::coinRotation, 0.87, 0.95},
        {"coinRotation", F::coinRotation, 1, 1},
        {"coinFall", F::coinFall, 0.35, 0.25},
        {"coinFall", F::coinFall, 0.7, 1},
        {"coinFall", F::coinFall, 0.86, 0.9},
        {"coinFall", F::coinFall, 1, 1},
        {"linearOut", F::linearOut, 0.8, 0.9},
        {"linearOut", F::linearOut, 1, 1},
    };
    for (const auto& [name, curve, ratio, value] : cases)
        EXPECT_NEAR(curve(ratio), value, 1e-12) << name << " at " << ratio;
}

TEST(CurveTransition, passesThroughItsKeysAndMayLeaveTheirRange) {
    const CurveTransition curve{
        {0, 0, 0.017591, 0.017591}, {0.4592752, 0.7660858, 1.492798, 1.492798}, {1, 1, 0.01166078, 0.01166078}};
    EXPECT_EQ(curve(0), 0);
    EXPECT_NEAR(curve(0.25), 0.342204, 1e-6);
    EXPECT_EQ(curve(0.4592752), 0.7660858);
    EXPECT_NEAR(curve(0.75), 0.988159, 1e-6);
    EXPECT_NEAR(curve(0.9), 1.000685, 1e-6);
    EXPECT_EQ(curve(1), 1);
}
