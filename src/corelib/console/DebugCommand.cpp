#include "corelib/console/DebugCommand.h"

#include <algorithm>
#include <map>

namespace corelib {

namespace {

std::map<std::string, Console::Command>& targets() {
    static std::map<std::string, Console::Command> instance;
    return instance;
}

bool dispatch(const Console::Arguments& arguments) {
    const auto found = arguments.empty() ? targets().end() : targets().find(arguments[0]);
    if (found == targets().end() || !found->second.isAlive())
        return false;
    const auto callback = found->second; // It may unregister itself.
    return callback({arguments.begin() + 1, arguments.end()});
}

bool isOneOf(const std::string& word, std::initializer_list<std::string_view> words) {
    return std::find(words.begin(), words.end(), word) != words.end();
}

} // namespace

void DebugCommand::registerCallback(const std::string& target, Console::Command callback) {
    if (targets().empty())
        Console::registerCommand("debug", dispatch);
    targets()[target] = std::move(callback);
}

void DebugCommand::registerBooleanCallback(const std::string& target, platform::Callback<void(bool)> callback) {
    registerCallback(target, [callback = std::move(callback)](const Console::Arguments& arguments) {
        const std::string word = arguments.empty() ? "" : arguments[0];
        const bool isOn = isOneOf(word, {"1", "on", "true", "enable"});
        if (!isOn && !isOneOf(word, {"0", "off", "false", "disable"}))
            return false;
        callback(isOn);
        return true;
    });
}

void DebugCommand::unregisterTargetCallback(const std::string& target) {
    targets().erase(target);
}

} // namespace corelib
