/*
 * Reads skeletons from JSON text in which bones, slots, skins and animations are kept side by
 * side, and compares bones and pictures at given times with expected text. Bones are checked in
 * the file's own directions, with Y upwards, while shown corners have Y downwards, so their signs
 * differ. Constraints are part of the pose, so places are compared after they have acted. Time is
 * in seconds throughout, and playing a state comes before advancing it.
 */
#include "tests/skeleton/Figures.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace skeleton;

namespace {

/// An arm that reaches down from a shoulder.
std::string arm(const std::string& more) {
    // Upper starts at 10,100 and points straight down, so lower begins at 10,50 and points along
    // -60 degrees. The goal at 50,60 is within reach of 50 + 40. The argument is put after a comma
    // and must be a whole JSON member.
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
        // How the child takes over its parent's turn, scale and mirroring. Its origin is 22.321,17
        // in each mode, since the modes affect just the axes.
        const char* inheritance;
        const char* upright;  // X and Y axis when the parent is twice as large,
        const char* mirrored; // and when it is mirrored too.
    };
    for (const auto& [inheritance, upright, mirrored] : {
             // The parent is turned by 30 degrees and the child by 45. Normally this makes 75 at
             // twice the length, and under a mirrored parent 30 - 45 = -15. The modes without
             // rotation keep the child's own 45, whether the parent is mirrored or not.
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
    // A curve given as a number is the first of four control values; c3 is written beside it and
    // the others keep their defaults of 0 and 1.
    const auto data = readFigure(arm(R"("animations": {"wave": {"bones": {
        "upper": {"rotate": [{}, {"time": 1, "angle": 60}]},
        "lower": {"rotate": [{"curve": 0.25, "c3": 0.75}, {"time": 1, "angle": -40}],
                  "scale": [{"curve": "stepped"}, {"time": 1, "x": 2}]}}}})"));
    EXPECT_EQ(placeOf(*data, "upper", 0.25), "10,100 x 0.259,-0.966 y 0.966,0.259");
    // The curve has covered 0.1824 of the way after a quarter of the time, which is -7.3 of -40
    // degrees: -75 + 30 - 7.3 = -52.3. The stepped scale has not changed yet.
    EXPECT_EQ(placeOf(*data, "lower", 0.25), "22.941,51.704 x 0.612,-0.791 y 0.791,0.612");
    const auto skeleton = platform::create<Skeleton>(data, nullptr);
    skeleton->playState("wave");
    skeleton->advanceTime(0.25);
    // The bone's origin at 51.704 upwards appears as -51.704, and the first corner lies 5 to the
    // side of it: 22.941 + 5 * 0.791 = 26.897.
    EXPECT_EQ(shown(*skeleton), "hand: hand 26.897,-54.762 51.361,-23.115 18.985,-48.646 43.449,-16.999");
}

