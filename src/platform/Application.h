#pragma once

#include "platform/Events.h"
#include "platform/Loop.h"

#include <map>
#include <string>
#include <string_view>

namespace platform {

/// The application as the system sees it: in front or in the background, its descriptor, its ways to the outside.
class Application : public EventDispatcher {
public:
    static constexpr std::string_view ACTIVATE = "activate";
    static constexpr std::string_view DEACTIVATE = "deactivate";

    static Application& getInstance();

    bool isActive() const { return _isActive; }
    /// Raises the notice of a real change only.
    void setActive(bool isActive);

    /// The small file beside the program: version, revision, addresses, keys and ids of services. Missing = empty.
    const std::string& descriptor(std::string_view key) const;
    void loadDescriptor(const std::string& nativePath);
    void setDescriptor(std::map<std::string, std::string, std::less<>> values) { _descriptor = std::move(values); }

    /// Ends the program after this turn of the loop.
    void exit();
    /// So do Ctrl-C, a closed terminal and the end of the desktop's session from now on.
    void exitOnSignals();
    void keepAwake();

    /// In the system's browser or store; other schemes than http, https and the store's are refused.
    bool openAddress(const std::string& address);
    void setClipboardText(const std::string& text);
    std::string clipboardText() const;

protected:
    Application() = default;

private:
    bool _isActive = true;
    Loop::Registration _signals;
    std::map<std::string, std::string, std::less<>> _descriptor;
};

} // namespace platform
