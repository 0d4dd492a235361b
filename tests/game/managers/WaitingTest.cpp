#include "game/core/Waiting.h"

#include "display/FrameClock.h"
#include "tests/game/managers/GameSession.h"

namespace tests {

class WaitingTest : public GameSession {
protected:
    /// A view or a manager.
    struct Owner : platform::Object {
        game::core::Waiting waiting;
        int givenUp = 0;
        void giveUp() { ++givenUp; }
    };

    void SetUp() override { ASSERT_TRUE(start()); }
    bool isSignShown() const { return game.locks.state().isWaitingShown; }
    static void passTime(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.5)
            display::FrameClock::game().advance(0.5);
    }

    std::shared_ptr<Owner> owner = platform::create<Owner>();
    game::core::Waiting& waiting = owner->waiting;
    platform::Callback<void()> giveUp{owner.get(), &Owner::giveUp};
};

TEST_F(WaitingTest, LetsGoInTime) {
    waiting.begin();
    passTime(100);
    EXPECT_TRUE(isSignShown()) << "a question is answered";
    waiting.endAfter(3, giveUp);
    passTime(2);
    EXPECT_TRUE(isSignShown());
    passTime(2);
    EXPECT_TRUE(game.locks.state().isTouchable) << "an event may not come";

    waiting.endAfter(3, giveUp);
    EXPECT_TRUE(game.locks.state().isTouchable) << "it came before the answer";

    waiting.begin();
    waiting.endAfter(3, giveUp);
    waiting.beginForPictures(giveUp);
    passTime(9);
    EXPECT_TRUE(isSignShown()) << "for something else by now";
    EXPECT_EQ(owner->givenUp, 1);
    passTime(2);
    EXPECT_TRUE(game.locks.state().isTouchable);
    EXPECT_EQ(owner->givenUp, 2);
    passTime(100);
    EXPECT_EQ(owner->givenUp, 2);
}

TEST_F(WaitingTest, NothingStaysLockedWhenItsOwnerGoes) {
    for (const bool isForPictures : {false, true}) {
        auto view = platform::create<Owner>();
        const auto leave = [&] { view.reset(); };
        if (isForPictures) {
            view->waiting.beginForPictures(leave);
        } else {
            view->waiting.begin();
            view->waiting.endAfter(3, leave);
        }
        passTime(15);
        EXPECT_FALSE(view) << "it may go by itself";
        view = platform::create<Owner>();
        view->waiting.begin();
        view->waiting.endAfter(3);
        view.reset();
        EXPECT_TRUE(game.locks.state().isTouchable);
        passTime(15);
    }
}

} // namespace tests
