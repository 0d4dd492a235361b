// The client.
//
//     duel [--descriptor FILE] [--storage FOLDER] [--size WIDTHxHEIGHT]
//
// Without a descriptor of its own it takes "descriptor.json" from the application's folder.

#include "game/main/Main.h"

#include "display/Display.h"
#include "launcher/Application.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/device/LocalServices.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>

namespace {

struct Options {
    std::string descriptor = APPLICATION_FOLDER "/descriptor.json";
    std::string storage;
    int width = 1720;
    int height = 1080;
};

// XDG_DATA_HOME wins when it is set: "/data" gives "/data/duel". Otherwise the folder lies below
// HOME, and without HOME it is "./.local/share/duel", relative to the directory the program was
// started in.
std::string defaultStorage() {
    if (const char* data = std::getenv("XDG_DATA_HOME"))
        return std::string(data) + "/duel";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/.local/share/duel";
}

/// False when there is something that we don't know.
bool read(int count, char** arguments, Options& options) {
    // Options come in pairs of name and value, so the step is two, and `i + 1 < count` keeps the
    // value's index inside the array. A size must yield both numbers: "800x600" is taken, "800"
    // fills only the width and ends in false.
    for (int i = 1; i + 1 < count; i += 2) {
        const char* value = arguments[i + 1];
        if (!std::strcmp(arguments[i], "--descriptor"))
            options.descriptor = value;
        else if (!std::strcmp(arguments[i], "--storage"))
            options.storage = value;
        else if (std::strcmp(arguments[i], "--size") != 0 ||
                 std::sscanf(value, "%dx%d", &options.width, &options.height) != 2)
            return false;
    }
    // The program's own name is counted too, so complete pairs make an odd count. A lone "--size"
    // gives 2: the loop never looks at it, and it is refused here.
    return count % 2 == 1;
}

} // namespace

int main(int count, char** arguments) {
    // The default goes in first, so that "--storage" can replace it.
    Options options{.storage = defaultStorage()};
    if (!read(count, arguments, options)) {
        std::fprintf(stderr, "duel [--descriptor FILE] [--storage FOLDER] [--size WIDTHxHEIGHT]\n");
        return EXIT_FAILURE;
    }
    platform::Loop loop;
    platform::Files::setRoots(APPLICATION_FOLDER, options.storage);
    platform::Application::getInstance().loadDescriptor(options.descriptor);
    platform::installLocalServices();

    const auto window = platform::create<platform::Window>("Duel", options.width, options.height);
    const auto display = platform::create<display::Display>(window);
    // The listener keeps a reference to `loop`, which lives until the end of main. Closing the
    // window stops the loop, and only then does `run` return and the disposal below begin.
    window->addEventListener(platform::Window::CLOSE, [&loop] { loop.stop(); });
    const auto application = platform::create<launcher::Application>(window, game::main::createMain);
    loop.run();

    // Taken down in reverse order of creation: the application and the display were both built on
    // the window, so the window goes last.
    application->dispose();
    display->dispose();
    window->dispose();
    return EXIT_SUCCESS;
}
