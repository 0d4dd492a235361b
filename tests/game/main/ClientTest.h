#pragma once

#include "corelib/Logger.h"
#include "display/Display.h"
#include "launcher/Application.h"
#include "sandbox/game/GameHost.h"
#include "sandbox/web/WebHost.h"

#include <gtest/gtest.h>

#include <optional>
#include <set>

namespace tests {

/// What the client itself calls an error, from its first start on. What the world did to it is none.
class ClientErrors : public corelib::ILoggerOutput {
public:
    ClientErrors() { corelib::Logger::registerOutput(this); }
    ~ClientErrors() override { corelib::Logger::unregisterOutput(this); }
    void addMessage(const corelib::LoggerMessage& message) override;

    std::string texts;
    std::set<std::string> provoked; ///< Parts of lines that are no fault of the client.
};

/// The whole client on a phone of its own, and the sandbox beside it, all on a clock that the test turns.
///
/// Between them lies a phone's line: answers, events and files come late, each for itself. DUEL_LINE=tram runs a test
/// through another one, LINE_SEED=7 with other delays. A line in the log that says "error" fails the test, unless it
/// says that it provokes it.
///
/// With DUEL_PICTURES=FOLDER each `takePicture` writes one there, for whoever wants to look; with
/// DUEL_SIZES="1720x1080 2340x1080" as other screens show it, with DUEL_LANGUAGE=ru in that language too.
class ClientTest : public testing::Test {
protected:
    static constexpr display::Point ARROW{60, 50}; ///< Of the header, which leads back.

    ClientTest();
    ~ClientTest() override;

    /// "near", "home", "mobile" or "tram", from now on; the same delays for each seed.
    void setLine(const std::string& name, unsigned seed = 1);
    /// Lines of the client's log with this text are the doing of the test. Everything may be, without one.
    void provoke(const std::string& text = "") { errors.provoked.insert(text); }

    /// One pays with money there; the server hands over the goods.
    void openStore();

    /// The program begins, with what an earlier run left in its storage.
    void start(int width = 1720, int height = 1080);
    void stop();
    void run(double seconds);
    /// Until nothing, pictures too, has been on its way from the servers for a second.
    void pause();
    /// False when it takes longer.
    bool runUntil(const std::function<bool()>& condition, double mostSeconds = 60);
    static std::string screen();
    /// Until the player can use it.
    bool runToScreen(const std::string& name, double mostSeconds = 60);
    /// Until the home screen can be seen and used.
    bool runToHome(double mostSeconds = 60);

    /// As the player would, one after the other.
    void closeWindows();
    /// Back through whatever is open, also what opens on the way.
    bool goHome(double mostSeconds = 60);

    /// Until the player can read this.
    bool runToText(const std::string& text, double mostSeconds = 60);

    /// All that the player can read: what the loading screen says, or else what the game does.
    std::string shownText() const;
    bool isShown(const std::string& text) const { return shownText().find(text) != std::string::npos; }
    bool isTouchable() const;
    /// Pictures that have a place on the screen and are not there.
    int missingPictures() const;

    /// On the stage, as soon as it can be touched.
    void tap(double x, double y);
    /// As soon as it is there and nothing keeps a finger from it.
    void tap(const std::string& text);
    /// Twice at the same place, whatever the first touch has changed there.
    void tapTwice(const std::string& text);
    /// Now, whatever comes of it.
    void touch(double x, double y);
    void drag(display::Point from, display::Point to); ///< On the stage.
    void finger(std::string_view type, display::Point onStage);
    void type(const std::string& text);
    void press(int key);
    void goBack(); ///< With the back key, as soon as that is heard.
    void takePicture(const std::string& name);

    /// The server as another process would be: gone, and back with what it wrote down.
    void stopServer();
    void startServer();

    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    std::string folder;
    sandbox::web::WebHost webHost;
    std::unique_ptr<sandbox::game::GameServer> server;
    std::shared_ptr<sandbox::game::GameHost> gameHost;
    std::shared_ptr<platform::Window> window;
    std::shared_ptr<display::Display> display;
    std::shared_ptr<launcher::Application> application;
    launcher::MainFactory createMain; ///< What the next start runs.
    ClientErrors errors;

private:
    bool isLoadingShown() const;
    bool isAnythingUnderWay() const;
    std::optional<display::Point> waitFor(const std::string& text);
    std::optional<display::Point> reachablePlaceOf(const std::string& text) const;

    int _width = 0;
    int _height = 0;
    int _gamePort = 0;
    std::string _lineName;
    unsigned _lineSeed = 1;
};

} // namespace tests
