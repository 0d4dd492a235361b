#include "tests/game/managers/GameSession.h"

#include "corelib/LaunchParams.h"
#include "corelib/StageProvider.h"
#include "platform/Files.h"
#include "platform/LocalStore.h"
#include "platform/device/Device.h"
#include "services/Configuration.h"

#include <unistd.h>

#include <filesystem>

namespace tests {

using corelib::LaunchParams;
using game::core::Core;

GameSession::GameSession(bool isQuiet)
    : folder(testing::TempDir() + "game_session" + std::to_string(getpid())),
      server(clock, {.stateFile = "", .dictionaryFile = DICTIONARIES_FOLDER "/dictionary_en.bin", .isQuiet = isQuiet}) {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder + "/package");
    platform::Files::setRoots(folder + "/package", folder + "/storage");
    platform::LocalStore::getInstance().reload();
    platform::Device::setLanguage("en");
    corelib::StageProvider::init(nullptr); // In the foreground, without a window.

    LaunchParams::setVersion("1.0.0");
    auto& configuration = services::Configuration::getInstance();
    configuration.processConfig("<config><urls><internetTest>probe.txt</internetTest></urls><content><static>" +
                                web.address() + "/static</static><dic>" + web.address() +
                                "/dictionaries</dic></content><server><host>127.0.0.1</host><port>" +
                                std::to_string(host->port()) + "</port></server></config>");
    configuration.init();
}

GameSession::~GameSession() {
    Core::destroy();
    until([] { return true; });
    host->dispose();
    services::Configuration::destroyInstance();
    std::filesystem::remove_all(folder);
}

void GameSession::begin() {
    game.isStarted = false;
    Core::init({game, screen, steps, screen, store,
        [](platform::TcpHandlers handlers) { return platform::create<platform::TcpConnection>(std::move(handlers)); },
        {}});
}

bool GameSession::start() {
    begin();
    return until([this] { return isRunning(); });
}

} // namespace tests
