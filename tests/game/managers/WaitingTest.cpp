#include "game/core/Waiting.h"

#include "display/FrameClock.h"
#include "game/managers/UserManager.h"
#include "tests/game/managers/GameSession.h"

namespace tests {

using game::managers::UserManager;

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
    void hearAnswers() {
        EXPECT_TRUE(until([] { return !game::core::Core::connection().areAnswersAwaited(); }));
    }
    static void passTime(double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.5)
            display::FrameClock::game().advance(0.5);
    }

    std::shared_ptr<Owner> owner = platform::create<Owner>();
    game::core::Waiting& waiting = owner->waiting;
    platform::Callback<void()> giveUp{owner.get(), &Owner::giveUp};
};

TEST_F(WaitingTest, LetsGoInTime) {
    auto& user = UserManager::getInstance();
    waiting.begin(giveUp);
    user.requestGetBalance();
    passTime(100);
    EXPECT_TRUE(isSignShown()) << "a question is answered";
    hearAnswers();
    passTime(1);
    EXPECT_TRUE(isSignShown()) << "what was lost may come now";
    hearAnswers();
    passTime(1);
    EXPECT_TRUE(game.locks.state().isTouchable) << "an event may not come";
    EXPECT_EQ(owner->givenUp, 1);

    waiting.begin(giveUp);
    waiting.beginForFiles(giveUp);
    passTime(9);
    EXPECT_TRUE(isSignShown()) << "for something else by now";
    passTime(2);
    EXPECT_TRUE(game.locks.state().isTouchable);
    EXPECT_EQ(owner->givenUp, 2);
    passTime(100);
    EXPECT_EQ(owner->givenUp, 2);
}

TEST_F(WaitingTest, WhatWasLostIsToldWhileThePlayerStillWaits) {
    auto& user = UserManager::getInstance();
    user.addEventListener(UserManager::RESOURCES_CHANGED, {owner.get(), [&] { waiting.end(); }});
    waiting.begin(giveUp);
    server.findPlayer(user.userId())->balance = {7, 8}; // Nobody tells of it.
    passTime(game::core::Waiting::USUAL);
    hearAnswers();
    EXPECT_TRUE(game.locks.state().isTouchable);
    passTime(100);
    EXPECT_EQ(owner->givenUp, 0);
}

TEST_F(WaitingTest, NothingStaysLockedWhenItsOwnerGoes) {
    for (const bool isForPictures : {false, true}) {
        auto view = platform::create<Owner>();
        const auto leave = [&] { view.reset(); };
        if (isForPictures)
            view->waiting.beginForFiles(leave);
        else
            view->waiting.begin(leave);
        passTime(game::core::Waiting::USUAL);
        hearAnswers();
        passTime(5);
        EXPECT_FALSE(view) << "it may go by itself";
        view = platform::create<Owner>();
        view->waiting.begin();
        view.reset();
        EXPECT_TRUE(game.locks.state().isTouchable);
        passTime(15);
        hearAnswers();
    }
}

} // namespace tests
