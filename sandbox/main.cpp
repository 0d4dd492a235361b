// The client's other side on one machine, until it is stopped.
//
//     sandbox [--port NUMBER] [--descriptor FILE] [--players FILE]
//
// The descriptor is written for the client and leads it here; players are remembered in the last file. What can go
// wrong on request is told at the address that is printed.

#include "platform/Loop.h"
#include "sandbox/game/GameControl.h"
#include "sandbox/game/GameHost.h"
#include "sandbox/web/WebHost.h"

#include <nlohmann/json.hpp>

#include <csignal>
#include <cstring>
#include <fstream>
#include <iostream>

using sandbox::web::WebHost;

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

    WebHost host(
        {.staticFolder = CONTENT_FOLDER "/static", .dictionaryFolder = CONTENT_FOLDER "/dictionaries", .port = port});
    sandbox::game::GameServer server(
        std::make_shared<platform::SystemClock>(),
        {.stateFile = playersFile, .dictionaryFile = DICTIONARIES_FOLDER "/dictionary_en.bin"});
    const auto gameHost = platform::create<sandbox::game::GameHost>(server);
    auto settings = host.settings();
    settings.gamePort = gameHost->port();
    host.setSettings(settings);
    host.setFurtherControl(sandbox::game::GameControl::help(server), [&](const WebHost::Fields& fields) {
        sandbox::game::GameControl::obey(server, *gameHost, fields);
    });

    if (!descriptorFile.empty())
        std::ofstream(descriptorFile) << nlohmann::json(host.descriptor()).dump(1) << "\n";
    std::cout << "The sandbox is open. Trouble on request: " << host.address() << WebHost::CONTROL << std::endl;
    loop.run();
    return 0;
}
