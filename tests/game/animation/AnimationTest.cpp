/*
 * Plays small figures and checks by pixels and by a diary of callbacks when they move, end and
 * fall silent. The first tests run once for each of two skeleton formats and expect the same of
 * both, except for events. Then come particles carried by a bone, whose behaviour is set by slots
 * in the skeleton, and last a container that fetches, places and removes an animation by its link.
 * Answers arrive on later frames, so `settle()` stands between a request and the use of its
 * result. Time is counted in frames, 60 to the second.
 */
#include "corelib/Logger.h"
#include "game/animation/AnimationContainer.h"
#include "tests/game/animation/AnimationFixture.h"

using namespace game::animation;
using Strings = std::vector<std::string>;

namespace {

/// Figures of both formats look alike to whoever plays them.
class AnimationTest : public AnimationFixture, public testing::WithParamInterface<const char*> {
protected:
    AnimationTest() {
        // The parameter is a `const char*`, so it is compared as a string and not by address. The
        // answer comes during `settle()`, which therefore has to run before `figure` is used.
        manager.getAnimation(store("figure.zip", GetParam() == std::string("bones") ? bones() : armature()),
            [this](const AnimationPtr& animation) { figure = animation; });
        settle();
        root->addChild(figure->getView());
        figure->getView()->setPosition(40, 50);
    }
    // The box reaches 20 pixels to either side of its centre. At rest about x = 40 it covers 20 to
    // 60; after 30 frames of "idle", moved by 50, it covers 70 to 110.
    bool isShownAt(int x) { return pixel(x, 50) == 0xFFFFFF; }
    auto tell(const std::string& what) {
        // Copies the word, because the callback runs when the caller's argument is long gone.
        return [this, what] { diary += what + " "; };
    }

    AnimationPtr figure;
    std::string diary;
};

} // namespace

INSTANTIATE_TEST_SUITE_P(
    Formats, AnimationTest, testing::Values("bones", "armature"), [](const auto& format) { return format.param; });

TEST_P(AnimationTest, beginsWithItsFirstStateAndStopsWhereItIs) {
    EXPECT_EQ(figure->getStates(), (Strings{"idle", "cast", "late"}));
    EXPECT_EQ(figure->firstState(), "idle");
    EXPECT_TRUE(figure->hasState("late"));
    EXPECT_FALSE(figure->hasState("nap"));
    // Both come to 40 pixels: the bones say so directly, the armature scales a picture of 8 pixels
    // by 5.
    EXPECT_EQ(figure->getAnimationBounds(), (display::Rectangle{-20, -20, 40, 40}));

    frames(30);
    EXPECT_TRUE(isShownAt(40)) << "Nothing moves before the start.";
    figure->start();
    frames(30);
    EXPECT_TRUE(isShownAt(90));
    EXPECT_FALSE(isShownAt(60));
    figure->stop();
    frames(30);
    EXPECT_TRUE(isShownAt(90));
    figure->start();
    // One frame moves the box by less than 2 pixels, so 40 is covered again only if time began
    // anew.
    frames(1);
    EXPECT_TRUE(isShownAt(40)) << "A start is a new beginning.";
}

TEST_P(AnimationTest, tellsTheEndOfAStateOnce) {
    figure->playState("idle", tell("dropped by the start"));
    figure->start();
    figure->playState("idle", tell("replaced"));
    // "idle" takes 60 frames, so it is replaced before its end, and its callback goes with it.
    frames(20);
    figure->playState("cast", tell("cast"));
    // "cast" takes 30 frames: 25 are too few, 35 are enough. The 120 after that would hold four
    // more runs, and none of them may be told of.
    frames(25);
    EXPECT_EQ(diary, "");
    frames(10);
    EXPECT_EQ(diary, "cast ");
    frames(120);
    EXPECT_EQ(diary, "cast ");

    // Nobody waits for ever for what there is not; and whoever hears of an end may go on from there.
    figure->playState("nap", {figure->getView().get(), [&] {
                                  tell("nap")();
                                  // Begins the next state inside the notice of the one before; the
                                  // innermost callback even gives up the figure that is calling
                                  // it.
                                  figure->playState("cast", [&] {
                                      tell("last")();
                                      figure.reset();
                                  });
                              }});
    // A state that does not exist ends as well, but not inside `playState()`: the notice comes
    // with the next frames.
    EXPECT_EQ(diary, "cast ");
    frames(2);
    EXPECT_EQ(diary, "cast nap ");
    frames(40);
    EXPECT_EQ(diary, "cast nap last ");
    // Dropping the figure has taken its view from the root too.
    EXPECT_EQ(root->childCount(), 0);
}

