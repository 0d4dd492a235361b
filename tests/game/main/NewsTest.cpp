#include "game/dictionary/DictionariesManager.h"
#include "game/managers/NewsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/screens/news/UserNewsView.h"
#include "proto/events.pb.h"
#include "tests/game/main/ClientTest.h"
#include "tests/game/main/FindViews.h"
#include "toolkit/component/groups/scrollable/VerticalScrollableGroup.h"

namespace events = proto::events;
using game::managers::NewsManager;
using game::managers::UserManager;
using game::navigation::ScreenManager;

class NewsTest : public tests::ClientTest {
protected:
    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        pause(); // Until the loading screen has gone.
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
    pause();
    EXPECT_EQ(UserManager::getInstance().resources().coins(), coins + 200);
    EXPECT_FALSE(news[0]->needsAttention());

    tap(330, 500); // Another one, which only leads somewhere.
    pause();
    takePicture("news_button");
    for (const char* language : {"ru", "en"}) {
        game::dic().chooseLocale(language);
        pause();
    }
    tap("To the settings"); // It is still the one that he was reading.
    ASSERT_TRUE(runUntil([] { return ScreenManager::getInstance().currentScreenName() == "settings"; }));
}

TEST_F(NewsTest, theWordThatTheyTellIsTheRightOne) {
    tap("News");
    pause();
    tap("A word for a gift");
    ASSERT_TRUE(runToText("The word is STARS")) << shownText();
    tap("Enter it");
    pause();
    tap(1090, 515); // The field for it.
    type("Stars");
    tap("Use");
    EXPECT_TRUE(runToText("The code was right")) << shownText();
    run(2);
    takePicture("news_gift");
}

TEST_F(NewsTest, whatIsReadWhileTheListIsOnItsWayStaysRead) {
    server->misbehave<events::getUserNews>({.times = 1, .delayMilliseconds = 6'000});
    ScreenManager::getInstance().openScreenByName("settings");
    pause();
    ASSERT_TRUE(goHome()); // It asks for the list.
    tap("News");
    tap("Take");
    run(10);
    EXPECT_FALSE(NewsManager::getInstance().filterAndGetActualNews().at(0)->needsAttention());
    press(platform::Key::BACK);
    run(5);
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "main");
}

TEST_F(NewsTest, whatIsNotInThePlayersLanguageIsNoNewsToHim) {
    const size_t count = NewsManager::getInstance().filterAndGetActualNews().size();
    events::NewNewsEvent event;
    auto& news = *event.mutable_news();
    news.set_news_id(4711);
    news.set_is_show_forcibly(true);
    news.set_expires(3600);
    news.set_content(R"({"ru":{"title":"Только по-русски"}})");
    server->tell(UserManager::getInstance().userId(), events::ModId::MODULE_ID, events::EventIds::NEW_NEWS, &event);
    pause();
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "main") << "it does not open by itself";
    EXPECT_EQ(NewsManager::getInstance().filterAndGetActualNews().size(), count);

    tap("News");
    ASSERT_TRUE(runToText("Take"));
    server->misbehave<events::readNews>({.errorCode = 0}); // It knows no such news.
    game::dic().chooseLocale("ru");
    EXPECT_TRUE(runToText("Только по-русски"));
}

TEST_F(NewsTest, aGiftThatTheServerCouldNotGiveIsOfferedAgain) {
    tap("News");
    ASSERT_TRUE(runToText("Take"));
    pause();
    provoke("RequestError");
    server->misbehave<events::getNewsRewards>({.times = 1, .errorCode = -401});
    tap("Take");
    pause();
    closeWindows();
    const int coins = UserManager::getInstance().resources().coins();
    tap("Take");
    pause();
    EXPECT_EQ(UserManager::getInstance().resources().coins(), coins + 200);
}

TEST_F(NewsTest, eachIsReadFromItsBeginning) {
    server->misbehave<events::readNews>({.errorCode = 0}); // It knows no such news.
    std::string story;
    for (int line = 0; line < 30; ++line)
        story += "And so on\\n";
    for (const int id : {4711, 4712}) {
        events::NewNewsEvent event;
        auto& news = *event.mutable_news();
        news.set_news_id(id);
        news.set_is_show_forcibly(false);
        news.set_expires(3600);
        news.set_content(R"({"en":{"title":"Story )" + std::to_string(id) + R"(","text":")" + story + R"("}})");
        server->tell(UserManager::getInstance().userId(), events::ModId::MODULE_ID, events::EventIds::NEW_NEWS, &event);
    }
    pause();
    tap("News");
    pause();
    const auto& reading = *tests::findView<game::screens::UserNewsView>(display->stage());
    const auto& text = *tests::findView<toolkit::VerticalScrollableGroup>(reading);
    drag({1200, 900}, {1200, 200});
    run(3);
    ASSERT_LT(text.scrollOffset(), 0);
    tap("Story 4712");
    pause();
    EXPECT_EQ(text.scrollOffset(), 0);
}

TEST_F(NewsTest, aPicturesLinkMayGoAsDeepAsItLikes) {
    events::NewNewsEvent event;
    auto& news = *event.mutable_news();
    news.set_news_id(4711);
    news.set_is_show_forcibly(false);
    news.set_expires(3600);
    const std::string version = std::string(100'000, '[') + std::string(100'000, ']');
    news.set_content(R"({"en":{"title":"Story","small_picture":"{\"u\":\"a.png\",\"v\":)" + version + R"(}"}})");
    provoke("error loading texture");
    provoke("Error while downloading file");
    server->tell(UserManager::getInstance().userId(), events::ModId::MODULE_ID, events::EventIds::NEW_NEWS, &event);
    pause();
    tap("News");
    EXPECT_TRUE(runToText("Take")) << shownText();
}
