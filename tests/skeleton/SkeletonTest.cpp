#include "tests/skeleton/Figures.h"

#include <gtest/gtest.h>

using namespace skeleton;

namespace {

/// Tells what it hears: events by their names, "end" for the end of a state.
class Listener : public platform::Object {
public:
    std::string heard;
    std::shared_ptr<Skeleton> skeleton;

    bool play(const std::string& state) {
        return skeleton->playState(state, {this, [this] { heard += "end "; }});
    }
    std::string advance(double seconds) {
        skeleton->advanceTime(seconds);
        return std::exchange(heard, "");
    }

protected:
    void initInstance() override {
        skeleton = platform::create<Skeleton>(readFigure(R"({"bones": [{"name": "a"}], "animations": {
                "cast": {"events": [{"name": "begin"}, {"time": 0.5, "name": "action"}, {"time": 1, "name": "last"}]},
                "still": {"bones": {"a": {"rotate": [{"angle": 9}]}}}}})"),
            nullptr);
        skeleton->setEventHandler({this, [this](const std::string& name) { heard += name + " "; }});
    }
};

} // namespace

TEST(Skeleton, tellsEventsAndTheFirstEndInTheirOrder) {
    const auto listener = platform::create<Listener>();
    EXPECT_TRUE(listener->play("cast"));
    EXPECT_TRUE(listener->play("cast"));
    EXPECT_EQ(listener->heard, "") << "Who plays one state after another hears of the last one only.";
    EXPECT_EQ(listener->advance(0.4), "begin ");
    EXPECT_EQ(listener->advance(0.2), "action ");
    EXPECT_EQ(listener->advance(1), "last end begin action ");
    EXPECT_EQ(listener->advance(2), "last begin action last begin action ");
    EXPECT_TRUE(listener->play("still"));
    EXPECT_EQ(listener->advance(0.01), "end ");
    EXPECT_EQ(listener->advance(0.01), "");
}

TEST(Skeleton, anUnknownStateEndsWithTheNextFrameAndKeepsThePose) {
    const auto listener = platform::create<Listener>();
    listener->play("still");
    listener->advance(0.1);
    EXPECT_FALSE(listener->play("dance"));
    EXPECT_EQ(listener->advance(0), "");
    EXPECT_EQ(listener->advance(0.1), "end ");
    EXPECT_EQ(listener->advance(0.1), "");
    EXPECT_NEAR(listener->skeleton->bonePlace(0).rotation, -9 * M_PI / 180, 1e-6);
}

TEST(Skeleton, whatAHandlerPlaysDropsTheRest) {
    const auto listener = platform::create<Listener>();
    listener->play("cast");
    listener->advance(0.1);
    listener->skeleton->setEventHandler(listener->whileAlive([&](const std::string& name) {
        listener->heard += name + " ";
        listener->play("still");
    }));
    EXPECT_EQ(listener->advance(1.5), "action ");

    // It may even let go of the skeleton.
    listener->skeleton->setEventHandler({});
    listener->skeleton->playState("cast", {listener.get(), [&] { listener->skeleton.reset(); }});
    std::weak_ptr<Skeleton> skeleton = listener->skeleton;
    listener->skeleton->advanceTime(3);
    EXPECT_TRUE(skeleton.expired());
}

TEST(Skeleton, damagedFilesAreRefusedOrPlayWithoutTheDamage) {
    for (const char* refused : {"", "[]", "{}", "{\"bones\": []}", "{\"bones\": 3}", "{\"armature\": []}",
             "{\"armature\": [{}]}", "{\"bones\": [{}]"})
        EXPECT_THROW(readFigure(refused), std::exception) << refused;

    const auto complaints = [](const std::string& json) {
        const auto data = readFigure(json);
        const auto skeleton = platform::create<Skeleton>(data, nullptr);
        skeleton->playState("s");
        skeleton->shownSlots();
        return data->complaints().size();
    };
    const auto mesh = [](const std::string& fields) {
        return R"({"bones": [{"name": "r"}], "slots": [{"name": "s", "bone": "r", "attachment": "hand"}], "skins": {"default":
            {"s": {"hand": {"type": "mesh", "uvs": [0, 0, 1, 0, 1, 1], )" +
               fields + "}}}}}";
    };
    for (const auto& [json, count] : {
             std::pair(mesh(R"("triangles": [0, 1, 2], "vertices": [0, 0, 1, 0, 1, 1])"), 0u),
             std::pair(mesh(R"("triangles": [0, 1, 2], "vertices": [0, 0, 0])"), 0u), // Held by nothing.
             std::pair(mesh(R"("triangles": [0, 1, 3], "vertices": [0, 0, 1, 0, 1, 1])"), 1u),
             std::pair(mesh(R"("triangles": [0, 1, -1], "vertices": [0, 0, 1, 0, 1, 1])"), 1u),
             std::pair(mesh(R"("triangles": [0, 1, 2], "vertices": [1, 0, 0, 0, 1, 1, 9, 0, 0, 1])"), 1u),
             std::pair(mesh(R"("triangles": [0, 1, 2], "vertices": [1e9, 0, 0, 0, 1])"), 1u),
             std::pair(std::string(R"({"bones": [{"name": "a", "parent": "b"}, {"name": "b", "parent": "c"}],
                                       "slots": [{"name": "s", "bone": "d"}], "path": [{}]})"),
                 3u),
             std::pair(std::string(R"({"bones": [{"name": "a"}, {"name": "b", "parent": "a"}], "slots": [{"bone": "a"}],
                                       "ik": [{"bones": ["b", "a"], "target": "a"}], "animations": {"s": {"drawOrder":
                                       [{"offsets": [{"slot": "x", "offset": 1}]}]}}})"),
                 2u),
             std::pair(std::string(R"({"armature": [{"name": "a", "bone": [{"name": "x", "parent": "y"},
                                       {"name": "y", "parent": "x"}], "slot": [{"name": "s", "parent": "x"}], "skin":
                                       [{"slot": [{"name": "s", "display": [{"type": "armature", "name": "a"}]}]}]}]})"),
                 0u),
         })
        EXPECT_EQ(complaints(json), count) << json;
}
