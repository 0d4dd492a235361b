/*
 * Puts archives into temporary storage and checks that the animation manager answers requests for
 * them on a later frame, with an animation or with null, and lets go of them when nobody needs
 * them. An answer is recorded in `outcome` and `kept`, so frames have to run, mostly through
 * `settle()`, before either is read. The manager is one shared instance; what it still holds is
 * read from the statistics it logs, where "total: 0" means that nothing is left. Clearing `kept`
 * is what gives the animations back.
 */
#include "corelib/Logger.h"
#include "game/animation/ParticleAnimation.h"
#include "tests/display/AtfFile.h"
#include "tests/game/animation/AnimationFixture.h"

#include <gmock/gmock.h>

#include <random>

using namespace game::animation;
using testing::HasSubstr;

namespace {

class AnimationManagerTest : public AnimationFixture {
protected:
    /// "+" for each animation, "-" for each that can't be had.
    AnimationCallback keep() {
        // A null is kept too, so `kept.back()` belongs to the latest answer whether it succeeded
        // or not.
        return [this](const AnimationPtr& animation) {
            outcome += animation ? "+" : "-";
            kept.push_back(animation);
        };
    }
    std::string statistics() {
        manager.logStats();
        // The statistics are the newest message only directly after `logStats()`.
        return corelib::Logger::messages().back()->body;
    }

    std::string outcome;
    // Members of a derived class go first, so the animations are released before the fixture's
    // destructor takes down the files manager.
    std::vector<AnimationPtr> kept;
};

} // namespace

TEST_F(AnimationManagerTest, everyRequestEndsInOneAnswer) {
    const auto sound = particles();
    // Kept whole, because `cut.zip` is stored first with half of these bytes and at the end with
    // all of them.
    const std::string zip = platform::writeZip(sound);
    struct Case {
        std::string name;
        std::string link;
    };
    // `sound[0]` is the configuration and `sound[1]` the picture, so a case can damage or omit one
    // and leave the other whole.
    const std::vector<Case> cases{
        {"absent", linkTo("absent.zip")},
        {"no link", ""},
        {"no zip", store("text.zip", "a text that is no archive")},
        {"cut short", store("cut.zip", zip.substr(0, zip.size() / 2))},
        {"unknown kind", store("unknown.zip", Entries{{"readme.txt", "hello"}})},
        {"no picture", store("blind.zip", Entries{sound[0]})},
        {"damaged picture", store("torn.zip", Entries{sound[0], {"texture.png", sound[1].bytes.substr(0, 30)}})},
        {"damaged configuration", store("broken.zip", Entries{{"particle.pex", "<config"}, sound[1]})},
        {"unknown blending",
            store("blend.zip", Entries{{"particle.pex", R"(<c><blendFuncSource value="5"/></c>)"}, sound[1]})},
    };
    for (const auto& [name, link] : cases) {
        outcome.clear();
        manager.getAnimation(link, keep());
        // Asked twice before a frame has run, so both requests are waiting when the archive fails,
        // and the failure has to reach both: one "-" for each.
        manager.getAnimation(link, keep());
        EXPECT_EQ(outcome, "") << name << ": never inside the call";
        settle();
        EXPECT_EQ(outcome, "--") << name;
        // A failure may leave no entry behind, or the last request below could meet the old
        // failure instead of the new bytes.
        EXPECT_THAT(statistics(), HasSubstr("total: 0")) << name;
    }
    // What was damaged is fetched anew.
    outcome.clear();
    // Name and version, and so the link, are the same as in the case that was cut short.
    manager.getAnimation(store("cut.zip", zip), keep());
    settle();
    EXPECT_EQ(outcome, "+");
}

