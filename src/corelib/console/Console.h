#pragma once

#include "corelib/Logger.h"
#include "platform/Callback.h"

#include <optional>
#include <string>
#include <vector>

namespace corelib {

/// What the console's view offers to its commands. It is there only once the console has been unlocked.
class IConsoleView {
public:
    virtual ~IConsoleView() = default;
    virtual void show() = 0;
    virtual void hide() = 0;
    virtual void clear() = 0;
    virtual void setAutoScroll(bool isOn) = 0;
    virtual void filterByStatus(const std::vector<std::string>& items) = 0;
    virtual void filterByTag(const std::vector<std::string>& items) = 0;
    virtual void filterBody(const std::vector<std::string>& items) = 0;
    virtual void clearFilters() = 0;
};

/// Commands that developers type into the running client. Any part registers its own from the first moment on, whether
/// the console is ever opened or not.
class Console {
public:
    using Arguments = std::vector<std::string>;
    /// True when the arguments made sense. The command is gone with its owner.
    using Command = platform::Callback<bool(const Arguments&)>;

    static void registerCommand(const std::string& name, Command command);
    /// Runs "name argument argument" and logs the outcome.
    static void executeCommand(const std::string& line);
    /// Walks through the lines typed before: -1 back, +1 forth.
    static std::string getPrevCommand(int delta);

    static void setView(std::shared_ptr<IConsoleView> view);
    static bool isShown();
    static void show();
    static void hide();
    static void switchView();

    /// The titles of these lines stand out in the console.
    static void setTagColor(const std::string& tag, uint32_t color);
    static void setTagColorBySource(const LogSource& source, uint32_t color) { setTagColor(source.tag(), color); }
    static std::optional<uint32_t> getTagColor(const std::string& tag);
};

} // namespace corelib
