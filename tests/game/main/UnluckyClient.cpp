#include "tests/game/main/UnluckyClient.h"

#include "display/Display.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/UserManager.h"
#include "platform/Application.h"
#include "proto/auth.pb.h"
#include "proto/main.pb.h"
#include "proto/system.pb.h"

namespace tests {

using game::dictionary::DictionariesManager;
using game::managers::UserManager;

void UnluckyClient::sufferSomething() {
    const int fault = below(18);
    faults += std::to_string(fault) + " ";
    switch (fault) {
    case 0:
        gameHost ? stopServer() : startServer();
        break;
    case 1:
        if (gameHost)
            gameHost->cutLines();
        break;
    case 2:
        webHost.close();
        break;
    case 3:
        webHost.misbehave("/", {.isSilent = true});
        break;
    case 4:
    case 5:
        everythingIsWellAgain();
        break;
    case 6:
        display->loseContext();
        break;
    case 7:
        platform::Application::getInstance().setActive(!platform::Application::getInstance().isActive());
        break;
    case 8:
        if (runToHome(0))
            DictionariesManager::getInstance().chooseLocale(below(2) ? "ru" : "en");
        break;
    case 9:
        stop();
        start();
        break;
    case 10:
        if (server) {
            proto::system::ConnectionClosedEvent closed;
            closed.set_disconnect_code(below(2) ? 1 : 5); // The session begins anew.
            server->tellAll(closed);
        }
        break;
    case 11:
        press(platform::Key::BACK);
        break;
    case 12:
    case 13:
        if (server)
            spoilAnAnswer();
        break;
    default:
        touch(below(1720), below(1080));
    }
    run(below(4) ? below(300) / 1000.0 : below(5));
}

void UnluckyClient::spoilAnAnswer() {
    using proto::main::CommandIds;
    constexpr int MAIN = proto::main::ModId::MODULE_ID, AUTH = proto::auth::ModId::MODULE_ID;
    const std::pair<int, int> commands[]{{MAIN, CommandIds::GET_DICTIONARIES}, {MAIN, CommandIds::GET_START_USER_INFO},
        {MAIN, CommandIds::GET_USER_STATE}, {AUTH, proto::auth::CommandIds::LOGIN_BY_DEVICE},
        {AUTH, proto::auth::CommandIds::REGISTER_BY_DEVICE}};
    const sandbox::game::GameServer::Trouble troubles[]{{.times = 1, .cutAfter = size_t(below(30))},
        {.times = 1, .isOversized = true}, {.times = 1, .isTwice = true},
        {.times = 1, .delayMilliseconds = below(9000)}};
    const auto [moduleId, commandId] = commands[below(5)];
    server->misbehave(moduleId, commandId, troubles[below(4)]);
}

void UnluckyClient::everythingIsWellAgain() {
    platform::Application::getInstance().setActive(true);
    webHost.behave();
    webHost.open();
    if (!gameHost)
        startServer();
    server->behave();
}

void UnluckyClient::startAgainIfAsked() {
    run(5);
    for (const char* request : {"Please start the game again", "Please try again a little later",
             "Please install the latest", "запустите игру снова", "попробуйте чуть позже"})
        if (isShown(request)) {
            stop();
            start();
            return;
        }
}

void UnluckyClient::expectBothSidesToAgree() {
    const auto& user = UserManager::getInstance();
    const auto* player = server->findPlayer(user.userId());
    ASSERT_NE(player, nullptr);
    EXPECT_EQ(user.nick(), player->nick);
    EXPECT_EQ(user.resources().resourcesRaw(), player->balance);
    std::map<int, int> owned;
    for (const auto& item : player->items)
        owned[item.artikulId] += item.count;
    EXPECT_EQ(game::managers::ItemsManager::getInstance().getAllItemsQuantities(), owned);
}

} // namespace tests
