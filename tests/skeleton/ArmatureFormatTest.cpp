#include "tests/skeleton/Figures.h"

#include <gtest/gtest.h>

using namespace skeleton;

namespace {

/// An arm that reaches down from a shoulder.
std::string arm(const std::string& more) {
    return R"({"version": "5.5", "frameRate": 24, "armature": [{"name": "arm",
        "bone": [{"name": "lower", "parent": "upper", "length": 40, "transform": {"x": 50, "skX": -30, "skY": -30}},
                 {"name": "upper", "length": 50, "transform": {"x": 10, "y": -100, "skX": "90", "skY": 90}},
                 {"name": "goal", "transform": {"x": 50, "y": -60}}],
        "slot": [{"name": "hand", "parent": "lower"}],
        "skin": [{"slot": [{"name": "hand", "display": [{"name": "hand", "transform": {"x": 20}}]}]}],)" +
           more + "}]}";
}

} // namespace

TEST(ArmatureFormat, bonesTakeFromTheirParentsWhatTheyShould) {
    for (const auto& [more, axis] : {
             std::pair("", "0.518,1.932"),
             std::pair(R"("inheritRotation": false,)", "1.414,1.414"),
             std::pair(R"("inheritScale": 0,)", "0.259,0.966"),
             std::pair(R"("inheritRotation": "false", "inheritScale": false,)", "0.707,0.707"),
         })
        EXPECT_EQ(placeOf(*readFigure(std::string(R"({"armature": [{"bone": [{"name": "parent",
                          "transform": {"x": 5, "y": 7, "skX": 30, "skY": 30, "scX": 2, "scY": 2}},
                          {"name": "child", "parent": "parent",)") +
                                      more + R"("transform": {"x": 10, "skX": 45, "skY": 45}}]}]})"),
                          "child")
                      .substr(0, 23),
                  std::string("22.321,17 x ") + axis)
            << more;
}

TEST(ArmatureFormat, statesMoveBonesAndPictures) {
    const auto data = readFigure(arm(R"("animation": [{"name": "wave", "duration": 24, "playTimes": 0, "bone": [
        {"name": "upper", "rotateFrame": [{"duration": 24, "tweenEasing": 0}, {"duration": 0, "rotate": -60}]},
        {"name": "lower", "rotateFrame": [{"duration": 24, "tweenEasing": 1}, {"duration": 0, "rotate": 40}],
                          "scaleFrame": [{"duration": 24}, {"duration": 0, "x": 2}]}]}])"));
    EXPECT_EQ(placeOf(*data, "upper", 0.25), "10,-100 x 0.259,0.966 y -0.966,0.259");
    EXPECT_EQ(placeOf(*data, "lower", 0.25), "22.941,-51.704 x 0.462,0.887 y -0.887,0.462");
    const auto skeleton = platform::create<Skeleton>(data, nullptr);
    skeleton->playState("wave");
    skeleton->advanceTime(0.25);
    EXPECT_EQ(shown(*skeleton), "hand: hand 27.376,-54.012 45.846,-18.532 18.506,-49.395 36.976,-13.915");
}

TEST(ArmatureFormat, bonesReachForOthers) {
    for (const auto& [more, upper, lower] : {
             std::tuple("", "10,-100 x 1,0.025 y -0.025,1", "59.984,-98.734 x -0.25,0.968 y -0.968,-0.25"),
             std::tuple(R"(, "bendPositive": false)", "10,-100 x 0.025,1 y -1,0.025",
                        "11.266,-50.016 x 0.968,-0.25 y 0.25,0.968"),
         }) {
        const auto data = readFigure(arm(
            std::string(R"("ik": [{"name": "reach", "bone": "lower", "target": "goal", "chain": 1)") + more + "}]"));
        EXPECT_EQ(placeOf(*data, "upper"), upper);
        EXPECT_EQ(placeOf(*data, "lower"), lower);
    }
}

TEST(ArmatureFormat, oldFilesPlayToo) {
    // Places are those in the armature; the state is two keys long, slow, and lives from going back to the first.
    const auto data = readFigure(R"({"version": 2.3, "frameRate": 10, "armature": [{
        "bone": [{"name": "arm", "transform": {"x": 10, "y": 20, "skX": 90, "skY": 90}},
                 {"name": "hand", "parent": "arm", "transform": {"x": 10, "y": 70, "skX": 90, "skY": 90}}],
        "skin": [{"slot": [
            {"name": "hand", "parent": "hand", "z": 1, "display": [{"name": "hand", "type": "image",
                                                                  "transform": {"pX": 0, "pY": 5}}]},
            {"name": "arm", "parent": "arm", "z": 0, "display": [{"name": "hand", "type": "image"}]},
            {"name": "hat", "parent": "arm", "z": 2, "display": [{"name": "hand", "type": "image"}]}]}],
        "animation": [{"name": "wave", "duration": 10, "scale": 2, "loop": 0, "tweenEasing": 0, "timeline": [
            {"name": "arm", "frame": [
                {"duration": 5, "z": 0, "transform": {"x": 10, "y": 20, "skX": 90, "skY": 90}},
                {"duration": 5, "z": 3, "transform": {"x": 10, "y": 20, "skX": 0, "skY": 0}}]},
            {"name": "hand", "frame": [
                {"duration": 5, "z": 1, "transform": {"x": 10, "y": 70, "skX": 90, "skY": 90}},
                {"duration": 5, "z": 1, "transform": {"x": 60, "y": 20, "skX": 45, "skY": 45}}]}]}]}]})");
    EXPECT_EQ(data->states()[0].duration, 2);
    EXPECT_EQ(placeOf(*data, "hand", 0), "10,70 x 0,1 y -1,0");
    EXPECT_EQ(placeOf(*data, "hand", 1), "60,20 x 0.707,0.707 y -0.707,0.707");
    EXPECT_EQ(placeOf(*data, "arm", 1.5), "10,20 x 0.707,0.707 y -0.707,0.707");
    const auto skeleton = platform::create<Skeleton>(data, nullptr);
    skeleton->playState("wave");
    EXPECT_EQ(shown(*skeleton), "arm: hand 10,20 10,60 0,20 0,60; hand: hand 15,70 15,110 5,70 5,110");
    skeleton->advanceTime(1);
    EXPECT_EQ(shown(*skeleton).substr(0, 10), "hand: hand");
}
