/*
 * Sends projectiles through the shared controller and checks their stages, their path and who
 * collects them. A test projectile writes each step into a diary and reports it done a second, or
 * 60 frames, later, so a frame count tells which step is under way: init, emit, move, collect. The
 * controller needs a collector registered under the same name before a launch, and keeps its state
 * between tests, so the fixture clears it.
 */
#include "display/Image.h"
#include "game/animation/ProjectilesController.h"
#include "tests/display/DisplayFixture.h"

using namespace game::animation;
using display::Point;
using platform::Callback;

namespace {

/// Takes a second for each part of its life, and writes down what happens to it.
class TestProjectile : public IProjectile {
public:
    std::shared_ptr<display::DisplayObject> view() const override { return _view; }
    double timeForMovingSeconds() const override { return 1; }
    bool isMovingRight() const override { return true; }
    Point globalEmittingPoint() const override { return {10, 10}; }

    void init(Point, Callback<void()> emitCallback) override {
        // There is no view before this, which is why `destroy()` asks for one first.
        _view = platform::create<display::Quad>(4, 4, 0xFF0000);
        _view->setPosition(globalEmittingPoint().x, globalEmittingPoint().y);
        wait("init", std::move(emitCallback));
    }
    void playEmitting(Callback<void()> completeCallback) override { wait("emit", std::move(completeCallback)); }
    void playMoving(Callback<void()> completeCallback) override { wait("move", std::move(completeCallback)); }
    void playCollecting(Callback<void()> completeCallback) override { wait("collect", std::move(completeCallback)); }

protected:
    explicit TestProjectile(std::string& diary) : _diary(diary) {}
    void destroy() override {
        _diary += "end";
        if (_view)
            _view->removeFromParent(true);
    }

private:
    void wait(const char* what, Callback<void()> callback) {
        _diary += std::string(what) + " ";
        // The wait is on the game's clock, so purging that clock drops the step.
        display::FrameClock::game().delayCall(std::move(callback), 1);
    }

    std::string& _diary;
    std::shared_ptr<display::DisplayObject> _view;
};

struct TestCollector : IProjectileCollector {
    Point place{150, 80};
    int collected = 0;

    Point collectingGlobalPosition() const override { return place; }
    void collect(IProjectile&) override { ++collected; }
};

class ProjectilesTest : public display::DisplayFixture {
protected:
    ProjectilesTest() { display->start(); }
    ~ProjectilesTest() override {
        // The controller has been given a pointer to `collector`, and projectiles write into
        // `diary`; it has to let go of both before these members are destroyed.
        ProjectilesController::unregisterCollector("l16");
        ProjectilesController::clear();
    }
    void launch() { ProjectilesController::manageCreatedProjectile("l16", platform::create<TestProjectile>(diary)); }

    std::string diary;
    TestCollector collector;
};

} // namespace

TEST_F(ProjectilesTest, fliesToItsCollectorInABowAndIsGoneThen) {
    EXPECT_FALSE(ProjectilesController::hasSystem("r16"));
    ProjectilesController::registerCollector("l16", &collector);
    EXPECT_TRUE(ProjectilesController::hasSystem("l16"));
    launch();
    // One second of init and half a second of emit.
    frames(90);
    ASSERT_EQ(diary, "init emit ");
    // Owned here as well, so that its last place and its missing stage can be checked after the
    // projectile's end.
    const auto view = display->stage().children().back();
    collector.place = {110, 60}; // It is aimed at where the collector is when it takes off.
    frames(60);
    // Half of the flight is over, and a straight line would have both at 50 percent. The bow puts
    // x beyond 70, more than 60 percent of its way, and y short of 30, less than 40 percent.
    EXPECT_GT(view->x() - 10, (110 - 10) * 0.6);
    EXPECT_LT(view->y() - 10, (60 - 10) * 0.4);
    frames(60);
    EXPECT_EQ(diary, "init emit move collect ");
    EXPECT_EQ(collector.collected, 1);
    EXPECT_EQ(view->x(), 110);
    EXPECT_EQ(view->y(), 60);
    frames(60);
    EXPECT_EQ(diary, "init emit move collect end");
    EXPECT_FALSE(view->stage());
}

TEST_F(ProjectilesTest, endsAtItsNextStepWhenNobodyCollectsAnyMore) {
    // The counts fall in the middle of the first, second, third and fourth step. The step under
    // way is finished and the next one is not begun.
    const std::array<std::pair<int, std::string>, 4> cases{
        {{30, "init end"}, {90, "init emit end"}, {150, "init emit move end"}, {210, "init emit move collect end"}}};
    for (const auto& [frameCount, expected] : cases) {
        diary.clear();
        ProjectilesController::registerCollector("l16", &collector);
        launch();
        frames(frameCount);
        ProjectilesController::unregisterCollector("l16");
        // More than the 240 frames of a whole life, so a step wrongly begun would show in the
        // diary.
        frames(300);
        EXPECT_EQ(diary, expected);
    }
    diary.clear();
    launch();
    EXPECT_EQ(diary, "") << "Without a collector it is not even begun.";
}

TEST_F(ProjectilesTest, anotherCollectorTakesOverAndASessionsEndDropsAll) {
    ProjectilesController::registerCollector("l16", &collector);
    launch();
    frames(150);
    TestCollector second;
    // The first projectile is in the middle of its flight. Whoever is registered when it arrives
    // collects it, not whoever was there at the launch.
    ProjectilesController::registerCollector("l16", &second);
    frames(60);
    EXPECT_EQ(collector.collected, 0);
    EXPECT_EQ(second.collected, 1);

    launch();
    frames(90);
    const int shown = display->stage().childCount();
    // The waiting steps are dropped first, so the view can go only because `clear()` removes it.
    display::FrameClock::game().purge();
    ProjectilesController::clear();
    EXPECT_LT(display->stage().childCount(), shown);
}
