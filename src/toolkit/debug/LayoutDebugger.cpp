#include "toolkit/debug/LayoutDebugger.h"

#include "corelib/console/DebugCommand.h"
#include "toolkit/component/groups/Group.h"

#include <algorithm>
#include <array>

namespace toolkit {

namespace {

bool setSwitch(const corelib::Console::Arguments& words) {
    constexpr std::array<std::string_view, 4> TRUE_WORDS{"1", "true", "enable", "on"};
    if (words.size() < 2)
        return false;
    const bool isOn = std::find(TRUE_WORDS.begin(), TRUE_WORDS.end(), words[1]) != TRUE_WORDS.end();
    if (words[0] == "log")
        Group::showDebugLog = isOn;
    else if (words[0] == "overlay")
        Group::showDebugOverlay = isOn;
    else
        return false;
    return true;
}

} // namespace

void LayoutDebugger::init() {
    corelib::DebugCommand::registerCallback("layout", {&setSwitch});
}

} // namespace toolkit
