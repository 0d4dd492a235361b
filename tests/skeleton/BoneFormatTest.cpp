#include "tests/skeleton/Figures.h"

#include <gtest/gtest.h>

using namespace skeleton;

namespace {

/// An arm that reaches down from a shoulder.
std::string arm(const std::string& more) {
    return R"({"bones": [{"name": "root"},
        {"name": "upper", "parent": "root", "x": 10, "y": 100, "rotation": -90, "length": 50},
        {"name": "lower", "parent": "upper", "x": 50, "rotation": 30, "length": 40},
        {"name": "goal", "parent": "root", "x": 50, "y": 60}],
        "slots": [{"name": "hand", "bone": "lower", "attachment": "hand"}],
        "skins": [{"name": "default", "attachments": {"hand": {"hand": {"x": 20, "width": 40, "height": 10}}}}],)" +
           more + "}";
}

} // namespace

TEST(BoneFormat, bonesTakeFromTheirParentsWhatTheyShould) {
    struct Case {
        const char* inheritance;
        const char* upright;  // X and Y axis when the parent is twice as large,
        const char* mirrored; // and when it is mirrored too.
    };
    for (const auto& [inheritance, upright, mirrored] : {
             Case{"normal", "x 0.518,1.932 y -1.932,0.518", "x 1.932,-0.518 y -0.518,-1.932"},
             Case{"onlyTranslation", "x 0.707,0.707 y -0.707,0.707", "x 0.707,0.707 y -0.707,0.707"},
             Case{"noRotationOrReflection", "x 1.414,1.414 y -1.414,1.414", "x 1.414,1.414 y -1.414,1.414"},
             Case{"noScale", "x 0.259,0.966 y -0.966,0.259", "x 0.966,-0.259 y -0.259,-0.966"},
             Case{"noScaleOrReflection", "x 0.259,0.966 y -0.966,0.259", "x 0.966,-0.259 y 0.259,0.966"},
         })
        for (const auto& [scaleY, expected] : {std::pair("2", upright), std::pair("-2", mirrored)})
            for (const char* field : {"transform", "inherit"})
                EXPECT_EQ(placeOf(*readFigure(std::string(R"({"bones": [{"name": "parent", "x": 5, "y": 7, )") +
                                              R"("rotation": 30, "scaleX": 2, "scaleY": )" + scaleY +
                                              R"(}, {"name": "child", "parent": "parent", "x": 10, "rotation": 45, ")" +
                                              field + R"(": ")" + inheritance + R"("}]})"),
                                  "child"),
                          std::string("22.321,17 ") + expected)
                    << inheritance << " " << scaleY;
}

TEST(BoneFormat, statesMoveBonesAndPictures) {
    const auto data = readFigure(arm(R"("animations": {"wave": {"bones": {
        "upper": {"rotate": [{}, {"time": 1, "angle": 60}]},
        "lower": {"rotate": [{"curve": 0.25, "c3": 0.75}, {"time": 1, "angle": -40}],
                  "scale": [{"curve": "stepped"}, {"time": 1, "x": 2}]}}}})"));
    EXPECT_EQ(placeOf(*data, "upper", 0.25), "10,100 x 0.259,-0.966 y 0.966,0.259");
    EXPECT_EQ(placeOf(*data, "lower", 0.25), "22.941,51.704 x 0.612,-0.791 y 0.791,0.612");
    const auto skeleton = platform::create<Skeleton>(data, nullptr);
    skeleton->playState("wave");
    skeleton->advanceTime(0.25);
    EXPECT_EQ(shown(*skeleton), "hand: hand 26.897,-54.762 51.361,-23.115 18.985,-48.646 43.449,-16.999");
}

TEST(BoneFormat, bonesReachForOthers) {
    for (const auto& [more, upper, lower] : {
             std::tuple("", "10,100 x 0.025,-1 y 1,0.025", "11.266,50.016 x 0.968,0.25 y -0.25,0.968"),
             std::tuple(R"(, "bendPositive": false)", "10,100 x 1,-0.025 y 0.025,1",
                        "59.984,98.734 x -0.25,-0.968 y 0.968,-0.25"),
             std::tuple(R"(, "mix": 0)", "10,100 x 0,-1 y 1,0", "10,50 x 0.5,-0.866 y 0.866,0.5"),
         }) {
        const auto data = readFigure(arm(
            std::string(R"("ik": [{"name": "reach", "bones": ["upper", "lower"], "target": "goal")") + more + "}]"));
        EXPECT_EQ(placeOf(*data, "upper"), upper);
        EXPECT_EQ(placeOf(*data, "lower"), lower);
    }
}
