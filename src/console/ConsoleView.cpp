#include "console/ConsoleView.h"

#include "console/ConsoleInput.h"
#include "corelib/console/Console.h"
#include "platform/Numbers.h"

#include <algorithm>

namespace console {

using corelib::Logger;
using corelib::LoggerMessage;
using corelib::LoggerMessageStatus;

namespace {

constexpr double STATUS_WIDTH = 20;
constexpr double GAP = 4;
constexpr double TIME_WIDTH = 88;
constexpr double TEXT_SIZE = 12;
constexpr double LINE_HEIGHT = TEXT_SIZE + 3;
constexpr double BUTTON_RADIUS = 10;
constexpr uint32_t BUTTON_COLOR = 0xFDB975;
// Each new line lays the columns out again: beyond so many records they begin anew with the latest.
constexpr size_t MOST_RECORDS = 500;
// The library's matcher runs out of stack on very long texts.
constexpr size_t MOST_SEARCHED_BYTES = 2000;

bool finds(const std::regex& pattern, const std::string& text) {
    const auto end = text.begin() + ptrdiff_t(std::min(text.size(), MOST_SEARCHED_BYTES));
    return std::regex_search(text.begin(), end, pattern);
}

void addPatterns(std::vector<std::regex>& patterns, const std::vector<std::string>& texts) {
    std::vector<std::regex> added;
    for (const auto& text : texts)
        added.emplace_back(text, std::regex::ECMAScript | std::regex::icase);
    patterns.insert(patterns.end(), added.begin(), added.end());
}

} // namespace

// --- What one sees ---

void ConsoleView::initInstance() {
    _background = add<display::Quad>(1, 1, 0x000000);
    _background->setAlpha(0.75);

    statuses = addColumn(0, STATUS_WIDTH);
    times = addColumn(STATUS_WIDTH + GAP, TIME_WIDTH);
    messages = addColumn(STATUS_WIDTH + GAP + TIME_WIDTH, 100);
    _ruler = addColumn(0, 100);
    _ruler->setVisible(false);

    _autoScrollButton = add<display::Circle>(BUTTON_RADIUS, BUTTON_COLOR);
    _autoScrollButton->addEventListener(display::TouchEvent::TOUCH, {this, &ConsoleView::handleButton});
    addEventListener(display::TouchEvent::TOUCH, {this, &ConsoleView::handleTouch});
}

std::shared_ptr<display::VectorTextField> ConsoleView::addColumn(double x, double width) {
    auto column = add<display::VectorTextField>(width, 100);
    column->setX(x);
    column->setFormat({.size = TEXT_SIZE,
        .color = LoggerMessageStatus::getStatusColor(LoggerMessageStatus::INFO),
        .align = x == 0 ? "right" : "left"});
    column->setMultiline(true);
    column->setWordWrap(true);
    return column;
}

void ConsoleView::adjustSize(double stageWidth, double stageHeight) {
    const double height = stageHeight - ConsoleInput::HEIGHT;
    _background->resize(stageWidth, height);
    for (const auto& column : {statuses, times, messages})
        column->setHeight(height);
    messages->setWidth(stageWidth - messages->x());
    _ruler->setWidth(messages->width());
    _autoScrollButton->setPosition(stageWidth - BUTTON_RADIUS, height - BUTTON_RADIUS);
    refill();
}

// --- The log ---

void ConsoleView::start() {
    _isShown = true;
    _isAutoScrolling = true;
    refill();
    Logger::registerOutput(this);
    corelib::MouseWheelController::registerListener(this);
}

void ConsoleView::stop() {
    _isShown = false;
    Logger::unregisterOutput(this);
    corelib::MouseWheelController::unregisterListener(this);
    clear();
}

void ConsoleView::destroy() {
    stop();
    Container::destroy();
}

void ConsoleView::clear() {
    for (const auto& column : {statuses, times, messages})
        column->setText("");
    _recordCount = 0;
    _isScrollOutdated = true;
}

void ConsoleView::refill() {
    clear();
    if (!_isShown)
        return;
    const auto& records = Logger::messages();
    for (size_t i = records.size() - std::min(records.size(), INITIAL_MESSAGES_NUM); i < records.size(); ++i)
        append(*records[i]);
}

void ConsoleView::addMessage(const LoggerMessage& message) {
    if (_isAutoScrolling && _recordCount >= MOST_RECORDS)
        refill(); // Our message is among the latest.
    else
        append(message);
}

void ConsoleView::append(const LoggerMessage& message) {
    if (message.status == LoggerMessageStatus::DEBUG || !passes(message))
        return;
    const std::string title = message.title();
    const std::string text = title + " " + message.body;
    _ruler->setText(text);
    const std::string breaks(size_t(_ruler->lineCount()), '\n'); // Key and time stand beside the first line.

    const int keyBegin = statuses->length();
    statuses->appendText(std::string(LoggerMessageStatus::getStatusKey(message.status)) + breaks);
    statuses->setFormat({.size = TEXT_SIZE,
                            .color = LoggerMessageStatus::getStatusColor(message.status),
                            .isBold = true,
                            .align = "right"},
        keyBegin, statuses->length());
    times->appendText(message.time + breaks);

    const int titleBegin = messages->length();
    messages->appendText(text + "\n");
    if (const auto color = corelib::Console::getTagColor(message.tag)) {
        _ruler->setText(title); // Lengths count characters, not bytes.
        messages->setFormat({.size = TEXT_SIZE, .color = *color}, titleBegin, titleBegin + _ruler->length());
    }
    ++_recordCount;
    _isScrollOutdated = true;
}

// --- Filters ---

bool ConsoleView::passes(const LoggerMessage& message) const {
    if (_statusFilter &&
        std::find(_statusFilter->begin(), _statusFilter->end(), std::to_string(message.status)) == _statusFilter->end())
        return false;
    const auto isIn = [](const std::string& text) {
        return [&text](const std::regex& pattern) { return finds(pattern, text); };
    };
    return std::all_of(_tagFilter.begin(), _tagFilter.end(), isIn(message.tag)) &&
           std::all_of(_bodyFilter.begin(), _bodyFilter.end(), isIn(message.body));
}

void ConsoleView::filterByStatus(const std::vector<std::string>& items) {
    if (!_statusFilter)
        _statusFilter.emplace();
    _statusFilter->insert(_statusFilter->end(), items.begin(), items.end());
    refill();
}

void ConsoleView::filterByTag(const std::vector<std::string>& items) {
    addPatterns(_tagFilter, items);
    refill();
}

void ConsoleView::filterBody(const std::vector<std::string>& items) {
    addPatterns(_bodyFilter, items);
    refill();
}

void ConsoleView::clearFilters() {
    _statusFilter.reset();
    _tagFilter.clear();
    _bodyFilter.clear();
    refill();
}

// --- Scrolling ---

void ConsoleView::prerender() {
    if (std::exchange(_isScrollOutdated, false)) // Once a frame, however much was logged.
        showLine(_isAutoScrolling ? messages->lastFirstLine() : messages->firstLine());
}

void ConsoleView::showLine(int line) {
    for (const auto& column : {statuses, times, messages})
        column->setFirstLine(line);
    _autoScrollButton->setVisible(!_isAutoScrolling);
}

void ConsoleView::scrollTo(int line) {
    const int last = messages->lastFirstLine();
    _isAutoScrolling = last <= 1 || line >= last;
    showLine(_isAutoScrolling ? last : std::max(line, 1));
}

void ConsoleView::setAutoScroll(bool isOn) {
    _isAutoScrolling = isOn;
    _isScrollOutdated = true;
    changed();
}

void ConsoleView::handleWheel(int delta) {
    scrollTo(messages->firstLine() - delta);
}

void ConsoleView::handleTouch(display::TouchEvent& event) {
    const auto& touch = event.touch();
    if (touch.phase == display::TouchPhase::HOVER || !touch.involves(*this))
        return;
    const double y = touch.positionIn(*this).y;
    if (touch.phase == display::TouchPhase::BEGAN)
        _press = {y, messages->firstLine()};
    else
        scrollTo(_press.line - platform::toInt((y - _press.y) / LINE_HEIGHT));
}

void ConsoleView::handleButton(display::TouchEvent& event) {
    event.stopPropagation(); // The press is no scrolling.
    if (event.touch().phase == display::TouchPhase::ENDED)
        setAutoScroll(true);
}

} // namespace console
