#include "game/combat/animation/AnimationsController.h"
#include "game/combat/animation/CombatActionManager.h"
#include "game/combat/animation/CombatPoints.h"
#include "tests/toolkit/DeviceTest.h"

#include <stdexcept>

namespace tests {

using namespace game::combat;

class AnimationsTest : public DeviceTest {
protected:
    AnimationsTest() { controller->init(display->stage().add<toolkit::SmartDisplayObjectContainer>()); }
    ~AnimationsTest() override {
        controller->dispose();
        CombatActionManager::destroyViews();
    }

    /// One that has no picture of its own, so it is over as soon as its turn comes.
    void showEffect(const std::string& name, bool onLeft, int longEffectId = 0) {
        const auto effect = std::make_shared<AnimationEffectData>(
            name, AnimationEffectData::CompleteCallback([this, name](const AnimationEffectData&, display::Point) {
                seen += name + " ";
                if (name == "broken")
                    throw std::runtime_error("somebody fails");
            }));
        effect->effectApplied.set_effect_type(proto::combat::effectApplied::EffectType::MODIFYING_EFFECT);
        effect->effectApplied.set_long_effect_id(longEffectId);
        effect->showOnLeftPlayer = onLeft;
        controller->showEffect(effect);
    }
    bool isShown(const char* action) { return CombatActionManager::getActionView(action)->stage() != nullptr; }

    std::shared_ptr<AnimationsController> controller = platform::create<AnimationsController>();
    std::string seen;
};

TEST_F(AnimationsTest, eachPlayerWaitsForHisOwnTurnOnly) {
    controller->showActionsOnPlayer(CombatActionManager::PLAYER_STUN, true);
    showEffect("left", true);
    showEffect("right", false);
    EXPECT_EQ(seen, "right ");
    run(1.1);
    EXPECT_EQ(seen, "right ");
    run(0.2);
    EXPECT_EQ(seen, "right left ");
    EXPECT_TRUE(isShown(CombatActionManager::PLAYER_STUN)) << "It lasts until it is hidden.";

    controller->hideActionOnPlayer(CombatActionManager::PLAYER_STUN, true);
    run(0.3);
    EXPECT_FALSE(isShown(CombatActionManager::PLAYER_STUN));
}

TEST_F(AnimationsTest, whatEndsBeforeItsTurnNeverComes) {
    controller->showActionsOnPlayer(CombatActionManager::PLAYER_SILENCE, true);
    controller->showActionsOnPlayer(CombatActionManager::PLAYER_STUN, true);
    run(0.5);
    controller->hideActionOnPlayer(CombatActionManager::PLAYER_STUN, true);
    run(3);
    EXPECT_FALSE(isShown(CombatActionManager::PLAYER_STUN));
}

/// Both are stunned when the client catches up, and there is one sign of it.
TEST_F(AnimationsTest, whoeverTheSignIsTakenFromGoesOn) {
    for (const bool onLeft : {true, false}) {
        controller->showActionsOnPlayer(CombatActionManager::PLAYER_STUN, onLeft);
        showEffect(onLeft ? "left" : "right", onLeft);
    }
    EXPECT_EQ(seen, "left ");
    run(1.3);
    EXPECT_EQ(seen, "left right ");
}

TEST_F(AnimationsTest, aSignThatIsGoneHoldsNobodyUpForLong) {
    controller->showActionsOnPlayer(CombatActionManager::PLAYER_STUN, true);
    showEffect("next", true);
    CombatActionManager::destroyViews();
    run(7);
    EXPECT_EQ(seen, "");
    run(2);
    EXPECT_EQ(seen, "next ");
}

TEST_F(AnimationsTest, anErrorOfWhoWaitsDoesNotHoldTheQueueUp) {
    controller->showActionOnField(CombatActionManager::FIELD_MATCH5);
    showEffect("broken", true);
    showEffect("next", true);
    showEffect("lasting", true, 5);
    EXPECT_EQ(seen, "broken next ");
    run(0.2);
    EXPECT_EQ(seen, "broken next lasting ");
}

TEST_F(AnimationsTest, nobodyIsCalledAfterTheEnd) {
    controller->showActionsOnPlayer(CombatActionManager::PLAYER_SILENCE, true);
    showEffect("late", true);
    controller->dispose();
    showEffect("later", false);
    run(3);
    EXPECT_EQ(seen, "");
    EXPECT_FALSE(isShown(CombatActionManager::PLAYER_SILENCE)) << "A new view takes the place of the lost one.";
}

TEST(CombatPointsTest, targetsAreSeenByWhoSpeaks) {
    EXPECT_EQ(CombatPoints::convertTargetNameToPointName("oppShield", true), "rs");
    EXPECT_EQ(CombatPoints::convertTargetNameToPointName("oppShield", false), "ls");
    EXPECT_EQ(CombatPoints::convertTargetNameToPointName("spell3", false), "spell3");
    EXPECT_EQ(CombatPoints::getPointByName("nowhere"), (display::Point{100, 100}));
}

} // namespace tests
