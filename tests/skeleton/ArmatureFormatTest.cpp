/*
 * Reads armatures from JSON text and compares the places of their bones and pictures at given
 * times with expected ones written as text. A bone's place is its origin followed by its X and Y
 * axis. Bones are asked for through placeOf or a Pose, while pictures need a Skeleton, which is
 * told to play a state and is then advanced by seconds. Keys in the files count frames, so the
 * frame rate ties their durations to those seconds. Y grows downwards in the files and in the
 * shown corners, so both use the same numbers.
 */
#include "tests/skeleton/Figures.h"

#include <gtest/gtest.h>

using namespace skeleton;

namespace {

/// An arm that reaches down from a shoulder.
std::string arm(const std::string& more) {
    // Lower is listed before its parent upper and one angle is a string, so reading may rely
    // neither on the order of bones nor on numbers being bare. Upper starts at 10,-100 and points
    // along 90 degrees, so lower begins 50 further on, at 10,-50, and points along 60. The
    // argument lands inside the armature after a comma, so it has to be a whole JSON member.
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
    // The parent stands at 5,7, turned by 30 degrees and scaled by 2, which puts the child's 10 at
    // 5 + 20 cos 30 = 22.321 and 7 + 20 sin 30 = 17. With everything inherited the child's 45
    // degrees become 75 and its axes 2 long: 0.518,1.932. A parent scaled by -2 in Y reverses the
    // child's turn, 30 - 45 = -15 degrees. Whether the child is mirrored itself shows in its Y
    // axis alone.
    for (const auto& [parent, child, expected] : {
             // The switches are turned off by false, by 0 and by the string "false", and these
             // have to mean the same.
             std::tuple(2, "", "22.321,17 x 0.518,1.932 y -1.932,0.518"),
             std::tuple(2, R"("inheritRotation": false,)", "22.321,17 x 1.414,1.414 y -1.414,1.414"),
             std::tuple(2, R"("inheritScale": 0,)", "22.321,17 x 0.259,0.966 y -0.966,0.259"),
             std::tuple(
                 2, R"("inheritRotation": "false", "inheritScale": false,)", "22.321,17 x 0.707,0.707 y -0.707,0.707"),
             std::tuple(2, R"("inheritTranslation": false,)", "10,0 x 0.518,1.932 y -1.932,0.518"),
             std::tuple(-2, R"("inheritScale": false,)", "22.321,17 x 0.966,-0.259 y -0.259,-0.966"),
             std::tuple(
                 -2, R"("inheritScale": false, "inheritReflection": false,)", "22.321,17 x 0.966,-0.259 y 0.259,0.966"),
         })
        EXPECT_EQ(placeOf(*readFigure(R"({"armature": [{"bone": [{"name": "parent", "transform": {"x": 5, "y": 7,
                          "skX": 30, "skY": 30, "scX": 2, "scY": )" +
                                      std::to_string(parent) + R"(}}, {"name": "child", "parent": "parent",)" + child +
                                      R"("transform": {"x": 10, "skX": 45, "skY": 45}}]}]})"),
                      "child"),
            expected)
            << parent << child;
}

TEST(ArmatureFormat, statesMoveBonesAndPictures) {
    // The state lasts 24 frames at 24 a second, so 0.25 seconds is a quarter of the way between
    // the keys.
    const auto data = readFigure(arm(R"("animation": [{"name": "wave", "duration": 24, "playTimes": 0, "bone": [
        {"name": "upper", "rotateFrame": [{"duration": 24, "tweenEasing": 0}, {"duration": 0, "rotate": -60}]},
        {"name": "lower", "rotateFrame": [{"duration": 24, "tweenEasing": 1}, {"duration": 0, "rotate": 40}],
                          "scaleFrame": [{"duration": 24}, {"duration": 0, "x": 2}]}]}])"));
    // Easing 0 is steady: a quarter of -60 takes upper from 90 to 75 degrees.
    EXPECT_EQ(placeOf(*data, "upper", 0.25), "10,-100 x 0.259,0.966 y -0.966,0.259");
    // Easing 1 starts fast and has covered 1 - 0.75 * 0.75 = 0.4375 of the way, which is 17.5 of
    // 40 degrees, so lower stands at 75 - 30 + 17.5 = 62.5. The scale key has no easing and holds
    // its value, so the X axis is still 1 long.
    EXPECT_EQ(placeOf(*data, "lower", 0.25), "22.941,-51.704 x 0.462,0.887 y -0.887,0.462");
    const auto skeleton = platform::create<Skeleton>(data, nullptr);
    skeleton->playState("wave");
    skeleton->advanceTime(0.25);
    // The picture is 40 by 10 and its middle lies 20 along the bone, so its first corner is level
    // with the bone's origin and 5 to the side: 22.941 + 5 * 0.887 = 27.376.
    EXPECT_EQ(shown(*skeleton), "hand: hand 27.376,-54.012 45.846,-18.532 18.506,-49.395 36.976,-13.915");
}