/// Compressed pictures are preferred; without sound ones the plain archive does as well.
TEST_F(AnimationManagerTest, aCompressedArchiveIsWorthATry) {
    using tests::AtfFile;
    auto& textures = services::AtfHelper::getInstance();
    textures.setCanUseAtfTextures(true);
    frames(1); // The GPU tells what it takes.
    const auto sound = particles();
    const std::string atf = AtfFile{.blocks = {AtfFile::dxt(0xF800), "", AtfFile::etc(255, 0, 0), ""}}.bytes();
    // Only the first can be used. The others end after 50 bytes, carry one byte too many, or have
    // data in the second block alone. The order matters, as `cases[3]` is used again below.
    const std::pair<const char*, std::string> cases[] = {{"sound", atf}, {"cut", atf.substr(0, 50)},
        {"lying", atf + "x"}, {"foreign", AtfFile{.blocks = {"", "x", "", ""}}.bytes()}};
    for (const auto& [name, picture] : cases) {
        const std::string file = std::string(name) + ".zip";
        const auto link = store(file, sound);
        const auto compressed = textures.modifyResourcePathForCurrentPlatform(file);
        store(compressed, Entries{sound[0], {"texture.atf", picture}});
        outcome.clear();
        manager.getAnimation(link, keep());
        settle();
        ASSERT_EQ(outcome, "+") << name;
        auto& fire = dynamic_cast<ParticleAnimation&>(*kept.back());
        // A compressed archive that failed is dropped from the storage while the plain one
        // supplies the animation, so of the four only "sound" still has a size.
        EXPECT_EQ(platform::Files::size(platform::FileRoot::STORAGE, compressed) > 0, std::string(name) == "sound");
        EXPECT_TRUE(fire.particleSystem().options().frames[0]->isReady()) << name;
    }

    // Nor may a part of it be missing; and what was good comes back after a lost context.
    const auto withFire = [&](const Entries& fire) {
        auto entries = bones();
        // A replacement of length 0 inserts. The first match is in the list of bones, so the new
        // bone comes between "root" and "body"; its name refers to `fire.zip`, which is added
        // below.
        entries[0].bytes.replace(
            entries[0].bytes.find("{\"name\": \"body\""), 0, R"({"name": "$p:fire", "parent": "root"}, )");
        entries.push_back({"fire.zip", platform::writeZip(fire)});
        return entries;
    };
    const auto link = store("hero.zip", withFire(sound));
    const auto compressed = textures.modifyResourcePathForCurrentPlatform("hero.zip");
    // The outer archive is readable here and only the picture inside the nested `fire.zip` is of
    // no use. That is enough to give up the whole compressed archive.
    const auto storeCompressed = [&] { store(compressed, withFire({sound[0], {"texture.atf", cases[3].second}})); };
    storeCompressed();
    outcome.clear();
    manager.getAnimation(link, keep());
    settle();
    ASSERT_EQ(outcome, "+");
    const auto isKept = [&] { return platform::Files::size(platform::FileRoot::STORAGE, compressed) > 0; };
    EXPECT_FALSE(isKept());
    // Put back as a trap: another attempt would drop it again, as above. If it is still there
    // after the lost context, the reload went straight to the plain archive.
    storeCompressed();
    display->loseContext();
    settle();
    EXPECT_TRUE(isKept()) << "nobody has tried it again";
    textures.setCanUseAtfTextures(false);
}

TEST_F(AnimationManagerTest, anArchiveLivesAsLongAsSomebodyNeedsIt) {
    const auto link = store("fire.zip", particles());
    // The name of the file is returned at once, before there is an animation.
    EXPECT_EQ(manager.getAnimation(link, keep()), "fire.zip");
    manager.getAnimation(link, keep());
    settle();
    EXPECT_THAT(statistics(), HasSubstr("created: 2"));
    // Held weakly. The parent comes to own the view as well, so it can expire only if the
    // animation takes it out of the parent when it goes.
    const auto view = std::weak_ptr(kept[0]->getView());
    root->addChild(view.lock());
    kept[0].reset();
    EXPECT_TRUE(view.expired());
    EXPECT_THAT(statistics(), HasSubstr("created: 1"));

    // Preloading holds the archive by itself: with no animation left it stays, at "created: 0",
    // until `unload()`.
    manager.preload(link);
    kept.clear();
    EXPECT_THAT(statistics(), HasSubstr("preloaded: true, created: 0"));
    manager.unload(link);
    EXPECT_THAT(statistics(), HasSubstr("total: 0"));
}

TEST_F(AnimationManagerTest, whoeverHasGoneNeedsNothingGivenBack) {
    auto caller = platform::create<display::Sprite>();
    // The callback is tied to `caller`. Once that is gone it is not called, and what was fetched
    // for it must not stay behind either.
    manager.getAnimation(store("fire.zip", particles()), {caller.get(), keep()});
    caller.reset();
    settle();
    EXPECT_EQ(outcome, "");
    EXPECT_THAT(statistics(), HasSubstr("total: 0"));
}

