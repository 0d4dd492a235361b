// The player leaves for a while, the GPU's memory is given back, and he returns.

#include "display/Gpu.h"
#include "game/combat/animation/CombatStateTimer.h"
#include "game/navigation/IPlayerWindows.h"
#include "platform/Application.h"
#include "tests/game/main/DuelClient.h"

using display::FrameClock;
using platform::Bitmap;

class AwayTest : public tests::DuelClient {
protected:
    Bitmap seen() const { return display::Gpu::readPixels(window->width(), window->height()); }

    static double difference(const Bitmap& a, const Bitmap& b) {
        double sum = 0;
        for (size_t i = 0; i < a.pixels.size(); ++i)
            sum += std::abs(int(a.pixels[i]) - int(b.pixels.at(i)));
        return sum / double(a.pixels.size() + 1);
    }

    /// He sees what he left until the game goes on, and then the whole of it.
    void leaveAndReturn(const std::string& place, double seconds) {
        SCOPED_TRACE(place);
        const auto left = display->takePicture();
        platform::Application::getInstance().setActive(false);
        run(seconds);
        platform::Application::getInstance().setActive(true);
        const double time = FrameClock::application().time();
        const int64_t returnedAt = loop.now();
        double mostDifference = 0;
        for (run(0.01); FrameClock::application().time() == time && loop.now() < returnedAt + 3000; run(0.02))
            mostDifference = std::max(mostDifference, difference(seen(), left));
        EXPECT_LT(mostDifference, 10) << "it was packed meanwhile, and is tiny here";
        EXPECT_LE(loop.now() - returnedAt, 2100);
        EXPECT_EQ(missingPictures(), 0);
        takePicture("away_" + place);
    }
};

TEST_F(AwayTest, thePictureComesBackWhole) {
    start();
    run(1.5);
    leaveAndReturn("loading", 30);
    ASSERT_TRUE(runToHome());
    run(3);
    leaveAndReturn("home", 30);
    game::navigation::IPlayerWindows::getInstance().showLockedContent(8);
    pause();
    leaveAndReturn("window", 30);
    closeWindows();

    enterArena();
    ASSERT_TRUE(runUntil([&] { return isOwnTurn(); }));
    run(3);
    const auto* timer = tests::findView<game::combat::CombatStateTimer>(display->stage());
    const auto* text = tests::findView<game::ui::GameTextField>(*timer);
    leaveAndReturn("duel", 11);
    const int seconds = std::stoi(text->text());
    run(0.9);
    EXPECT_GE(std::stoi(text->text()), seconds - 1) << "the clock is right with the first picture";
}
