#pragma once

#include "game/core/Core.h"
#include "game/core/GameManagersController.h"
#include "game/managers/SessionSteps.h"
#include "game/navigation/IPlayerWindows.h"
#include "platform/Error.h"
#include "platform/Loop.h"
#include "sandbox/game/GameHost.h"
#include "sandbox/web/WebHost.h"
#include "tests/TurnUntil.h"

#include <gmock/gmock.h>

#include <functional>

namespace tests {

/// A whole client without pictures, against the sandbox: sessions begin and end as on a phone.
class GameSession : public testing::Test {
protected:
    /// When it is quiet, nothing opens by itself.
    explicit GameSession(bool isQuiet = false);
    ~GameSession() override;

    void begin();
    /// Begins, and answers true once all managers run.
    bool start();
    bool isRunning() { return game::core::GameManagersController::getInstance().allManagersInited() && game.isStarted; }
    bool until(const std::function<bool()>& isDone) { return tests::turnUntil(loop, isDone); }

    class Game : public game::core::IGame {
    public:
        void init(platform::Callback<void()> completeHandler) override {
            isInited = true;
            completeHandler();
        }
        bool inited() const override { return isInited; }
        void start() override {
            isStarted = true;
            if (started)
                started();
        }
        bool isReadyToShow() const override { return true; }
        void whenReadyToShow(platform::Callback<void()>) override {}
        game::core::InputLocks& inputLocks() override { return locks; }

        game::core::InputLocks locks;
        bool isInited = false;
        bool isStarted = false;
        std::function<void()> started; ///< What else begins with it.
    };

    /// Writes down what the player would see.
    class Screen : public game::core::IGameWindows,
                   public game::navigation::IPlayerWindows,
                   public launcher::IPlatformLoader {
    public:
        std::vector<std::string> log;
        platform::Callback<void()> closeRateGame;
        platform::Callback<void()> closePersonalOption;

        void showFatalError(const std::string& text) override { log.push_back("fatal " + text); }
        void hideFatalError() override {}
        void showError(const std::string& title) override { log.push_back("error " + title); }
        void showServerSoftStop() override { log.emplace_back("server stops"); }
        void showSoftStopNotice() override { log.emplace_back("server will stop"); }
        void showNotEnoughResource(int id) override { log.push_back("not enough " + std::to_string(id)); }
        void showBuyResource(int id) override { log.push_back("buy " + std::to_string(id)); }
        void showLockedContent(int id) override { log.push_back("locked " + std::to_string(id)); }
        void showIntroduction(platform::Callback<void()> passed) override { passed(); }
        void showNewsExpired() override { log.emplace_back("news expired"); }
        void showOfferExpired() override { log.emplace_back("offer expired"); }
        void showEventExpired(platform::Callback<void()> closed) override {
            log.emplace_back("event expired");
            closed();
        }
        bool isNewLevelBroken = false;
        bool showNewLevel() override {
            if (isNewLevelBroken)
                throw platform::Error("a broken window");
            log.emplace_back("new level");
            return true;
        }
        void showRateGame(platform::Callback<void()> closed) override {
            log.emplace_back("rate the game");
            closeRateGame = std::move(closed);
        }
        bool showPersonalOption(
            int id, const std::optional<corelib::CountdownData>&, platform::Callback<void()> closed) override {
            log.push_back("offer " + std::to_string(id));
            closePersonalOption = std::move(closed);
            return true;
        }
        void showStoreUnavailable() override { log.emplace_back("no store"); }
        void showPetIsHungry() override { log.emplace_back("hungry"); }
        void showNoFreePetSlots() override { log.emplace_back("no place for a pet"); }
        void showNoFreeRuneSlots() override { log.emplace_back("no place for a rune"); }
        void closeMergeKey() override { log.emplace_back("no merge key"); }
        void closeInfoWindows() override {}

        void showError(const std::string& text, bool needStartupInfo) override {
            log.push_back("fatal " + text + (needStartupInfo ? ", when will it be back?" : ""));
        }
        void clearDisplayList() override {}
        std::string localeText(std::string_view key) const override { return std::string(key); }
    };

    /// The store's page, for who rates the game.
    class Store : public launcher::IPlatformDataProvider {
    public:
        int visits = 0;
        void rateInStore() override { ++visits; }

    protected:
        Store() = default;
    };

    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    std::string folder;
    sandbox::web::WebHost web{{.staticFolder = "", .dictionaryFolder = DICTIONARIES_FOLDER, .port = 0}};
    sandbox::game::GameServer server;
    std::shared_ptr<sandbox::game::GameHost> host = platform::create<sandbox::game::GameHost>(server);

    Game game;
    Screen screen;
    std::shared_ptr<Store> store = platform::create<Store>();
    game::managers::SessionSteps steps;
};

} // namespace tests
