// The client.
//
//     duel [--descriptor FILE] [--storage FOLDER] [--size WIDTHxHEIGHT] [--log] [--ask]
//
// The descriptor tells where the web host is, and may overrule what this build says of itself. With --log the program
// tells all that it does, with --ask it asks who plays.

#include "game/main/Main.h"

#include "corelib/Logger.h"
#include "corelib/MouseWheelController.h"
#include "display/Display.h"
#include "game/main/StoreCounter.h"
#include "launcher/Application.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/device/LocalServices.h"

#include <cstdio>
#include <cstdlib>
#include <string>

namespace {

struct Options {
    std::string descriptor = {};
    std::string storage;
    int width = 1720;
    int height = 1080;
    bool isLogging = false;
    bool isAsking = false;
};

std::string defaultStorage() {
    if (const char* data = std::getenv("XDG_DATA_HOME"))
        return std::string(data) + "/duel";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/.local/share/duel";
}

/// False when there is something that we don't know.
bool read(int count, char** arguments, Options& options) {
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        if (name == "--log") {
            options.isLogging = true;
            continue;
        }
        if (name == "--ask") {
            options.isAsking = true;
            continue;
        }
        const char* value = ++i < count ? arguments[i] : "";
        if (name == "--descriptor")
            options.descriptor = value;
        else if (name == "--storage")
            options.storage = value;
        else if (name != "--size" || std::sscanf(value, "%dx%d", &options.width, &options.height) != 2)
            return false;
    }
    return true;
}

} // namespace

int main(int count, char** arguments) {
    Options options{.storage = defaultStorage()};
    if (!read(count, arguments, options)) {
        std::fprintf(stderr, "duel [--descriptor FILE] [--storage FOLDER] [--size WIDTHxHEIGHT] [--log] [--ask]\n");
        return EXIT_FAILURE;
    }
    platform::Loop loop;
    platform::Files::setRoots(APPLICATION_FOLDER, options.storage);
    platform::Application::getInstance().loadDescriptor(DESCRIPTOR);
    platform::Application::getInstance().loadDescriptor(options.descriptor);
    platform::installLocalServices();
    platform::StoreService::install(platform::create<game::main::StoreCounter>());

    const auto window = platform::create<platform::Window>("Duel", options.width, options.height);
    const auto display = platform::create<display::Display>(window);
    window->addEventListener(platform::Window::CLOSE, [] { platform::Application::getInstance().exit(); });
    corelib::MouseWheelController::init(window); // Views that scroll sign up as they are made.
    const auto application = platform::create<launcher::Application>(
        window, options.isAsking ? game::main::createDeveloperMain : game::main::createMain);
    corelib::Logger::setTraceAllMessages(options.isLogging);
    loop.run();

    application->dispose();
    display->dispose();
    window->dispose();
    return EXIT_SUCCESS;
}