TEST_P(AnimationTest, timeRunsWhileItIsShownOrAlways) {
    figure->start();
    figure->playState("cast", tell("shown"));
    figure->getView()->removeFromParent();
    // Twice the length of "cast". With the default start, time stands still off the stage, so no
    // end comes.
    frames(60);
    EXPECT_EQ(diary, "");
    // Starting again drops the callback "shown", which is why it stays unheard although time runs
    // now.
    figure->start(IAnimation::Runs::ALWAYS);
    figure->playState("cast", tell("always"));
    frames(60);
    EXPECT_EQ(diary, "always ");
    figure->stop();
    // After a stop, `playState()` alone does not set time going again.
    figure->playState("cast", tell("stopped"));
    frames(60);
    EXPECT_EQ(diary, "always ");
}

TEST_P(AnimationTest, onlyBonesTellOfEventsOnTheWay) {
    figure->setEventCallback([&](const std::string& name) { diary += name + " "; });
    figure->start();
    figure->playState("cast", tell("end"));
    frames(40);
    // The event lies at 0.25 seconds and the end at 0.5, hence this order. The armature's "cast"
    // has no event in its data.
    EXPECT_EQ(diary, GetParam() == std::string("bones") ? "action end " : "end ");
    diary.clear();
    figure->unsetEventCallback();
    frames(60);
    EXPECT_EQ(diary, "");
}

// --- Particles on bones ---

namespace {

/// Their picture is 20 pixels wide. The bone stands at (30, 0) and moves to (80, 0) within a second.
class BonesWithParticlesTest : public AnimationFixture {
protected:
    /// `slots` are names and colours of what stands on the bone.
    void show(const std::vector<std::pair<std::string, std::string>>& slots, const Entries& more = {}) {
        // Only the box has a picture in the skin. The slots added below have none and work through
        // their names and colours.
        std::string list = R"({"name": "body", "bone": "body", "attachment": "box"})";
        for (const auto& [name, color] : slots)
            list += R"(, {"name": ")" + name + R"(", "bone": "$p:fire", "color": ")" + color + "\"}";
        Entries entries{{"skeleton.json", R"({"skeleton": {"version": "3.8.99"},
            "bones": [{"name": "root"}, {"name": "body", "parent": "root"}, {"name": "$p:fire", "parent": "root", "x": 30}],
            "slots": [)" + list + R"(],
            "skins": [{"name": "default", "attachments": {"body": {"box": {"width": 2, "height": 2}}}}],
            "animations": {"idle": {"bones": {"$p:fire": {"translate": [{}, {"time": 1, "x": 50}]}}}}})"},
            bones()[1], bones()[2], {"fire.zip", platform::writeZip(particles())}};
        entries.insert(entries.end(), more.begin(), more.end());
        // Each call stores other contents under the same link. The previous animation has to be
        // let go first, since while it lives the manager may still hold the old archive.
        animation.reset();
        manager.getAnimation(store("magic.zip", entries), [this](const AnimationPtr& made) { animation = made; });
        settle();
        root->addChild(animation->getView());
        // Adds 10 to the bone's position: the particles start about x = 40, and after 30 frames
        // those that move with the bone are about 65, covering 55 to 75.
        animation->getView()->setPosition(10, 50);
        animation->start();
    }
    bool isShownAt(int x) { return pixel(x, 50) == 0xFFFFFF; }

    AnimationPtr animation;
};

} // namespace