TEST(ArmatureFormat, bonesReachForOthers) {
    // From upper's origin the goal is 40,40 away, a distance of 56.57 along 45 degrees. With bones
    // of 50 and 40 the law of cosines puts upper 43.55 degrees to either side of that line, at
    // 1.45 or 88.55. Bending positively, the default, takes the first, so that lower's angle is
    // the greater of the two.
    for (const auto& [more, upper, lower] : {
             std::tuple("", "10,-100 x 1,0.025 y -0.025,1", "59.984,-98.734 x -0.25,0.968 y -0.968,-0.25"),
             std::tuple(R"(, "bendPositive": false)", "10,-100 x 0.025,1 y -1,0.025",
                 "11.266,-50.016 x 0.968,-0.25 y 0.25,0.968"),
         }) {
        // The constraint names just the lower bone; a chain of 1 brings its parent in, which is
        // why upper moves as well.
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
    // 10 frames at 10 a second make one second, and the scale of 2 stretches it to two.
    EXPECT_EQ(data->states()[0].duration, 2);
    // The hand's transform is already its place in the armature. Adding it to the arm's, as newer
    // files want, would put the hand elsewhere.
    EXPECT_EQ(placeOf(*data, "hand", 0), "10,70 x 0,1 y -1,0");
    EXPECT_EQ(placeOf(*data, "hand", 1), "60,20 x 0.707,0.707 y -0.707,0.707");
    // Half of the way from the second key, at 0 degrees, back to the first at 90.
    EXPECT_EQ(placeOf(*data, "arm", 1.5), "10,20 x 0.707,0.707 y -0.707,0.707");
    const auto skeleton = platform::create<Skeleton>(data, nullptr);
    skeleton->playState("wave");
    // The hat has a picture but no timeline in this state, and it is not shown. The pivot of 5
    // moves the hand's picture across its bone, from 10 to 15, while the arm's picture without one
    // hangs by its corner.
    EXPECT_EQ(shown(*skeleton), "arm: hand 10,20 10,60 0,20 0,60; hand: hand 15,70 15,110 5,70 5,110");
    skeleton->advanceTime(1);
    // The second key raises the arm's z to 3, above the hand's 1, so the hand now comes first.
    // Comparing ten characters checks this order and leaves the corners aside.
    EXPECT_EQ(shown(*skeleton).substr(0, 10), "hand: hand");
}

TEST(ArmatureFormat, keysLeadToTheNextInTheirOwnWay) {
    // Gives the distance covered a quarter of the way through a key that leads from 0 to 1000, so
    // the result reads as thousandths. It is rounded to let whole numbers be compared exactly.
    const auto moved = [](const std::string& easing) {
        const auto data = readFigure(R"({"frameRate": 1, "armature": [{"bone": [{"name": "a"}], "animation": [{
            "name": "s", "duration": 2, "bone": [{"name": "a", "translateFrame": [{)" +
                                     easing + R"("duration": 1}, {"x": 1000}]}]}]}]})");
        Pose pose(data->armature());
        pose.set(&data->states()[0], 0.25);
        return std::round(pose.place(0).tx);
    };
    for (const auto& [easing, expected] : {
             // Without an easing, or with null or "NaN", the key holds until the next one. Below 0
             // the steady 0.25 is blended with its square, 0.0625: -0.5 gives 0.15625, or 156.
             // Above 0 it is blended with 0.4375, and 2 is slow at both ends.
             std::pair("", 0.0), std::pair(R"("tweenEasing": null,)", 0.0), std::pair(R"("tweenEasing": "NaN",)", 0.0),
             std::pair(R"("tweenEasing": 0,)", 250.0), std::pair(R"("tweenEasing": -1,)", 63.0),
             std::pair(R"("tweenEasing": -0.5,)", 156.0), std::pair(R"("tweenEasing": 0.5,)", 344.0),
             std::pair(R"("tweenEasing": 1,)", 438.0), std::pair(R"("tweenEasing": "2",)", 146.0),
             std::pair(R"("curve": [0.25, 0, 0.75, 1],)", 182.0),
             std::pair(R"("curve": [0, 0, 0.25, 0, 0.75, 1, 1, 1],)", 182.0),
             std::pair(R"("curve": [0.1, 0.2, 0.4, 0.8, 0.5, 1, 0.6, 1, 0.9, 1],)", 500.0), // Steady up to its half.
         })
        EXPECT_EQ(moved(easing), expected) << easing;
}

TEST(ArmatureFormat, anglesTurnAsTheirKeysSay) {
    // The first key stands at 0 degrees and the second, two seconds later, at 270. The first four
    // characters, the origin "0,0 ", are cut off since the bone never leaves it.
    const auto turned = [](const std::string& first, double time) {
        return placeOf(
            *readFigure(R"({"frameRate": 1, "armature": [{"bone": [{"name": "a"}], "animation": [{
            "name": "s", "duration": 4, "playTimes": 0, "bone": [{"name": "a", "rotateFrame": [{"tweenEasing": 0,)" +
                        first + R"("duration": 2}, {"tweenEasing": 0, "duration": 2, "rotate": 270}]}]}]}]})"),
            "a", time)
            .substr(4);
    };
    // Without a direction the shorter way is taken, -90 degrees, so half of it is -45.
    EXPECT_EQ(turned("", 1), "x 0.707,-0.707 y 0.707,0.707");
    // Now the full 270 degrees are turned, 135 at the half. A greater number adds whole turns, and
    // a negative one goes the other way.
    EXPECT_EQ(turned(R"("clockwise": 1,)", 1), "x -0.707,0.707 y -0.707,-0.707");
    EXPECT_EQ(turned(R"("clockwise": 2,)", 1), "x 0.707,-0.707 y 0.707,0.707");    // 315 degrees.
    EXPECT_EQ(turned(R"("clockwise": -2,)", 1), "x -0.707,0.707 y -0.707,-0.707"); // -225 degrees.
    // Back to where it began, since it goes on.
    EXPECT_EQ(turned("", 3), "x 0.707,-0.707 y 0.707,0.707");
    // Just before the end the angle must approach a full turn without a jump. The axis is still a
    // trace off in Y, so only its X is compared.
    EXPECT_EQ(turned("", 3.999).substr(0, 4), "x 1,");
}

TEST(ArmatureFormat, combinedFramesAndNumberedTimelinesMoveTheSame) {
    // Plays half of a one-second state and returns the shown corners together with the slot's
    // alpha, so the three ways of writing the same keys can be held against one text.
    const auto at = [](const std::string& timelines) {
        const auto skeleton = platform::create<Skeleton>(
            readFigure(R"({"frameRate": 10, "armature": [{"bone": [{"name": "a", "transform": {"x": 1}}],
            "slot": [{"name": "a", "parent": "a"}], "skin": [{"slot": [{"name": "a", "display":
            [{"name": "hand", "pivot": {"x": 0, "y": 0}}, {"name": "cut", "pivot": {"x": 0, "y": 0}}]}]}],
            "animation": [{"name": "s", "duration": 10, )" +
                       timelines + "}]}]}"),
            nullptr);
        skeleton->playState("s");
        skeleton->advanceTime(0.5);
        return shown(*skeleton) + " " + rounded(skeleton->slotColor(0).alpha);
    };
    // Twice as wide and turned upside down; of the smaller picture the whole, and then what is left of it.
    const std::string expected = "a: cut 3,0 -77,0 3,-16 -77,-16 -5,-3 -65,-3 -5,-15 -65,-15 0.5";
    // Halfway, x is the bone's own 1 plus half of 4, which is 3. The picture is 40 wide, doubled
    // and turned round, so it ends at 3 - 80 = -77. What is left of it starts 4 in, at 3 - 8 = -5.
    // Alpha is halfway from 1 to 0.
    EXPECT_EQ(at(R"("bone": [{"name": "a", "translateFrame": [{"tweenEasing": 0, "duration": 10}, {"x": 4}],
                    "rotateFrame": [{"rotate": 180}], "scaleFrame": [{"x": 2}]}],
                    "slot": [{"name": "a", "displayFrame": [{"duration": 3}, {"value": 1}],
                    "colorFrame": [{"duration": 10, "tweenEasing": 0}, {"value": {"aM": 0}}]}])"),
        expected);
    // A combined key holds the whole transform, so turn and scale are repeated in the second key;
    // left out, they would move back towards their defaults.
    EXPECT_EQ(at(R"("bone": [{"name": "a", "frame": [
                        {"duration": 10, "tweenEasing": 0, "transform": {"skX": 180, "skY": 180, "scX": 2}},
                        {"transform": {"x": 4, "skX": 180, "skY": 180, "scX": 2}}]}],
                    "slot": [{"name": "a", "frame": [{"duration": 10, "tweenEasing": 0, "displayIndex": 1},
                        {"displayIndex": 1, "color": {"aM": 0}}]}])"),
        expected);
    // Alpha is written as a percentage here, and 50 gives the same 0.5.
    EXPECT_EQ(at(R"("timeline": [{"type": 11, "name": "a", "frame": [{"duration": 10, "tweenEasing": 0}, {"x": 4}]},
                    {"type": 12, "name": "a", "frame": [{"x": 180}]}, {"type": 13, "name": "a", "frame": [{"x": 2, "y": 1}]},
                    {"type": 20, "name": "a", "frame": [{"value": 1}]}, {"type": 24, "name": "a", "frame": [{"value": 50}]}])"),
        expected);
}

TEST(ArmatureFormat, meshesFollowTheBonesThatTheyWereBoundTo) {
    // Bound to a bone at 10, 0 that has since turned by a quarter; the second vertex hangs on the root, too.
    const auto at = [](const std::string& ffd) {
        // Bone numbers in bonePose and weights follow the file's list, b being 0 and a being 1,
        // although a is the parent. Each entry in weights is a count of bones followed by pairs of
        // bone and weight. The display's x of 99 must have no effect, since the vertices are
        // placed by the bones.
        const auto skeleton = platform::create<Skeleton>(
            readFigure(R"({"frameRate": 1, "armature": [{"bone": [{"name": "b", "parent": "a", "transform":
            {"x": 10, "skX": 90, "skY": 90}}, {"name": "a"}], "slot": [{"name": "s", "parent": "b"}], "skin": [{"slot":
            [{"name": "s", "display": [{"type": "mesh", "name": "m", "path": "hand", "transform": {"x": 99},
            "vertices": [0, 0, 5, 0, 5, 5], "uvs": [0, 0, 1, 0, 1, 1], "triangles": [0, 1, 2], "slotPose": [1, 0, 0, 1, 10, 0],
            "bonePose": [0, 1, 0, 0, 1, 10, 0, 1, 1, 0, 0, 1, 0, 0], "weights": [1, 0, 1, 2, 0, 0.5, 1, 0.5, 1, 0, 1]}]}]}],
            "animation": [{"name": "s", "duration": 2, "ffd": [{"slot": "s", "name": "m", "frame": [)" +
                       ffd + "]}]}]}]}"),
            nullptr);
        skeleton->playState("s");
        skeleton->advanceTime(0.5);
        return shown(*skeleton);
    };
    // The second vertex was bound at 15,0. The turned bone carries it to 10,5 and the root leaves
    // it in place, so equal weights give 12.5,2.5.
    EXPECT_EQ(at("{}"), "s: hand 10,0 12.5,2.5 5,5");
    // Offset 3 skips three numbers, so 4 goes to the second vertex's y and 2 to the third's x.
    // Half of each has arrived, and the offsets are added before the bones turn them: the third
    // vertex, now 6,5, ends at 5,6.
    EXPECT_EQ(at(R"({"tweenEasing": 0}, {"offset": 3, "vertices": [4, 2]})"), "s: hand 10,0 11.5,3.5 5,6");
}

TEST(ArmatureFormat, nestedArmaturesPlayByThemselves) {
    // The first armature is the one that plays; the second appears as a display in its slot. A
    // display value of -1 shows nothing, and the key at frame 15 sends the inner armature to its
    // other state.
    const auto data = readFigure(R"({"frameRate": 10, "armature": [
        {"name": "one", "bone": [{"name": "a", "transform": {"x": 100}}], "slot": [{"name": "s", "parent": "a"}],
         "skin": [{"slot": [{"name": "s", "display": [{"type": "armature", "name": "two", "transform": {"y": 50}}]}]}],
         "animation": [{"name": "s", "duration": 20, "slot": [{"name": "s", "displayFrame": [{"duration": 5, "value": -1},
            {"duration": 10}, {"actions": [{"gotoAndPlay": "other"}]}]}]}]},
        {"name": "two", "bone": [{"name": "b"}], "slot": [{"name": "t", "parent": "b"}],
         "skin": [{"slot": [{"name": "t", "display": [{"name": "hand", "pivot": {"x": 0, "y": 0}}]}]}],
         "animation": [
            {"name": "s", "duration": 10, "playTimes": 0, "bone": [{"name": "b", "translateFrame": [{"duration": 10, "tweenEasing": 0}, {"x": 10}]}]},
            {"name": "other", "bone": [{"name": "b", "translateFrame": [{"x": 500}]}]}]}]})");
    const auto skeleton = platform::create<Skeleton>(data, nullptr);
    skeleton->playState("s");
    std::string places;
    for (int frame = 0; frame < 18; frame += 3) { // It appears with frame 5.
        const auto slots = skeleton->shownSlots();
        // The first corner is enough, as the inner picture hangs by it on a bone that just slides.
        places += slots.empty() ? "- " : rounded(slots[0].points[0]) + " ";
        skeleton->advanceTime(0.3);
    }
    // The inner state starts when it appears, not with the outer one: at frame 6 it is one frame
    // old and has moved by 1, giving 100 + 1. At frame 15 the other state puts it at 100 + 500.
    EXPECT_EQ(places, "- - 101,50 104,50 107,50 600,50 ");
}
