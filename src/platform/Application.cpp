#include "platform/Application.h"

#include "platform/LocalStore.h"

#include <SDL2/SDL.h>
#include <nlohmann/json.hpp>
#include <sys/eventfd.h>

#include <csignal>
#include <cstdlib>
#include <fstream>

namespace platform {

Application& Application::getInstance() {
    static const auto instance = create<Application>();
    return *instance;
}

void Application::setActive(bool isActive) {
    if (isActive == _isActive)
        return;
    _isActive = isActive;
    dispatchEventWith(isActive ? ACTIVATE : DEACTIVATE);
    if (!isActive)
        LocalStore::getInstance().flushAll(); // The system may end a background application without a word.
}

const std::string& Application::descriptor(std::string_view key) const {
    static const std::string missing;
    const auto found = _descriptor.find(key);
    return found == _descriptor.end() ? missing : found->second;
}

void Application::loadDescriptor(const std::string& nativePath) {
    std::ifstream file(nativePath);
    const auto values = nlohmann::json::parse(file, nullptr, false);
    if (!values.is_object())
        return;
    for (const auto& [key, value] : values.items())
        _descriptor[key] = value.is_string() ? value.get<std::string>() : value.dump();
}

void Application::exit() {
    LocalStore::getInstance().flushAll();
    Loop::current().stop();
}

void Application::exitOnSignals() {
    static const int heard = eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK);
    _signals = Loop::current().watch(heard, {.canRead = true}, [this](Loop::Ready) {
        _signals.reset();
        exit();
    });
    struct sigaction action {};
    action.sa_flags = int(SA_RESETHAND | SA_RESTART); // Whoever says it twice does not want to wait.
    action.sa_handler = [](int) { eventfd_write(heard, 1); };
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        struct sigaction former {};
        sigaction(signal, nullptr, &former);
        if (former.sa_handler != SIG_IGN) // `nohup` asks to go on.
            sigaction(signal, &action, nullptr);
    }
    // Whose X server ends is ended by its library, without a word to us.
    static LocalStore& store = LocalStore::getInstance();
    std::atexit([] { store.flushAll(); });
}

void Application::keepAwake() {
    SDL_DisableScreenSaver();
}

bool Application::openAddress(const std::string& address) {
    // Handed to the system as one argument, never through a shell. Schemes are the same in any letter case.
    const std::string scheme = address.substr(0, address.find("://"));
    const auto isScheme = [&](const char* known) { return SDL_strcasecmp(scheme.c_str(), known) == 0; };
    if (scheme.size() == address.size() || !(isScheme("http") || isScheme("https") || isScheme("market")))
        return false;
    return SDL_OpenURL(address.c_str()) == 0;
}

void Application::setClipboardText(const std::string& text) {
    SDL_SetClipboardText(text.c_str());
}

std::string Application::clipboardText() const {
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

} // namespace platform