TEST_F(BonesWithParticlesTest, followTheirBoneOrStayBehind) {
    show({});
    frames(30);
    EXPECT_TRUE(isShownAt(65)) << "All of them move with the bone,";
    EXPECT_FALSE(isShownAt(45));
    animation->getView()->setX(110);
    // 110 for the view, 30 for the bone and 25 for half of its way make 165.
    frames(1);
    EXPECT_TRUE(isShownAt(165)) << "and with the animation.";

    show({{"worldSpace", "ffffffff"}});
    // The bone goes from 40 to 65 meanwhile, and particles born early still cover 45.
    frames(30);
    EXPECT_TRUE(isShownAt(65));
    EXPECT_TRUE(isShownAt(45)) << "Each stays where it was born,";
    animation->getView()->setX(110);
    // 36 frames in all put the bone at 110 + 30 + 30 = 170, while those born at the old place are
    // not yet a second old.
    frames(6);
    EXPECT_TRUE(isShownAt(45)) << "wherever the animation goes;";
    EXPECT_TRUE(isShownAt(170)) << "others are born there.";

    animation->stop();
    // Half a second after the stop the youngest are within their life of one second; 60 frames
    // more exceed it.
    frames(30);
    EXPECT_TRUE(isShownAt(170)) << "They live on without it,";
    frames(60);
    EXPECT_FALSE(isShownAt(170)) << "and end.";
}

TEST_F(BonesWithParticlesTest, slotsWeakenAndColourThem) {
    // 50 of 255 is half of what is configured, 100 and more all of it.
    show({{"startSize:1", "ffffff32"}, {"finishSize:1", "ffffff32"}, {"startColor", "ff0000ff"},
        {"finishColor", "ff0000ff"}});
    // After 3 frames the bone is near x = 42. A particle of half size, 10 pixels, reaches 5 from
    // its centre, so 7 below is empty; one of 20 pixels reaches 10 and covers it.
    frames(3);
    EXPECT_EQ(pixel(42, 50), 0xFF0000u);
    EXPECT_EQ(pixel(42, 50 + 7), 0u);
    show({{"startSize:1", "ffffff64"}, {"finishSize:1", "ffffffff"}});
    frames(3);
    EXPECT_EQ(pixel(42, 50 + 7), 0xFFFFFFu);
    show({{"emission", "ffffff00"}});
    // With an alpha of 0 none are born; 65 is where they would be by now.
    frames(30);
    EXPECT_FALSE(isShownAt(65));
    show({{"alpha", "ffffff80"}});
    frames(3);
    // White at 0x80 over black leaves about 0x80 in each channel. The lowest byte is compared,
    // with some room for rounding.
    EXPECT_NEAR(pixel(42, 50) & 0xFF, 0x80, 2);
}

TEST_F(BonesWithParticlesTest, whatCanNotBePlayedIsLeftOut) {
    // Only the increase is compared, as the log may hold earlier messages. Three entries are added
    // but two lines expected, so one has to pass in silence; a `__MACOSX` folder is what macOS
    // puts into archives.
    const auto before = corelib::Logger::messages().size();
    show(
        {}, {{"smoke.zip", "no archive"}, {"dust.zip", platform::writeZip(particles())}, {"__MACOSX/._fire.zip", "x"}});
    frames(30);
    EXPECT_TRUE(isShownAt(65));
    EXPECT_EQ(corelib::Logger::messages().size(), before + 2) << "One line for each.";
}

// --- In a layout ---

namespace {

class AnimationContainerTest : public AnimationFixture {
protected:
    AnimationContainerTest() {
        container->setAnimationDicLink(figure);
        container->setPosition(40, 50);
    }
    display::Point place() {
        // Needs an animation on show: the first child is read without asking whether there is one.
        const auto& view = *container->childAt(0);
        return {view.x(), view.y()};
    }
    auto tell(const std::string& what) {
        return [this, what] { diary += what + " "; };
    }

    // These are links. Members are initialized before the constructor's body, so the archives are
    // stored and the container exists when it is given its link.
    std::string figure = store("figure.zip", bones());
    std::string other = store("other.zip", armature());
    std::shared_ptr<AnimationContainer> container = root->add<AnimationContainer>();
    std::string diary;
};

} // namespace

