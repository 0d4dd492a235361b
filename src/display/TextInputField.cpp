#include "display/TextInputField.h"

#include "display/Display.h"
#include "platform/Application.h"
#include "platform/Loop.h"
#include "platform/Utf8.h"

#include <algorithm>
#include <cmath>
#include <cwctype>

namespace display {

namespace {

constexpr int BLINK_MILLISECONDS = 500;
constexpr int DOUBLE_TAP_MILLISECONDS = 300;
constexpr double DOUBLE_TAP_DISTANCE = 20;
constexpr uint32_t SELECTION_COLOR = 0x3399FF;

bool isInWord(char32_t c) {
    return std::iswalnum(wint_t(c)) || c == U'_' || c > 0x7F;
}

bool isAllowed(char32_t character, std::u32string_view rule) {
    bool isListed = !rule.empty() && rule.front() == U'^'; // Only exceptions: everything else may come.
    bool isExcepting = false;
    const auto take = [&] {
        if (rule.front() == U'\\' && rule.size() > 1)
            rule.remove_prefix(1);
        const char32_t first = rule.front();
        rule.remove_prefix(1);
        return first;
    };
    while (!rule.empty()) {
        if (rule.front() == U'^') {
            isExcepting = !isExcepting;
            rule.remove_prefix(1);
            continue;
        }
        const char32_t first = take();
        char32_t last = first;
        if (rule.size() > 1 && rule.front() == U'-') {
            rule.remove_prefix(1);
            last = take();
        }
        if (character >= first && character <= last)
            isListed = !isExcepting;
    }
    return isListed;
}

} // namespace

void TextInputField::initInstance() {
    VectorTextField::initInstance();
    addEventListener(TouchEvent::TOUCH, {this, &TextInputField::handleTouch});
    addEventListener(FOCUS_IN, {this, &TextInputField::handleFocusIn}, 1);
    addEventListener(FOCUS_OUT, {this, &TextInputField::handleFocusOut}, 1);
}

void TextInputField::destroy() {
    if (hasFocus())
        Display::current()->setFocus(nullptr);
    _blinking.stop();
    VectorTextField::destroy();
}

// --- Focus ---

void TextInputField::focus() {
    if (auto* display = Display::current())
        display->setFocus(std::static_pointer_cast<TextInputField>(shared_from_this()));
}

bool TextInputField::hasFocus() const {
    return Display::current() && Display::current()->focus().get() == this;
}

void TextInputField::handleFocusIn() {
    showCaret();
}

void TextInputField::handleFocusOut() {
    settleComposed();
    _blinking.stop();
    _isCaretShown = false;
    changed();
}

void TextInputField::showCaret() {
    _isCaretShown = true;
    _blinking.startRepeating(BLINK_MILLISECONDS, whileAlive([this] {
        _isCaretShown = !_isCaretShown;
        changed();
    }));
    changed();
    placeSuggestions();
}

void TextInputField::placeSuggestions() const {
    const auto& display = *Display::current();
    const Line& line = lineOf(size_t(std::min(_caret, length())));
    const double top = line.top - scrollY();
    const Point from = display.toWindow(localToGlobal({caretX(line) - scrollX(), top}));
    const Point to = display.toWindow(localToGlobal({caretX(line) - scrollX() + 1, top + line.height}));
    display.window().setTextInputArea(int(from.x), int(from.y), int(to.x - from.x), int(to.y - from.y));
}

// --- Selection ---

int TextInputField::selectionBegin() const {
    return std::min({_anchor, _caret, length()});
}
int TextInputField::selectionEnd() const {
    return std::min(std::max(_anchor, _caret), length());
}

void TextInputField::setSelection(int anchor, int caret) {
    settleComposed();
    _anchor = std::clamp(anchor, 0, length());
    _caret = std::clamp(caret, 0, length());
    const Line& line = lineOf(size_t(_caret));
    if (!multiline()) {
        // The caret stays in sight, and no room is wasted behind the end.
        const double place = placeInLine(line, size_t(_caret));
        const double room = width() / scaleX() - 1;
        const double most = std::max(0.0, line.width - room);
        setScrollX(std::clamp(scrollX(), std::min(most, std::max(0.0, place - room)), std::min(most, place)));
    } else {
        const int number = int(&line - lines().data()) + 1;
        const double bottom = line.top + line.height;
        int first = std::min(firstLine(), number);
        while (first < number && bottom - lines()[size_t(first - 1)].top > height() / scaleY() + 0.5)
            ++first;
        setFirstLine(first);
    }
    if (hasFocus())
        showCaret();
}

void TextInputField::moveCaret(int place, bool isSelecting) {
    setSelection(isSelecting ? _anchor : place, place);
}

std::string TextInputField::selectedText() const {
    return platform::toUtf8(
        std::u32string_view(characters()).substr(size_t(selectionBegin()), size_t(selectionEnd() - selectionBegin())));
}

int TextInputField::nextPlace(int direction, bool isByWord) const {
    int place = std::min(_caret, length());
    const auto passes = [&] { return direction < 0 ? place > 0 : place < length(); };
    const auto isWordNext = [&] { return isInWord(characters()[size_t(direction < 0 ? place - 1 : place)]); };
    if (!isByWord)
        return passes() ? place + direction : place;
    while (passes() && !isWordNext())
        place += direction;
    while (passes() && isWordNext())
        place += direction;
    return place;
}

double TextInputField::caretX(const Line& line) const {
    return line.x + placeInLine(line, size_t(std::min(_caret, length())));
}

int TextInputField::placeInOtherLine(int lineStep) const {
    const Line& line = lineOf(size_t(_caret));
    const auto number = &line - lines().data() + lineStep;
    if (number < 0)
        return 0;
    if (number >= lineCount())
        return length();
    const Line& other = lines()[size_t(number)];
    return placeAt({caretX(line) - scrollX(), other.top + other.height / 2 - scrollY()});
}

int TextInputField::placeAt(Point point) const {
    const double y = point.y + scrollY();
    const Line* line = &lines().front();
    for (const auto& other : lines())
        if (other.top <= y)
            line = &other;
    const double x = point.x + scrollX() - line->x;
    for (size_t place = line->begin; place < line->end; ++place)
        if (x < (placeInLine(*line, place) + placeInLine(*line, place + 1)) / 2)
            return int(place);
    return int(line->end);
}

// --- Edits ---

void TextInputField::replaceSelection(std::u32string_view inserted) {
    const int begin = selectionBegin();
    const int end = selectionEnd();
    if (begin == end && inserted.empty())
        return;
    replace(size_t(begin), size_t(end), inserted);
    const int caret = begin + int(inserted.size());
    setSelection(caret, caret);
    dispatchEventWith(CHANGE);
}

bool TextInputField::isComposing() const {
    const auto end = size_t(selectionEnd());
    return !_composed.empty() && end >= _composed.size() &&
           characters().compare(end - _composed.size(), _composed.size(), _composed) == 0;
}

void TextInputField::dropComposed() {
    if (isComposing()) {
        const int end = selectionEnd();
        _anchor = _caret = end - int(_composed.size());
        replace(size_t(_caret), size_t(end), {});
    }
    _composed.clear();
}

void TextInputField::settleComposed() {
    if (!isComposing())
        return;
    const std::string text = platform::toUtf8(_composed);
    dropComposed();
    type(text);
}

void TextInputField::compose(std::string_view text) {
    const bool wasComposing = isComposing();
    dropComposed();
    const auto composed = platform::fromUtf8(text);
    if (composed.empty() && !wasComposing)
        return; // Nothing begins: a selection stays.
    const int begin = selectionBegin();
    replace(size_t(begin), size_t(selectionEnd()), composed);
    const int end = begin + int(composed.size());
    setSelection(end, end);
    _composed = composed;
}

void TextInputField::type(std::string_view text) {
    dropComposed();
    const auto rule = platform::fromUtf8(_restrict);
    const int room =
        _maxChars > 0 ? _maxChars - length() + selectionEnd() - selectionBegin() : std::numeric_limits<int>::max();
    std::u32string accepted;
    for (const char32_t character : platform::fromUtf8(text)) {
        const bool isPrintable = character >= U' ' || (character == U'\n' && multiline());
        if (int(accepted.size()) < room && isPrintable && (rule.empty() || isAllowed(character, rule)))
            accepted += character;
    }
    if (!accepted.empty())
        replaceSelection(accepted);
}

void TextInputField::handleKey(platform::KeyEvent& event) {
    platform::KeyEvent copy(event.type(), event.code, event.isControlDown, event.isShiftDown);
    const bool isWanted = dispatchEvent(copy);
    if (isWanted && hasFocus() && event.type() == platform::KeyEvent::DOWN)
        edit(event);
}

void TextInputField::edit(platform::KeyEvent& event) {
    using platform::Key;
    const bool isSelecting = event.isShiftDown;
    const bool hasSelection = selectionBegin() != selectionEnd();
    const auto erase = [&](int direction) {
        if (!hasSelection)
            _anchor = nextPlace(direction, event.isControlDown);
        replaceSelection({});
    };
    switch (event.code) {
    case Key::LEFT:
        return moveCaret(
            hasSelection && !isSelecting ? selectionBegin() : nextPlace(-1, event.isControlDown), isSelecting);
    case Key::RIGHT:
        return moveCaret(
            hasSelection && !isSelecting ? selectionEnd() : nextPlace(1, event.isControlDown), isSelecting);
    case Key::HOME:
        return moveCaret(event.isControlDown ? 0 : int(lineOf(size_t(_caret)).begin), isSelecting);
    case Key::END:
        return moveCaret(event.isControlDown ? length() : int(lineOf(size_t(_caret)).end), isSelecting);
    case Key::UP:
    case Key::DOWN:
        if (multiline())
            moveCaret(placeInOtherLine(event.code == Key::UP ? -1 : 1), isSelecting);
        return;
    case Key::BACKSPACE:
        return erase(-1);
    case Key::DELETE:
        return erase(1);
    case Key::ENTER:
        return type("\n");
    default:
        if (event.isControlDown)
            editWithControl(event.code);
    }
}

void TextInputField::editWithControl(int keyCode) {
    auto& application = platform::Application::getInstance();
    if (keyCode == 'A')
        setSelection(0, length());
    if ((keyCode == 'C' || keyCode == 'X') && selectionBegin() != selectionEnd())
        application.setClipboardText(selectedText());
    if (keyCode == 'X')
        replaceSelection({});
    if (keyCode == 'V')
        type(application.clipboardText());
}

void TextInputField::handleTouch(TouchEvent& event) {
    const auto* touch = event.touchOn(*this);
    if (!touch || (touch->phase != TouchPhase::BEGAN && touch->phase != TouchPhase::MOVED))
        return;
    const int place = placeAt(touch->positionIn(*this));
    if (touch->phase == TouchPhase::MOVED) {
        if (place != _caret)
            moveCaret(place, true);
        return;
    }
    focus();
    const int64_t now = platform::Loop::current().now();
    const Point former = std::exchange(_lastPlace, touch->position);
    const bool isSamePlace = std::hypot(former.x - _lastPlace.x, former.y - _lastPlace.y) < DOUBLE_TAP_DISTANCE;
    const bool isDoubleTap = now - std::exchange(_lastPress, now) < DOUBLE_TAP_MILLISECONDS && isSamePlace;
    moveCaret(place, false);
    if (isDoubleTap) { // The word under it.
        int begin = place;
        int end = place;
        while (begin > 0 && isInWord(characters()[size_t(begin - 1)]))
            --begin;
        while (end < length() && isInWord(characters()[size_t(end)]))
            ++end;
        setSelection(begin, end);
    }
}

// --- Drawing ---

void TextInputField::renderBehindText(Painter& painter) {
    if (!hasFocus())
        return;
    const Rectangle box{0, 0, width() / scaleX(), height() / scaleY()};
    const auto onScreen = [&](const Line& line, double left, double right) {
        return Rectangle{line.x + left - scrollX(), line.top - scrollY(), right - left, line.height}.intersection(box);
    };
    const auto begin = size_t(selectionBegin());
    const auto end = size_t(selectionEnd());
    const auto composed = isComposing() ? end - _composed.size() : end;
    for (const auto& line : lines()) {
        const auto part = [&](size_t from, size_t to) {
            return onScreen(line, placeInLine(line, std::clamp(from, line.begin, line.end)),
                placeInLine(line, std::clamp(to, line.begin, line.end)));
        };
        if (const Rectangle selected = part(begin, end); !selected.isEmpty())
            fillRectangle(painter, selected, SELECTION_COLOR, 0.4);
        if (const Rectangle unsettled = part(composed, end); !unsettled.isEmpty())
            fillRectangle(painter, {unsettled.x, unsettled.bottom() - 1, unsettled.width, 1}, format().color);
    }
    if (_isCaretShown) {
        const Line& line = lineOf(size_t(std::min(_caret, length())));
        const double place = caretX(line) - line.x;
        fillRectangle(painter, onScreen(line, place, place + std::max(1.0, line.height / 16)), format().color);
    }
}

} // namespace display
