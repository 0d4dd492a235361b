#pragma once

#include "corelib/Logger.h"
#include "corelib/MouseWheelController.h"
#include "display/Circle.h"
#include "display/Container.h"
#include "display/Image.h"
#include "display/TouchEvent.h"
#include "display/VectorTextField.h"

#include <optional>
#include <regex>
#include <string>
#include <vector>

namespace console {

/// The log in three columns: level, time, message. It follows the newest line until somebody scrolls up.
class ConsoleView : public display::Container, public corelib::ILoggerOutput, public corelib::IMouseWheelListener {
public:
    /// How many of the latest records it begins with.
    static constexpr size_t INITIAL_MESSAGES_NUM = 100;

    void adjustSize(double stageWidth, double stageHeight);
    /// From now on it hears the log.
    void start();
    void stop();

    void clear();
    void addMessage(const corelib::LoggerMessage& message) override;
    void setAutoScroll(bool isOn);
    void handleWheel(int delta) override;

    /// Each adds to what was asked for before; a record must pass all.
    void filterByStatus(const std::vector<std::string>& items);
    void filterByTag(const std::vector<std::string>& items);
    void filterBody(const std::vector<std::string>& items);
    void clearFilters();

protected:
    void initInstance() override;
    void destroy() override;
    void prerender() override;

    // The columns have the same number of lines, so that they scroll as one.
    std::shared_ptr<display::VectorTextField> statuses;
    std::shared_ptr<display::VectorTextField> times;
    std::shared_ptr<display::VectorTextField> messages;

private:
    std::shared_ptr<display::VectorTextField> addColumn(double x, double width);
    bool passes(const corelib::LoggerMessage& message) const;
    void append(const corelib::LoggerMessage& message);
    void refill();
    void scrollTo(int line);
    void showLine(int line);
    void handleTouch(display::TouchEvent& event);
    void handleButton(display::TouchEvent& event);

    std::shared_ptr<display::Quad> _background;
    std::shared_ptr<display::VectorTextField> _ruler; ///< Never shown: tells how many lines a message takes.
    std::shared_ptr<display::Circle> _autoScrollButton;

    bool _isShown = false;
    bool _isAutoScrolling = true;
    bool _isScrollOutdated = false;
    size_t _recordCount = 0;
    struct {
        double y = 0;
        int line = 1;
    } _press;

    std::optional<std::vector<std::string>> _statusFilter;
    std::vector<std::regex> _tagFilter;
    std::vector<std::regex> _bodyFilter;
};

} // namespace console
