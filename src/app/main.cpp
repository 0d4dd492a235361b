// The client. `HELP` tells its options.

#include "game/main/Main.h"

#include "corelib/Logger.h"
#include "corelib/MouseWheelController.h"
#include "display/Display.h"
#include "game/main/StoreCounter.h"
#include "launcher/Application.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/device/LocalServices.h"
#include "platform/formats/Picture.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <map>
#include <string>

namespace {

constexpr const char* HELP = R"(duel [OPTION]...
Opens the game.

--descriptor FILE     tells where the web host is, and may overrule what this build says of itself
--storage FOLDER      keeps the player's key and files there: in another folder plays another player
--size WIDTHxHEIGHT   of the window, otherwise 1720x1080 if the screen has room for it
--log                 tells all that the program does
--ask                 asks who plays: somebody new, or the owner of another device's key
--help                tells this
)";

struct Options {
    std::string descriptor = {};
    std::string storage;
    int width = 1720;
    int height = 1080;
    platform::Window::Size size = platform::Window::Size::AT_MOST;
    bool isLogging = false;
    bool isAsking = false;
    bool isHelpWanted = false;
};

std::string defaultStorage() {
    if (const char* data = std::getenv("XDG_DATA_HOME"))
        return std::string(data) + "/duel";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/.local/share/duel";
}

/// Tells what is wrong with them; nothing if they are fine.
std::string read(int count, char** arguments, Options& options) {
    std::string size;
    const std::map<std::string, bool*> switches{
        {"--log", &options.isLogging}, {"--ask", &options.isAsking}, {"--help", &options.isHelpWanted}};
    const std::map<std::string, std::string*> values{
        {"--descriptor", &options.descriptor}, {"--storage", &options.storage}, {"--size", &size}};
    for (int i = 1; i < count; ++i) {
        const std::string name = arguments[i];
        if (switches.contains(name))
            *switches.at(name) = true;
        else if (!values.contains(name))
            return "there is no option " + name;
        else if (++i == count)
            return name + " needs a value";
        else
            *values.at(name) = arguments[i];
    }
    if (!size.empty()) {
        options.size = platform::Window::Size::EXACT;
        char rest = 0;
        if (std::sscanf(size.c_str(), "%dx%d%c", &options.width, &options.height, &rest) != 2 ||
            std::min(options.width, options.height) <= 0)
            return "--size is WIDTHxHEIGHT, not " + size;
    }
    if (!options.descriptor.empty() && !std::ifstream(options.descriptor))
        return "no descriptor can be read at " + options.descriptor;
    return "";
}

} // namespace

int main(int count, char** arguments) {
    Options options{.storage = defaultStorage()};
    if (const std::string fault = read(count, arguments, options); !fault.empty()) {
        std::fprintf(stderr, "duel: %s; --help tells more\n", fault.c_str());
        return EXIT_FAILURE;
    }
    if (options.isHelpWanted) {
        std::fputs(HELP, stdout);
        return EXIT_SUCCESS;
    }
    platform::Loop loop;
    platform::Files::setRoots(APPLICATION_FOLDER, options.storage);
    platform::Application::getInstance().loadDescriptor(DESCRIPTOR);
    platform::Application::getInstance().loadDescriptor(options.descriptor);
    if (platform::Application::getInstance().descriptor("webHost").empty()) {
        std::fputs("duel: nothing tells where the web host is; docs/servers.md says how to\n", stderr);
        return EXIT_FAILURE;
    }
    platform::installLocalServices();
    platform::GameSignInService::install({}); // Nobody signs in to a phone's games here, and that is no error.
    platform::StoreService::install(platform::create<game::main::StoreCounter>());

    const auto window = platform::create<platform::Window>("Duel", options.width, options.height, options.size);
    if (auto icon = platform::decodePicture(
            platform::Files::read(platform::FileRoot::APPLICATION, "assets/icon.png").value_or("")))
        window->setIcon(std::move(*icon));
    const auto display = platform::create<display::Display>(window);
    window->addEventListener(platform::Window::CLOSE, [] { platform::Application::getInstance().exit(); });
    corelib::MouseWheelController::init(window); // Views that scroll sign up as they are made.
    const auto application = platform::create<launcher::Application>(
        window, options.isAsking ? game::main::createDeveloperMain : game::main::createMain);
    corelib::Logger::setTraceAllMessages(options.isLogging);
    platform::Application::getInstance().exitOnSignals();
    loop.run();

    application->dispose();
    display->dispose();
    window->dispose();
    return EXIT_SUCCESS;
}
