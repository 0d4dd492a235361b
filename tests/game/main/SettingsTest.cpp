#include "game/audio/AudioController.h"
#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "proto/auth.pb.h"
#include "proto/main.pb.h"
#include "tests/game/main/ClientTest.h"

#include <filesystem>
#include <regex>

using game::audio::AudioController;
using game::managers::UserManager;
using game::navigation::ScreenManager;

class SettingsTest : public tests::ClientTest {
protected:
    void SetUp() override { openSettings(); }

    void openSettings() {
        start();
        ASSERT_TRUE(runToHome());
        game::dictionary::DictionariesManager::getInstance().chooseLocale("en"); // Another test may have changed it.
        pause();
        tap(1660, 51); // The cog in the header.
        pause();
        ASSERT_TRUE(runUntil([&] { return isShown("Settings") && isTouchable(); })) << shownText();
    }
};

TEST_F(SettingsTest, musicAndSoundsAreSwitchedApart) {
    takePicture("settings");
    tap(790, 560);
    EXPECT_FALSE(AudioController::getMusicEnabled());
    EXPECT_TRUE(AudioController::getSoundEnabled());
    tap(930, 560);
    EXPECT_FALSE(AudioController::getSoundEnabled());
    takePicture("settings_silent");
    tap(790, 560);
    tap(930, 560);
    EXPECT_TRUE(AudioController::getMusicEnabled());
    EXPECT_TRUE(AudioController::getSoundEnabled());
    press(platform::Key::BACK);
    pause();
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "main");
}

TEST_F(SettingsTest, aFreeNameCanBeTaken) {
    server->createPlayer().nick = UserManager::getInstance().nick() + "x";
    tap("Name");
    pause();
    takePicture("settings_nick");
    tap(860, 500);
    type("x");
    EXPECT_TRUE(runToText("Somebody has this name already"));
    takePicture("settings_nick_taken");
    tap("Change");
    EXPECT_TRUE(isShown("Somebody has this name already")) << "the button waits for a name that can be had";
    tap(860, 500);
    type("y "); // As a phone's keyboard ends a word.
    EXPECT_TRUE(runToText("This name is free"));
    const std::string nick = UserManager::getInstance().nick() + "xy";
    tap("Change");
    EXPECT_TRUE(runToHome());
    EXPECT_TRUE(isShown(nick + "\n"));
}

TEST_F(SettingsTest, whoFetchesRubiesForHisNameCanTakeIt) {
    auto& player = *server->findPlayer(UserManager::getInstance().userId());
    player.isNickChanged = true; // The next name costs something.
    player.balance = {0, 0};
    tap("Name");
    pause();
    tap(860, 500);
    type("x");
    ASSERT_TRUE(runToText("This name is free"));
    const std::string nick = UserManager::getInstance().nick() + "x";
    tap("Change");
    tap("Get more");
    ASSERT_TRUE(runUntil([] { return ScreenManager::getInstance().currentScreenName() == "shop"; }));
    player.balance = {0, 100};
    goBack();
    ASSERT_TRUE(runToText("This name is free"));
    tap("Change");
    EXPECT_TRUE(runToHome()) << shownText();
    EXPECT_EQ(UserManager::getInstance().nick(), nick);
}

TEST_F(SettingsTest, aCodeBringsAGiftOnce) {
    const auto coins = [] { return UserManager::getInstance().resources().coins(); };
    const int before = coins();
    tap("Code");
    pause();
    takePicture("settings_promo");
    const auto use = [&](const std::string& code) {
        tap(1090, 515); // Behind its last letter.
        for (int i = 0; i < 10; ++i)
            press(platform::Key::BACKSPACE);
        type(code);
        tap("Use");
    };
    use("OLD");
    EXPECT_TRUE(runToText("This code has expired"));
    takePicture("settings_promo_refused");
    use("Welcome ");
    ASSERT_TRUE(runUntil([] { return ScreenManager::getInstance().currentScreenName() == "promoCodeRewards"; }))
        << shownText();
    EXPECT_TRUE(runToText("500")) << shownText();
    takePicture("promo_rewards");
    EXPECT_EQ(coins(), before + 500);
    press(platform::Key::BACK); // Only the button closes it.
    pause();
    tap("Take");
    pause();
    ASSERT_EQ(ScreenManager::getInstance().currentScreenName(), "settings");
    EXPECT_TRUE(isShown("Enter the code"));
    use("WELCOME");
    EXPECT_TRUE(runToText("You have used this code"));
    EXPECT_EQ(coins(), before + 500);
}

TEST_F(SettingsTest, aCodeThatIsSentTwiceBringsItsGiftOnce) {
    tap("Code");
    pause();
    tap(1090, 515);
    type("WELCOME");
    server->misbehave<proto::main::getBalance>({.times = 1, .delayMilliseconds = 6'000});
    UserManager::getInstance().requestGetBalance(); // The code waits behind it.
    tap("Use");
    run(1.5);
    game::core::Core::game().inputLocks().releaseAll(); // As whenever an answer fails.
    tap("Use");
    EXPECT_TRUE(runToText("500")) << shownText();
    tap("Take");
    EXPECT_TRUE(runToText("Enter the code"));
}

TEST_F(SettingsTest, aKeyThatComesLateFindsWhoAskedForIt) {
    server->misbehave<proto::auth::generateMergeKey>({.delayMilliseconds = 3'000});
    const auto isKeyShown = [&] { return isShown("Give it to nobody"); };
    tap("Devices");
    tap("Get a key");
    run(1);
    touch(1125, 600);
    press(platform::Key::BACK); // He would be elsewhere when it comes.
    ASSERT_TRUE(runUntil(isKeyShown));
    pause();
    EXPECT_EQ(ScreenManager::getInstance().currentScreenName(), "settings");
    tap(20, 500);
    pause();
    EXPECT_TRUE(isKeyShown()) << "it must not go before he has read it";
    press(platform::Key::BACK);
    pause();
    EXPECT_FALSE(isKeyShown());
}

TEST_F(SettingsTest, twoDevicesShareOneAccount) {
    const int firstUser = UserManager::getInstance().userId();
    tap("Devices");
    pause();
    takePicture("settings_merge");
    tap("Get a key");
    pause();
    takePicture("settings_merge_key");
    std::smatch key;
    const std::string all = shownText();
    ASSERT_TRUE(std::regex_search(all, key, std::regex("\\b[0-9a-f]{8}\\b"))) << all;
    stop();

    std::filesystem::remove_all(folder + "/storage"); // Another device.
    openSettings();
    const int secondUser = UserManager::getInstance().userId();
    ASSERT_NE(secondUser, firstUser);
    tap("Devices");
    pause();
    tap(1125, 600);
    type(key.str() + " ");
    tap("Join");
    pause();
    takePicture("settings_merge_choice");
    tap("Keep this"); // The last of them, on the right.
    ASSERT_TRUE(runUntil([&] { return UserManager::getInstance().userId() == firstUser; }));
    ASSERT_TRUE(runToText("it is all here now"));
    tap("Continue");
    EXPECT_TRUE(runToHome());
}
