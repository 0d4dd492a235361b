/*
 * Answers questions about the machine from SDL, the kernel and the C library, with fixed values
 * where a phone would have its own. The facts are gathered at the first question and kept in one
 * object, which `setLanguage` changes in place; the wifi flag is a variable beside it. Memory
 * figures are read afresh at each call.
 */
#include "platform/device/Device.h"

#include <SDL2/SDL.h>
#include <malloc.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <fstream>

namespace platform {

namespace {

bool isOnWifi = true;

DeviceFacts collect() {
    DeviceFacts facts;
    utsname system{};
    uname(&system);
    facts.cpuArchitecture = system.machine;
    facts.os = std::string(system.sysname) + " " + system.release;
#ifndef NDEBUG
    facts.isDebugger = true;
#endif
    facts.language = "en";
    if (SDL_Locale* locales = SDL_GetPreferredLocales()) {
        // SDL ends its list with an entry that has no language, so an empty list leaves "en".
        if (locales->language)
            facts.language = locales->language;
        SDL_free(locales);
    }
    facts.manufacturer = "Android Linux";
    facts.playerType = "Desktop";
    facts.touchscreenType = "finger";
    SDL_version version;
    SDL_GetVersion(&version);
    facts.version =
        std::to_string(version.major) + "." + std::to_string(version.minor) + "." + std::to_string(version.patch);
    // If SDL's video isn't up at the first question, the screen keeps its defaults, 0 by 0 at 72
    // dpi, for the whole run.
    if (SDL_WasInit(SDL_INIT_VIDEO)) {
        SDL_DisplayMode mode;
        if (SDL_GetDesktopDisplayMode(0, &mode) == 0) {
            facts.screenWidth = mode.w;
            facts.screenHeight = mode.h;
        }
        float dpi = 0;
        if (SDL_GetDisplayDPI(0, nullptr, &dpi, nullptr) == 0)
            facts.screenDpi = dpi;
    }
    return facts;
}

DeviceFacts& ownFacts() {
    static DeviceFacts facts = collect();
    return facts;
}

} // namespace

const DeviceFacts& Device::facts() {
    return ownFacts();
}

void Device::setLanguage(std::string language) {
    ownFacts().language = std::move(language);
}

bool Device::isNetworkConnected() {
    return true;
}

bool Device::isWifi() {
    return isOnWifi;
}

void Device::setWifi(bool isWifi) {
    isOnWifi = isWifi;
}

int64_t Device::applicationMemory() {
    return int64_t(mallinfo2().uordblks);
}

int64_t Device::processMemory() {
    std::ifstream file("/proc/self/statm");
    int64_t total = 0;
    int64_t resident = 0;
    file >> total >> resident;
    // The file counts in pages: 5000 resident ones of 4096 bytes make 20,480,000. If it can't be
    // read, the result is 0.
    return resident * sysconf(_SC_PAGESIZE);
}

void Device::giveBackFreeMemory() {
    malloc_trim(0);
}

} // namespace platform
