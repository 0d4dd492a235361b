#pragma once

#include "display/FrameClock.h"
#include "game/managers/NewsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "tests/game/managers/GameSession.h"
#include "tests/game/navigation/Screens.h"

namespace tests {

/// A player on the main screen, while the world goes on around him.
class HomeSession : public GameSession {
protected:
    using ScreenManager = game::navigation::ScreenManager;
    using UserManager = game::managers::UserManager;

    Screens screens;
    bool areNewsRead = true; ///< The important ones, which would open by themselves.
    UserManager& user = UserManager::getInstance();
    std::shared_ptr<platform::EventDispatcher> listener = platform::create<platform::EventDispatcher>();

    HomeSession() {
        screens.isQuick = true;
        ScreenManager::getInstance().setScreensContainer(&screens);
        ScreenManager::getInstance().setScreenFactory(&screens);
    }
    ~HomeSession() override {
        game::core::Core::destroy();
        ScreenManager::getInstance().setScreensContainer(nullptr);
    }

    bool comeHome() {
        game.started = [this] {
            if (areNewsRead)
                readImportantNews();
            open("main");
        };
        return start();
    }
    bool open(const std::string& name) { return ScreenManager::getInstance().openScreenByName(name); }
    sandbox::game::Player& player() { return *server.findPlayer(user.userId()); }

    /// Also those that the client has not asked for yet.
    void readImportantNews() {
        player().newsFlags[1] = 3;
        auto& manager = game::managers::NewsManager::getInstance();
        while (const auto news = manager.getFirstImportantUnreadNews())
            manager.readNews(news);
    }

    /// What the server has told is heard, what was asked for it is answered, and what follows has happened.
    void settle() {
        for (int i = 0; i < 3; ++i) {
            bool isAnswered = false;
            user.requestGetUserInfo({listener.get(), [&](UserManager::StartUserInfo&) { isAnswered = true; }});
            EXPECT_TRUE(until([&] { return isAnswered; }));
        }
    }
    void passSeconds(int seconds) {
        for (int i = 0; i < seconds; ++i) {
            clock->advance(1000);
            display::FrameClock::game().advance(1);
        }
        settle();
    }
    void order(const std::string& name, const std::string& wish) {
        server.orders().at(name).second(wish);
        settle();
    }
};

} // namespace tests
