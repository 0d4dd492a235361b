#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenParams.h"
#include "tests/game/main/ClientTest.h"

using game::navigation::RatingScreenParams;
using game::navigation::ScreenManager;

class LadderTest : public tests::ClientTest {
protected:
    void begin(int width = 1720, int height = 1080) {
        start(width, height);
        ASSERT_TRUE(runToHome()) << shownText();
        pause(); // Until the loading screen has gone.
    }
    void setRating(int rating) {
        server->orders().at("rating").second(std::to_string(rating));
        pause();
    }
    void open(int deltaRating = 0, int lastTopPlace = 0) {
        ASSERT_TRUE(ScreenManager::getInstance().openScreenByName(
            "rating", std::make_shared<RatingScreenParams>(deltaRating, lastTopPlace)));
        pause();
    }
};

TEST_F(LadderTest, theLadderShowsWhereThePlayerStandsAndWhatHeMayTake) {
    begin();
    setRating(420);
    open();
    takePicture("ladder");
    EXPECT_TRUE(runToText("420")) << shownText();
    tap("Take");
    pause();
    takePicture("ladder_taken");
    drag({860, 300}, {860, 900});
    pause();
    takePicture("ladder_above");
    drag({860, 900}, {860, 300});
    drag({860, 900}, {860, 300});
    pause();
    takePicture("ladder_below");
}

TEST_F(LadderTest, afterADuelItClimbsAndGoesWhenNothingIsToBeTaken) {
    begin();
    setRating(60);
    open(30);
    EXPECT_TRUE(runUntil([] { return screen() == "main"; }, 10));
    setRating(430);
    open(30);
    takePicture("ladder_climbing");
    run(4);
    EXPECT_EQ(screen(), "rating") << "a reward waits";
    EXPECT_TRUE(isTouchable());
}

TEST_F(LadderTest, theBestStandByTheirPlaces) {
    begin();
    setRating(2500);
    open(30, 12);
    takePicture("ladder_chaos");
    EXPECT_TRUE(runUntil([&] { return isTouchable(); }, 10));
    takePicture("ladder_chaos_after");
}
