#pragma once

#include "corelib/console/Console.h"
#include "display/Display.h"

namespace console {

class ConsoleView;
class ConsoleInput;
class InfoView;

/// The debug console over the whole screen: the log, the line to type commands into, and what is known of device and
/// session. It stands on the overlay while it is shown and is kept for the next time.
class ConsoleScreen : public display::Container, public corelib::IConsoleView {
public:
    /// The screen in units that are as large on any device: pixels on a desk, more where they are tiny.
    struct Area {
        double width = 0;
        double height = 0;
        double scale = 1; ///< Of one unit on the overlay.
    };
    static Area area();

    void show() override;
    void hide() override;

    void clear() override;
    void setAutoScroll(bool isOn) override;
    void filterByStatus(const std::vector<std::string>& items) override;
    void filterByTag(const std::vector<std::string>& items) override;
    void filterBody(const std::vector<std::string>& items) override;
    void clearFilters() override;

protected:
    void initInstance() override;
    void prerender() override;

private:
    std::shared_ptr<ConsoleView> _log;
    std::shared_ptr<ConsoleInput> _input;
    std::shared_ptr<InfoView> _info;
    Area _area;
};

} // namespace console