TEST(BoneFormat, bonesReachForOthers) {
    for (const auto& [more, upper, lower] : {
             // The goal lies 56.57 away along -45 degrees, and upper may stand 43.55 degrees to
             // either side of that. Bending positively takes -88.55, which leaves lower with the
             // greater angle. A mix of 0 leaves both bones as they were set up.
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

TEST(BoneFormat, theHandArrivesHoweverTheArmIsBuilt) {
    struct Case {
        // Text added to the bones and to the constraint, each starting with a comma because it
        // continues an open object.
        const char* root;
        const char* upper;
        const char* lower;
        const char* constraint = "";
    };
    for (const auto& [root, upper, lower, constraint] : {
             // Here the joint lies 12 beside upper's axis, so upper's effective length is the
             // distance to it, sqrt(50 * 50 + 12 * 12) = 51.4, and its angle has to make up for
             // the difference.
             Case{"", "", R"(, "y": 12)"},
             Case{R"(, "rotation": 70, "scaleX": 1.5, "scaleY": 1.5)", "", ""},
             Case{R"(, "rotation": 70, "scaleY": -1)", "", R"(, "y": 12)"},
             Case{R"(, "scaleX": 1.4, "scaleY": 0.8)", "", ""},
             Case{"", R"(, "scaleX": 1.3, "scaleY": 0.7)", ""},
             Case{"", R"(, "scaleX": 0.8, "scaleY": 1.2)", "", R"(, "bendPositive": false)"},
             Case{"", R"(, "scaleX": -1)", R"(, "y": 5)"},
             Case{"", R"(, "scaleY": -1)", R"(, "y": -5)"},
             Case{"", R"(, "scaleX": -1, "scaleY": -1)", R"(, "y": -5)"},
             Case{"", R"(, "shearX": 10, "shearY": 20)", R"(, "shearX": 15, "scaleX": 1.1)"},
             Case{"", R"(, "transform": "noRotationOrReflection")", ""},
             Case{R"(, "rotation": 40)", R"(, "transform": "onlyTranslation")", ""},
             Case{"", "", R"(, "scaleX": 0.2)", R"(, "stretch": true)"},
         }) {
        const auto data = readFigure(
            std::string(R"({"bones": [{"name": "root")") + root + R"(}, {"name": "upper", "parent": "root", "x": 10,)" +
            R"("y": 20, "rotation": -60)" + upper + R"(}, {"name": "lower", "parent": "upper", "x": 50, "length": 40)" +
            lower +
            R"(}, {"name": "goal", "parent": "root", "x": 60, "y": -25}, {"name": "tip", "parent": "lower", "x": 40}],)" +
            R"("ik": [{"name": "reach", "bones": ["upper", "lower"], "target": "goal")" + constraint + "}]}");
        // Each parent is listed before its children, so places are numbered as in the text: 3 is
        // the goal, and 4 the tip at the far end of lower.
        const Pose pose(data->armature());
        const auto& goal = pose.place(3);
        const auto& tip = pose.place(4);
        // The distance is compared rather than the angles, since these differ from case to case
        // while the arrival must not.
        EXPECT_NEAR(std::hypot(goal.tx - tip.tx, goal.ty - tip.ty), 0, 0.01)
            << root << upper << lower << constraint << " " << placeOf(*data, "tip");
    }
}

TEST(BoneFormat, bonesCopyOthers) {
    // The copy stands turned and stretched; what is taken over goes half of the way, or all of it.
    struct Case {
        const char* constraint;
        const char* expected;
    };
    for (const auto& [constraint, expected] : {
             // The mixes default to 1, so the copy takes over the model's whole place.
             Case{"", "5,6 x 0,2 y -3,0"},
             Case{R"(, "rotateMix": 0.5, "translateMix": 0, "scaleMix": 0, "shearMix": 0)",
                 "1,0 x 0.707,0.707 y -0.707,0.707"},
             Case{R"(, "rotateMix": 0, "translateMix": 0.5, "scaleMix": 0.5, "shearMix": 0)", "3,3 x 1.5,0 y 0,2"},
             Case{R"(, "rotation": 90, "x": 1, "scaleX": 1)", "5,8 x -3,0 y 0,-3"},
             Case{R"(, "local": true)", "5,6 x 0,2 y -3,0"},
             Case{R"(, "local": true, "relative": true, "rotateMix": 0.5)", "6,6 x 1.414,1.414 y -2.121,2.121"},
             Case{R"(, "mixRotate": 0, "mixX": 0, "mixScaleX": 0, "mixShearY": 0)", "1,0 x 1,0 y 0,1"},
         }) {
        const auto data =
            readFigure(std::string(R"({"bones": [{"name": "root"}, {"name": "copy", "parent": "root", "x": 1},)") +
                       R"({"name": "model", "parent": "root", "x": 5, "y": 6, "rotation": 90, "scaleX": 2,)" +
                       R"("scaleY": 3}, {"name": "below", "parent": "copy", "x": 1}], "transform": [)" +
                       R"({"name": "c", "bones": ["copy"], "target": "model")" + constraint + "}]}");
        EXPECT_EQ(placeOf(*data, "copy"), expected) << constraint;
    }
}

TEST(BoneFormat, versionsTellTheSameInOtherWords) {
    // Half a second into a key of a second that swings from 0 to 90 degrees, slow at both ends.
    const auto turned = [](const std::string& version, const std::string& keys) {
        return placeOf(
            *readFigure(R"({"skeleton": {"hash": "x", "version": ")" + version +
                        R"("}, "bones": [{"name": "a"}], "animations": {"s": {"bones": {"a": {)" + keys + "}}}}}"),
            "a", 0.25);
    };
    const std::string expected = "0,0 x 0.959,0.283 y -0.283,0.959"; // 0.1824 of 90 degrees.
    // The same curve in three spellings: a number with c3, four numbers from 0 to 1, and from 4.0
    // on four numbers in seconds and degrees, hence the 90.
    EXPECT_EQ(turned("3.8.99", R"("rotate": [{"curve": 0.25, "c3": 0.75}, {"time": 1, "angle": 90}])"), expected);
    EXPECT_EQ(turned("3.7.1", R"("rotate": [{"curve": [0.25, 0, 0.75, 1]}, {"time": 1, "angle": 90}])"), expected);
    EXPECT_EQ(turned("4.0.1", R"("rotate": [{"curve": [0.25, 0, 0.75, 90]}, {"time": 1, "value": 90}])"), expected);
    // The short way round, or as it is told.
    EXPECT_EQ(turned("3.8", R"("rotate": [{}, {"time": 1, "angle": 270}])"), "0,0 x 0.924,-0.383 y 0.383,0.924");
    // The newer dialect takes the value as it is, so a quarter of 360 is 90 degrees; going the
    // short way would not turn at all.
    EXPECT_EQ(turned("4.2", R"("rotate": [{}, {"time": 1, "value": 360}])"), "0,0 x 0,1 y -1,0");

    // A value missing from a key falls back to its default: x goes from 4 to 0 and stands at 3,
    // and the Y scale is 1.
    EXPECT_EQ(
        turned("3.8", R"("translate": [{"x": 4, "y": 2}, {"time": 1}], "scale": [{"x": 3}])"), "3,1.5 x 3,0 y 0,1");
    EXPECT_EQ(turned("4.0", R"("translatex": [{"value": 4}, {"time": 1}], "translatey": [{"value": 1.5}],
                               "scalex": [{"value": 3}])"),
        "3,1.5 x 3,0 y 0,1");
    // A flip switches at its key without passing through the values between. The translation's
    // first key comes at 0.3, so it has no effect at 0.25.
    EXPECT_EQ(turned("2.1", R"("flipX": [{}, {"time": 0.2, "x": true}], "translate": [{"time": 0.3, "x": 9}])"),
        "0,0 x -1,0 y 0,1");
    // Both shears turn the axes apart: X to 90 degrees, and Y to 90 + 45 = 135.
    EXPECT_EQ(turned("3.8", R"("shear": [{"x": 90, "y": 45}])"), "0,0 x 0,1 y -0.707,0.707");
}

