#include "game/core/Core.h"
#include "game/managers/DictionariesManager.h"
#include "game/ui/windows/NoticeWindows.h"
#include "tests/game/main/ClientTest.h"

using game::core::Core;
using game::managers::DictionariesManager;
using tests::ClientTest;

class HomeTest : public ClientTest {
protected:
    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome());
    }
};

TEST_F(HomeTest, eachWindowIsWholeAndCloses) {
    for (const auto& [name, open] : std::map<std::string, std::function<void()>>{
             {"error", [] { Core::windows().showError("std::logic_error: example at Example.cpp"); }},
             {"soft_stop", [] { Core::windows().showSoftStopNotice(); }},
             {"stop_mode", [] { Core::windows().showServerSoftStop(); }},
             {"no_coins", [] { Core::windows().showNotEnoughResource(1); }},
             {"locked", [] { Core::windows().showLockedContent(8); }},
             {"text", [] { platform::create<game::ui::TextPopup>("Rewards have been taken")->open(); }},
             {"fatal", [] { Core::windows().showFatalError("The connection was lost. Connecting again..."); }},
         }) {
        open();
        run(1.2);
        takePicture("window_" + name);
        press(platform::Key::BACK);
        Core::windows().hideFatalError();
        run(3);
    }
    press(platform::Key::BACK);
    run(1);
    takePicture("window_exit");
}

TEST_F(HomeTest, theLanguageChangesInPlace) {
    DictionariesManager::getInstance().chooseLocale("ru");
    run(2);
    takePicture("home_ru");
}

