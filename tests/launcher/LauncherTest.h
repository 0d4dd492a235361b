#pragma once

#include "display/Display.h"
#include "launcher/Application.h"
#include "platform/device/LocalServices.h"
#include "sandbox/web/WebHost.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

namespace launcher {

/// A phone with its own storage, and a web host on the same loop; the test turns the clock.
class LauncherTest : public testing::Test {
protected:
    using Files = std::map<std::string, std::string>; ///< Paths, and a digest of each file.

    LauncherTest();
    ~LauncherTest() override;

    /// The program begins, with what an earlier run left in the storage.
    void start();
    /// It ends here, whatever it was doing.
    void kill();
    /// Starts and goes on until the game has been made; false when it never is.
    bool startToGame();

    bool isGameMade() const { return gameStarts > 0; }
    /// Of the loading screen, from the uppermost line to the lowest.
    std::string shownText() const;
    void touchButton(std::string_view end);
    /// What the web host was asked for below "/static/", without the query.
    std::vector<std::string> fetched() const;

    /// The synchronised files in the storage, and those that the host serves.
    Files storedFiles() const;
    void serve(const std::string& path, const std::string& bytes);

    /// A picture of the window for whoever wants to look, when DUEL_PICTURES names a folder.
    void takePicture(const std::string& name);

    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    sandbox::web::WebHost host{{}};
    Files served;
    std::string folder;

    std::shared_ptr<platform::Window> window;
    std::shared_ptr<display::Display> display;
    std::shared_ptr<Application> application;
    int gameStarts = 0;
    bool canMakeGame = true;
};

} // namespace launcher