TEST_F(AnimationManagerTest, aThousandAnimationsLeaveNothingBehind) {
    const std::array links{store("fire.zip", particles()), store("smoke.zip", particles()), store("hero.zip", bones()),
        store("orc.zip", armature())};
    // The fixed seed gives the same sequence in every run, so a failure can be repeated.
    std::mt19937 random(7);
    const auto below = [&](size_t count) { return random() % count; };
    // Weak pointers, since owning ones would themselves keep alive what is to be found gone.
    std::vector<std::weak_ptr<const display::TextureStorage>> textures;
    std::vector<std::weak_ptr<display::DisplayObject>> views;
    std::vector<std::shared_ptr<display::Container>> callers;
    for (int i = 0; i < 1000; ++i) {
        const auto caller = root->add<display::Container>();
        callers.push_back(caller);
        // The callback runs when this iteration's `caller` is out of scope, so it takes a plain
        // pointer by value. `whileAlive` drops the call once the container is gone; a shared
        // pointer in here would keep it from going.
        manager.getAnimation(
            links[below(links.size())], caller->whileAlive([&, holder = caller.get()](const AnimationPtr& animation) {
                ASSERT_TRUE(animation);
                if (auto* fire = dynamic_cast<ParticleAnimation*>(animation.get()))
                    textures.push_back(fire->particleSystem().options().frames[0]->storage());
                views.push_back(animation->getView());
                holder->addChild(animation->getView());
                animation->start(below(2) ? IAnimation::Runs::ALWAYS : IAnimation::Runs::WHILE_SHOWN);
                kept.push_back(animation);
            }));
        if (below(3) == 0)
            frames(1);
        if (below(2) && !kept.empty()) {
            // The chosen one changes places with the last, so that removing it is a plain
            // `pop_back()`.
            std::swap(kept[below(kept.size())], kept.back());
            kept.pop_back();
        }
        if (below(2)) { // Perhaps before its animation came.
            std::swap(callers[below(callers.size())], callers.back());
            callers.back()->removeFromParent(true);
            callers.pop_back();
        }
    }
    settle();
    // Unless enough animations were delivered and kept, the checks for leftovers would prove
    // nothing.
    EXPECT_GT(views.size(), 300u);
    EXPECT_GT(kept.size(), 10u);
    kept.clear();
    EXPECT_THAT(statistics(), HasSubstr("total: 0"));
    // Callers may still be on the stage, but no animation may go on listening to its frames.
    EXPECT_FALSE(display->stage().hasEventListener(display::DisplayObject::ENTER_FRAME));
    const auto isGone = [](const auto& seen) { return seen.expired(); };
    EXPECT_TRUE(std::all_of(textures.begin(), textures.end(), isGone));
    EXPECT_TRUE(std::all_of(views.begin(), views.end(), isGone));
}

TEST_F(AnimationManagerTest, picturesComeBackAfterALostContext) {
    manager.getAnimation(store("fire.zip", particles()), keep());
    settle();
    root->addChild(kept[0]->getView());
    kept[0]->getView()->setPosition(100, 50);
    kept[0]->start();
    settle();
    EXPECT_EQ(pixel(100, 50), 0xFFFFFFu) << "It stands where its view is, whatever the file says.";
    display->loseContext();
    settle();
    EXPECT_EQ(pixel(100, 50), 0xFFFFFFu);
}

TEST_F(AnimationManagerTest, particlesCompleteWhenTheLastOneIsGone) {
    manager.getAnimation(store("fire.zip", particles()), keep());
    settle();
    root->addChild(kept[0]->getView());
    int completions = 0;
    // Adds 100 and not 1, so that a call which should have been dropped can't pass for the
    // expected one.
    kept[0]->playState("", [&] { completions += 100; }); // Dropped by the start.
    kept[0]->start();
    kept[0]->playState("", [&] {
        ++completions;
        // This gives up the last owner of the animation while the animation is still calling.
        kept.clear(); // Inside its own notice.
    });
    // At 60 frames a second this is one second of emission, then half a second after the stop.
    // Particles live for a second, so the youngest are still there and nothing is complete; the
    // 120 frames after that outlast them.
    frames(60);
    kept[0]->stop();
    frames(30);
    EXPECT_EQ(completions, 0);
    frames(120);
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(root->childCount(), 0);
}
