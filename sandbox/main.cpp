// The client's other side on one machine, until it is stopped.
//
//     sandbox [--port NUMBER] [--descriptor FILE]
//
// FILE is written for the client: an application descriptor that leads it here. What can go wrong on request is told
// at the address that is printed.

#include "platform/Loop.h"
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
    for (int i = 1; i < count; ++i) {
        const bool hasValue = i + 1 < count;
        if (hasValue && !std::strcmp(arguments[i], "--port")) {
            port = std::atoi(arguments[++i]);
        } else if (hasValue && !std::strcmp(arguments[i], "--descriptor")) {
            descriptorFile = arguments[++i];
        } else {
            std::cerr << "sandbox [--port NUMBER] [--descriptor FILE]\n";
            return 2;
        }
    }

    platform::Loop loop;
    static platform::Loop* running = &loop;
    for (const int signal : {SIGINT, SIGTERM})
        std::signal(signal, [](int) { running->stop(); });

    WebHost host(
        {.staticFolder = CONTENT_FOLDER "/static", .dictionaryFolder = CONTENT_FOLDER "/dictionaries", .port = port});
    if (!descriptorFile.empty())
        std::ofstream(descriptorFile) << nlohmann::json(host.descriptor()).dump(1) << "\n";
    std::cout << "The sandbox is open. Trouble on request: " << host.address() << WebHost::CONTROL << std::endl;
    loop.run();
    return 0;
}
