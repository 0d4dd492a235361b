// The client's other side on one machine, until it is stopped.
//
//     sandbox [--port NUMBER] [--descriptor FILE] [--players FILE]
//
// The descriptor is written for the client and leads it here; players are remembered in the last file, and beside it
// the ports, so that running clients find a restarted server. What can go wrong on request is told at the address that
// is printed.

#include "platform/Error.h"
#include "platform/Loop.h"
#include "sandbox/Files.h"
#include "sandbox/game/GameControl.h"
#include "sandbox/game/GameHost.h"
#include "sandbox/game/modules/Modules.h"
#include "sandbox/web/WebHost.h"

#include <nlohmann/json.hpp>

#include <csignal>
#include <cstring>
#include <fstream>
#include <iostream>

using sandbox::web::WebHost;

namespace {

/// On its old port, unless somebody else has taken it.
template <class Open>
auto openAgain(int port, Open open) {
    try {
        return open(port);
    } catch (const platform::Error&) {
        return open(0);
    }
}

} // namespace

int main(int count, char** arguments) {
    int port = 0;
    std::string descriptorFile;
    std::string playersFile;
    for (int i = 1; i < count; ++i) {
        const bool hasValue = i + 1 < count;
        if (hasValue && !std::strcmp(arguments[i], "--port")) {
            port = std::atoi(arguments[++i]);
        } else if (hasValue && !std::strcmp(arguments[i], "--descriptor")) {
            descriptorFile = arguments[++i];
        } else if (hasValue && !std::strcmp(arguments[i], "--players")) {
            playersFile = arguments[++i];
        } else {
            std::cerr << "sandbox [--port NUMBER] [--descriptor FILE] [--players FILE]\n";
            return 2;
        }
    }

    platform::Loop loop;
    static platform::Loop* running = &loop;
    for (const int signal : {SIGINT, SIGTERM})
        std::signal(signal, [](int) { running->stop(); });

    const std::string portsFile = playersFile.empty() ? "" : playersFile + ".ports";
    int webPort = 0;
    int gamePort = 0;
    std::ifstream(portsFile) >> webPort >> gamePort;

    auto host = openAgain(port ? port : webPort, [](int free) {
        return WebHost({.staticFolder = CONTENT_FOLDER "/static",
            .dictionaryFolder = CONTENT_FOLDER "/dictionaries",
            .compressedFolder = CONTENT_FOLDER "/compressed",
            .port = free});
    });
    sandbox::game::GameServer server(std::make_shared<platform::SystemClock>(),
        {.stateFile = playersFile, .dictionaryFile = DICTIONARIES_FOLDER "/dictionary_en.bin"});
    const auto gameHost =
        openAgain(gamePort, [&](int free) { return platform::create<sandbox::game::GameHost>(server, free); });
    auto settings = host.settings();
    settings.gamePort = gameHost->port();
    host.setSettings(settings);
    host.setAdvertsListener([&](const WebHost::Fields& fields) { sandbox::game::rewardVideo(server, fields); });
    host.setReceiptJudge([&](const WebHost::Fields& fields) { return sandbox::game::acceptReceipt(server, fields); });
    host.setFurtherControl(sandbox::game::GameControl::help(server),
        [&](const WebHost::Fields& fields) { sandbox::game::GameControl::obey(server, *gameHost, fields); });

    if (!portsFile.empty())
        std::ofstream(portsFile) << host.port() << " " << gameHost->port() << "\n";
    if (!descriptorFile.empty())
        sandbox::writeFile(descriptorFile, nlohmann::json(host.descriptor()).dump(1) + "\n"); // Others wait for it.
    std::cout << "The sandbox is open. Trouble on request: " << host.address() << WebHost::CONTROL << std::endl;
    loop.run();
    return 0;
}
