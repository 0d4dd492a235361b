#include "game/managers/NewsManager.h"
#include "game/managers/ScreenManager.h"
#include "game/managers/UserManager.h"
#include "tests/game/main/ClientTest.h"

using game::managers::NewsManager;
using game::managers::ScreenManager;
using game::managers::UserManager;

class NewsTest : public tests::ClientTest {
protected:
    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        run(1); // Until the loading screen has gone.
    }
};

TEST_F(NewsTest, whatIsNewIsReadAndItsGiftTaken) {
    const int coins = UserManager::getInstance().resources().coins();
    const auto news = NewsManager::getInstance().filterAndGetActualNews();
    ASSERT_GE(news.size(), 4);
    EXPECT_TRUE(news[0]->needsAttention());
    tap("News");
    ASSERT_TRUE(runToText(news[0]->contentData().text));
    run(1.5);
    takePicture("news");
    tap("Take");
    run(1);
    EXPECT_EQ(UserManager::getInstance().resources().coins(), coins + 200);
    EXPECT_FALSE(news[0]->needsAttention());

    tap(330, 500); // Another one, which only leads somewhere.
    run(1);
    takePicture("news_button");
    tap("To the settings");
    ASSERT_TRUE(runUntil([] { return ScreenManager::getInstance().currentScreenName() == "settings"; }, 5));
}