TEST(BoneFormat, picturesLieAsTheyWereTrimmed) {
    const auto data = readFigure(R"({"bones": [{"name": "a"}], "slots": [{"name": "s", "bone": "a", "attachment": "x"}],
        "skins": {"default": {"s": {"x": {"path": "cut", "width": 40, "height": 16}}}}})");
    // The full 40 by 16 is centred on the bone, so its left is at -20, and with 4 cut off the rest
    // starts at -16. It is 30 wide and ends at 14; at the top, -8 + 3 = -5.
    EXPECT_EQ(shown(*platform::create<Skeleton>(data, nullptr)), "s: cut -16,-5 14,-5 -16,7 14,7");
    // The region lies turned by a quarter on its page: along the picture's width v runs from 0.5
    // to 0.2, and along its height u runs from 0.1 to 0.22.
    EXPECT_THAT(data->armature().attachments[0].uvs,
        testing::Pointwise(testing::FloatEq(), {0.1f, 0.5f, 0.1f, 0.2f, 0.22f, 0.5f, 0.22f, 0.2f}));
}

TEST(BoneFormat, meshesFollowTheirBonesAndTheirKeys) {
    const std::string corners = R"("type": "mesh", "path": "hand", "uvs": [0, 0, 1, 0, 1, 1], "triangles": [0, 1, 2])";
    // The mesh under test is the one the slot shows; m is a plain mesh in the same slot for linked
    // ones to refer to. The result leaves out the leading slot and picture names.
    const auto at = [&](const std::string& mesh, const std::string& deform, double time) {
        const auto skeleton = platform::create<Skeleton>(
            readFigure(R"({"bones": [{"name": "a", "x": 10}, {"name": "b", "parent": "a", "x": 10, "scaleX": 2}],
            "slots": [{"name": "s", "bone": "b", "attachment": "shown"}], "skins": [{"name": "default",
            "attachments": {"s": {"shown": {)" +
                       mesh + R"(}, "m": {)" + corners + R"(, "vertices": [0, 0, 5, 0, 5, 5]}}}}],
            "animations": {"s": {)" +
                       deform + "}}}"),
            nullptr);
        skeleton->playState("s");
        skeleton->advanceTime(time);
        return shown(*skeleton).substr(std::string("s: hand ").size());
    };
    const std::string plain = corners + R"(, "vertices": [0, 0, 5, 0, 5, 5])";
    // Each vertex is a count of bones and then bone, x, y and weight for each. The third is 18,5
    // by bone a and 28,5 by bone b, which meet at 23,5.
    const std::string weighted =
        corners + R"(, "vertices": [1, 0, 0, 0, 1, 1, 1, 5, 0, 1, 2, 0, 8, 5, 0.5, 1, 4, 5, 0.5])";
    EXPECT_EQ(at(plain, "", 0), "20,0 30,0 30,-5");
    EXPECT_EQ(at(weighted, "", 0), "10,0 30,0 23,-5");
    // The second number of the second vertex, on its way to the next key.
    const std::string keys = R"([{"offset": 3, "vertices": [4]}, {"time": 1}])";
    // Three places where such keys may be kept, with equal results. The 4 has faded to 3 after a
    // quarter of the second.
    for (const auto& deform : {R"("deform": {"default": {"s": {"shown": )" + keys + "}}}",
             R"("ffd": {"default": {"s": {"shown": )" + keys + "}}}",
             R"("attachments": {"default": {"s": {"shown": {"deform": )" + keys + "}}}}"}) {
        EXPECT_EQ(at(plain, deform, 0.25), "20,0 30,-3 30,-5");
        EXPECT_EQ(at(weighted, deform, 0.25), "10,0 30,-3 23,-5");
    }
    // A linked mesh has the shape of another, and its keys if it wants them.
    const std::string others = R"("deform": {"default": {"s": {"m": [{"vertices": [1]}]}}})";
    // The key moves the first vertex of m by 1, which bone b doubles, so the linked mesh starts at
    // 22; with deform off it ignores that key and stays at 20.
    EXPECT_EQ(at(R"("type": "linkedmesh", "parent": "m", "path": "hand")", others, 0), "22,0 30,0 30,-5");
    EXPECT_EQ(
        at(R"("type": "linkedmesh", "parent": "m", "path": "hand", "deform": false)", others, 0), "20,0 30,0 30,-5");
}

TEST(BoneFormat, slotsChangeTheirOrderAndWhatTheyShow) {
    // Offsets count from the order of the slots list, not from the previous key: at 0.4 a moves
    // two places from abcd to bcad, and d is back at the end. A key without offsets restores the
    // list, and a null name hides the slot.
    const auto data = readFigure(R"({"bones": [{"name": "r"}], "slots": [
        {"name": "a", "bone": "r", "attachment": "hand"}, {"name": "b", "bone": "r", "attachment": "hand"},
        {"name": "c", "bone": "r", "attachment": "hand"}, {"name": "d", "bone": "r", "attachment": "hand"}],
        "skins": {"default": {"a": {"hand": {}}, "b": {"hand": {}}, "c": {"hand": {}}, "d": {"hand": {}, "cut": {}}}},
        "animations": {"s": {"drawOrder": [{"time": 0.2, "offsets": [{"slot": "d", "offset": -2}]},
            {"time": 0.4, "offsets": [{"slot": "a", "offset": 2}]}, {"time": 0.6}],
            "slots": {"b": {"attachment": [{"time": 0.5, "name": null}]}, "d": {"attachment": [{"time": 0.5, "name": "cut"}]}}}}})");
    const auto skeleton = platform::create<Skeleton>(data, nullptr);
    skeleton->playState("s");
    std::string orders;
    for (int i = 0; i < 4; ++i) {
        for (const auto& slot : skeleton->shownSlots())
            orders += slot.slot + (slot.picture == "cut" ? "!" : "");
        orders += " ";
        // Steps of 0.199 stop just short of the keys at 0.2 and 0.6, so a key that acts too early
        // shows up in the text.
        skeleton->advanceTime(0.199);
    }
    // At 0.597 the order is bcad, from which b is missing because it is hidden, and d is marked
    // for its changed picture.
    EXPECT_EQ(orders, "abcd abcd adbc cad! ");
}
