#include "console/MobileConsoleController.h"
#include "corelib/Logger.h"
#include "corelib/console/Console.h"
#include "display/Image.h"
#include "display/TextInputField.h"
#include "tests/display/DisplayFixture.h"

#include <cstdlib>
#include <fstream>

using corelib::Console;
using corelib::Logger;

namespace {

class MobileConsoleTest : public display::DisplayFixture {
protected:
    MobileConsoleTest() : DisplayFixture(1000, 500) {
        Console::setView(nullptr);
        console::MobileConsoleController::init();
        display->start();
        frames(1);
    }
    ~MobileConsoleTest() override { Console::setView(nullptr); }

    /// L and R are the outermost points that count, "." is the middle, a blank is a pause.
    void tapEdges(const std::string& taps) {
        for (const char each : taps) {
            if (each == ' ')
                clock->advance(1501);
            else
                tap(each == 'L' ? 199 : each == 'R' ? 801 : 500, 400);
        }
    }
    void tapButton() { tap(500, 30); }
    void type(const std::string& text) {
        platform::TextInputEvent typed(text);
        window->dispatchEvent(typed);
    }
    void unlockAndShow() {
        tapEdges("LLRLLRLLR");
        tapButton();
        ASSERT_TRUE(Console::isShown());
    }
    const std::string& typed() { return display->focus()->text(); }

    /// Written where the environment says, for looking at.
    void keepPicture(const std::string& name) {
        if (const char* folder = std::getenv("DUEL_PICTURES"))
            std::ofstream(std::string(folder) + "/" + name + ".png") << platform::encodePng(display->takePicture());
    }
};

} // namespace

TEST_F(MobileConsoleTest, opensByItsTapsAlone) {
    const std::pair<const char*, bool> cases[] = {
        {"LLRLLRLL", false}, {"LLRLLRLLL", false}, {"LLRLL RLLR", false}, {" RRLLR.LLR..LLR", true}};
    for (const auto& [taps, isOpen] : cases) {
        tapEdges(taps);
        tapEdges(" ");
        tapButton();
        EXPECT_EQ(Console::isShown(), isOpen) << taps;
    }
    tapButton();
    EXPECT_FALSE(Console::isShown());
}

TEST_F(MobileConsoleTest, runsCommandsThatAreTypedAndRemembersThem) {
    display->stop(true); // Whatever the game does.
    unlockAndShow();
    std::string heard;
    Console::registerCommand(
        "echo", [&](const Console::Arguments& arguments) { return heard += arguments.at(0), true; });
    for (const char* word : {"one", "two"}) {
        type(std::string("echo ") + word);
        key(platform::Key::ENTER);
    }
    EXPECT_EQ(heard, "onetwo");
    EXPECT_EQ(typed(), "");
    key(platform::Key::UP);
    key(platform::Key::UP);
    EXPECT_EQ(typed(), "echo one");
    key(platform::Key::DOWN);
    type("!");
    EXPECT_EQ(typed(), "echo two!");
    tapButton();
    EXPECT_EQ(display->focus(), nullptr);
}

TEST_F(MobileConsoleTest, showsTheLogAndTheDevice) {
    Console::setTagColor(">>> ServerRequest", 0x00FFA9);
    for (int i = 0; i < 40; ++i)
        Logger::logInfo("Main", "line " + std::to_string(i) + (i % 9 ? "" : std::string(300, '.')));
    Logger::logInfo(">>> ServerRequest", "shopBuyItem {id: 5}");
    Logger::logWarning("Картинки", "не найдена: ui/chest.png");
    Logger::logError("Shop", "no price\nat Shop::open()");
    const auto game = display->createRoot<display::Quad>(1000, 500, 0x3355AA);
    frames(1);
    EXPECT_EQ(pixel(300, 300), 0x3355AAu);
    unlockAndShow();
    tap(990, 30);
    frames(2);
    keepPicture("console");
    EXPECT_EQ(pixel(300, 495), 0x222222u) << "the line for commands";
    EXPECT_EQ(pixel(999, 20), 0xBBBBBBu) << "the frame of the panel";
    tapButton();
    EXPECT_EQ(pixel(300, 300), 0x3355AAu);
}
