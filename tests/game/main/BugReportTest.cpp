#include "corelib/console/Console.h"
#include "display/Image.h"
#include "game/core/Core.h"
#include "game/managers/UserManager.h"
#include "platform/formats/Archive.h"
#include "platform/formats/Picture.h"
#include "sandbox/game/Player.h"
#include "tests/Base64.h"
#include "tests/game/main/ClientTest.h"

#include <gmock/gmock.h>

using sandbox::web::WebHost;
using testing::HasSubstr;
using testing::Not;

/// The player writes to the support desk, which is the sandbox's.
class BugReportTest : public tests::ClientTest {
protected:
    void open() {
        pause();
        touch(27, 1053); // The beetle in the corner, once its picture is there.
        pause();
    }
    void fillIn() {
        touch(600, 540);
        run(0.3);
        takePicture("report_subjects");
        touch(600, 540 + 54); // The second of the list, which lies over its field.
        run(0.2);
        touch(1000, 540);
        type("me@example.org "); // As a phone's keyboard completes it.
        touch(800, 660);
        type("My stones are gone");
        run(0.2);
    }
    WebHost::Fields sent() {
        for (const auto& request : webHost.requests())
            if (request.path.starts_with(WebHost::SUPPORT) && request.fields.at("action") == "sendTicket")
                return request.fields;
        return {};
    }
};

TEST_F(BugReportTest, theButtonTouchesNothingOfTheGame) {
    start();
    ASSERT_TRUE(runToHome());
    int touches = 0;
    const auto below = display->stage().add<display::Quad>(200.0, 1080.0);
    below->addEventListener(display::TouchEvent::TOUCH, [&] { ++touches; });
    open();
    EXPECT_EQ(touches, 0);
    EXPECT_FALSE(isTouchable()) << "the report has opened";
}

TEST_F(BugReportTest, whatIsReportedStaysOpenBelow) {
    start();
    ASSERT_TRUE(runToHome());
    goBack();
    ASSERT_TRUE(runToText("Stay"));
    open();
    fillIn();
    touch(860, 300); // Beside the window below.
    pause();
    EXPECT_TRUE(isShown("Stay"));
}

TEST_F(BugReportTest, aHandThatRestsOnTheButtonReportsNothing) {
    start();
    ASSERT_TRUE(runToHome());
    pause();
    finger(platform::PointerEvent::DOWN, {27, 1053});
    run(1);
    finger(platform::PointerEvent::CANCEL, {27, 1053}); // Another one plays.
    run(1);
    EXPECT_TRUE(isTouchable());
}

TEST_F(BugReportTest, arrivesWithPictureAndLogAndWithoutSecrets) {
    start();
    ASSERT_TRUE(runToHome());
    open();
    takePicture("report");
    fillIn();
    takePicture("report_filled");
    touch(860, 850);
    ASSERT_TRUE(runUntil([&] { return !sent().empty(); }));
    const auto fields = sent();
    EXPECT_EQ(fields.at("subject"), "Payments");
    EXPECT_EQ(fields.at("type"), "2");
    EXPECT_EQ(fields.at("email"), "me@example.org");
    EXPECT_EQ(fields.at("userName"), game::managers::UserManager::getInstance().nick());
    EXPECT_THAT(fields.at("text"), HasSubstr("My stones are gone"));

    const auto zip = platform::ZipArchive::read(tests::decodeBase64(fields.at("zip")));
    ASSERT_TRUE(zip);
    const auto* picture = zip->find("screenshot.jpg");
    ASSERT_TRUE(picture);
    EXPECT_TRUE(platform::decodePicture(picture->bytes));
    const auto* log = zip->find("log_current.txt");
    ASSERT_TRUE(log);
    EXPECT_THAT(log->bytes, HasSubstr("GetStartUserInfo"));
    const std::string key = server->players().begin()->second.deviceKey;
    ASSERT_GT(key.size(), 8u);
    EXPECT_THAT(log->bytes, Not(HasSubstr(key)));

    pause();
    EXPECT_FALSE(isTouchable());
    EXPECT_TRUE(runUntil([&] { return isTouchable(); }, 10)) << "it closes by itself";
    tap("Medals");
    pause();
    EXPECT_TRUE(isShown("Medals"));
}

TEST_F(BugReportTest, aNickThatWasCutWithinALetterArrivesSound) {
    start();
    ASSERT_TRUE(runToHome());
    server->findPlayer(game::managers::UserManager::getInstance().userId())->nick = "Ember\xD0";
    game::core::Core::reinit();
    run(1);
    ASSERT_TRUE(runToHome());
    open();
    fillIn();
    touch(860, 850);
    ASSERT_TRUE(runUntil([&] { return !sent().empty(); }));
    EXPECT_EQ(sent().at("userName"), "Ember\uFFFD");
    const auto zip = platform::ZipArchive::read(tests::decodeBase64(sent().at("zip")));
    ASSERT_TRUE(zip);
    const auto& log = zip->find("log_current.txt")->bytes;
    EXPECT_THAT(log, HasSubstr("Ember\uFFFD"));
    EXPECT_EQ(log.find("Ember\xD0"), std::string::npos);
}

TEST_F(BugReportTest, canBeSentAgainWhenItDidNotGoThrough) {
    start();
    ASSERT_TRUE(runToHome());
    open();
    fillIn();
    webHost.misbehave(WebHost::SUPPORT, {.status = 503});
    touch(860, 850);
    run(1);
    takePicture("report_not_sent");
    run(3);
    webHost.misbehave(WebHost::SUPPORT, {});
    const auto before = webHost.requests().size();
    touch(860, 850);
    ASSERT_TRUE(runUntil([&] { return webHost.requests().size() > before; }));
    EXPECT_THAT(webHost.requests().back().fields.at("text"), HasSubstr("My stones are gone"));
    EXPECT_TRUE(runUntil([&] { return isTouchable(); }, 10));
}

TEST_F(BugReportTest, isThereWhenTheGameIsStuck) {
    start();
    ASSERT_TRUE(runToHome());
    stopServer();
    run(20);
    corelib::Console::executeCommand("debug buttons on");
    touch(20, 20);
    EXPECT_FALSE(display->isStarted());
    open();
    open(); // One is enough.
    fillIn();
    takePicture("report_stuck");
    touch(860, 850);
    EXPECT_TRUE(runUntil([&] { return !sent().empty(); }));
    pause();
    run(4); // It closes by itself.
    touch(20, 20);
    EXPECT_TRUE(display->isStarted());
    corelib::Console::executeCommand("debug buttons off");
}

TEST_F(BugReportTest, goesByItselfWhenNobodyCanRead) {
    start();
    ASSERT_TRUE(runToHome());
    pause();
    webHost.misbehave(WebHost::SUPPORT, {.status = 503});
    open();
    EXPECT_FALSE(isTouchable());
    run(3);
    EXPECT_TRUE(isTouchable());
}
