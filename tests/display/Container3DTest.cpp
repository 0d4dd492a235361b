#include "display/Container3D.h"

#include "display/Image.h"
#include "display/Stage.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace display;

namespace {

constexpr double PI = std::numbers::pi;

// A card of 200 x 200 about the middle of a stage of 1000 x 1000, seen from a distance of 900.
class Container3DTest : public testing::Test {
protected:
    Container3DTest() {
        card->setPosition(500, 500);
        face->setPosition(-100, -100);
    }

    std::shared_ptr<Stage> stage = platform::create<Stage>(1000, 1000);
    std::shared_ptr<Container3D> card = stage->add<Container3D>();
    std::shared_ptr<Quad> face = card->add<Quad>(200, 200);
};

} // namespace

TEST_F(Container3DTest, isSeenInPerspective) {
    const auto expectBounds = [&](double left, double top, double width, double height) {
        const Rectangle seen = card->bounds(stage.get());
        EXPECT_NEAR(seen.x, left, 1e-6);
        EXPECT_NEAR(seen.y, top, 1e-6);
        EXPECT_NEAR(seen.width, width, 1e-6);
        EXPECT_NEAR(seen.height, height, 1e-6);
    };
    expectBounds(400, 400, 200, 200);
    card->setZ(900); // Twice as far: half as large.
    expectBounds(450, 450, 100, 100);
    card->setZ(0);
    card->setRotationX(PI / 2); // From its edge: the near end is 100 before the plane, the far one 100 behind it.
    EXPECT_NEAR(card->bounds(stage.get()).width, 200 * 900 / 800.0, 1e-6);
    EXPECT_NEAR(card->bounds(stage.get()).height, 0, 1e-6);
}

TEST_F(Container3DTest, isHitWhereItIsSeen) {
    const auto isHit = [&](double x, double y) { return stage->hitTest({x, y}, true) == face.get(); };
    EXPECT_TRUE(isHit(401, 401));
    card->setRotationY(PI / 3); // Half as wide, the left side nearer and so higher.
    const Rectangle seen = card->bounds(stage.get());
    EXPECT_FALSE(isHit(seen.x - 1, 500));
    EXPECT_TRUE(isHit(seen.x + 1, 500));
    EXPECT_TRUE(isHit(seen.right() - 1, 500));
    EXPECT_FALSE(isHit(seen.right() + 1, 500));
    const bool isLeftNearer = isHit(seen.x + 1, seen.y + 3);
    EXPECT_NE(isLeftNearer, isHit(seen.right() - 1, seen.y + 3)) << "only the nearer side reaches up there";
    card->setRotationY(PI / 2);
    EXPECT_FALSE(isHit(500, 500));
}

TEST_F(Container3DTest, knowsWhichSideIsSeen) {
    const struct {
        double degrees;
        bool isBack;
        double readBack;
    } cases[] = {{0, false, 0}, {80, false, 80}, {100, true, 100}, {-180, true, -180}, {180, true, 180},
        {190, true, -170}, {-360, false, 0}};
    for (const auto& [degrees, isBack, readBack] : cases) {
        card->setRotationY(degrees * PI / 180);
        EXPECT_EQ(card->cameraPosition().z >= 0, isBack) << degrees;
        EXPECT_NEAR(card->rotationY() * 180 / PI, readBack, 1e-9) << degrees;
    }
}