TEST_F(AnimationContainerTest, fetchesItsAnimationWhenItIsNeeded) {
    // A link alone holds nobody up: the container counts as not ready only once something has been
    // asked for and has not come.
    EXPECT_TRUE(container->isReadyToShow());
    container->prepare(tell("prepared"));
    EXPECT_FALSE(container->isReadyToShow());
    settle();
    EXPECT_TRUE(container->isReadyToShow());
    EXPECT_EQ(diary, "prepared ");
    EXPECT_EQ(container->childCount(), 0);

    container->play({.state = "cast", .startCallback = tell("start")});
    // `prepare()` has already fetched the animation, so it is shown inside the call.
    EXPECT_EQ(container->childCount(), 1);
    frames(40);
    EXPECT_EQ(container->childCount(), 0) << "It leaves when it is over.";
    EXPECT_FALSE(container->playing());
    EXPECT_TRUE(container->isReady());

    container->play({.state = "cast", .isLooped = true, .completeCallback = tell("never")});
    frames(60);
    EXPECT_TRUE(container->playing());
    // Takes the place of the endless run, whose callback is not called. With a callback for the
    // end the animation stays until `stop()`; without one, as at first, it leaves by itself.
    container->play({.state = "cast", .completeCallback = tell("complete")});
    frames(60);
    EXPECT_EQ(container->childCount(), 1) << "Whoever hears of the end says what comes then.";
    container->stop();
    EXPECT_EQ(container->childCount(), 0);
    EXPECT_EQ(diary, "prepared start complete ");
}

TEST_F(AnimationContainerTest, showsTheLatestLinkAlone) {
    // No frame runs before `settle()`, so none of these requests has been answered yet. A new link
    // also drops the play asked for with the old one, which leaves only the fetching of `other`.
    container->play({.isLooped = true});
    container->setAnimationDicLink(other);
    container->play({.isLooped = true});
    container->setAnimationDicLink(figure);
    container->setAnimationDicLink(other);
    EXPECT_FALSE(container->isReadyToShow());
    settle();
    EXPECT_TRUE(container->isReadyToShow()) << "Changed while it was awaited: it is fetched, and not played.";
    EXPECT_FALSE(container->playing());
    container->play({.isLooped = true});
    EXPECT_EQ(container->childCount(), 1);
    // A new link takes the old animation away at once, without waiting for the new one.
    container->setAnimationDicLink(figure);
    EXPECT_EQ(container->childCount(), 0);
    EXPECT_FALSE(container->isReady());
}

TEST_F(AnimationContainerTest, staysEmptyAndLeavesNobodyWaitingWhenThereIsNone) {
    // An empty link and a missing file both have to answer `prepare()` and `play()`, or whoever
    // waits for them would be stuck. Playing `figure` afterwards shows that the container still
    // works.
    for (const std::string& link : {std::string(), linkTo("absent.zip")}) {
        diary.clear();
        container->setAnimationDicLink(link);
        container->prepare(tell("prepared"));
        container->play({.completeCallback = tell("complete")});
        settle();
        EXPECT_EQ(diary, "prepared complete ") << link;
        EXPECT_TRUE(container->isReadyToShow());
        container->setAnimationDicLink(figure);
        container->play();
        settle();
        EXPECT_EQ(container->childCount(), 1);
    }
}

TEST_F(AnimationContainerTest, placesTheAnimationInItsOwnSize) {
    using toolkit::HorizontalAlign;
    using toolkit::VerticalAlign;
    // The odd height shows how the middle is rounded: 50.5 becomes 50. Right and bottom give 200
    // and 101, which the offsets of 1 and 2 turn into 201 and 103.
    container->setSize(200, 101);
    container->play({.state = "late", .isLooped = true});
    settle();
    EXPECT_EQ(place(), (display::Point{100, 50}));
    container->setHAlign(HorizontalAlign::RIGHT);
    container->setVAlign(VerticalAlign::BOTTOM);
    container->setOffsetX(1);
    container->setOffsetY(2);
    EXPECT_EQ(place(), (display::Point{201, 103}));
    container->setOffsetX(0);
    container->setOffsetY(0);

    // By what it shows, as soon as that is anything.
    container->setUseAnimationBounds(true);
    // The box of "late" appears after 30 frames, so by now there are bounds to go by.
    frames(40);
    EXPECT_EQ(place(), (display::Point{0, 0}));
}

TEST_F(AnimationContainerTest, leavesNothingWhenItGoesEarly) {
    container->play();
    container->removeFromParent(true);
    // The last owner goes while the request is still open, so the answer finds nobody.
    container.reset();
    settle();
    manager.logStats();
    EXPECT_NE(corelib::Logger::messages().back()->body.find("total: 0"), std::string::npos);
}
