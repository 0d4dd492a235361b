#include "game/ui/report/BugReportPopUpMenu.h"

#include "display/Stage.h"
#include "game/dictionary/Texts.h"

#include <cmath>

namespace game::ui {

using display::TouchEvent;
using display::TouchPhase;

namespace {

constexpr double WIDTH = ReportStyle::FIELD_WIDTH;
constexpr double HEIGHT = ReportStyle::FIELD_HEIGHT;
constexpr double TEXT_X = 8;
constexpr double TEXT_Y = 8;
constexpr double LIST_WIDTH = 442; // At most: the form's.

/// A title longer than its row ends there.
std::shared_ptr<display::VectorTextField> addTitle(
    display::Container& parent, const std::string& title, double y, double width) {
    auto text = ReportStyle::addText(parent, "", 16, width - 2 * TEXT_X);
    text->setAutoSize("none");
    text->setWordWrap(false);
    text->setMultiline(false);
    text->setText(title);
    text->setPosition(TEXT_X, y + TEXT_Y);
    return text;
}

} // namespace

void BugReportPopUpMenu::initInstance() {
    Container::initInstance();
    _field = add<Container>();
    ReportStyle::addPlate(*_field, ReportStyle::LIST_PICTURE, WIDTH, HEIGHT);
    _value = addTitle(*_field, "", 0, WIDTH);
    _list = add<Container>();
    setTicketTypes({});
    // A tap anywhere else closes the list.
    addEventListener(ADDED_TO_STAGE, whileAlive([this] {
        stage()->addEventListener(TouchEvent::TOUCH, {this, &BugReportPopUpMenu::handleStageTouch});
    }));
}

void BugReportPopUpMenu::setTicketTypes(std::vector<TicketType> types) {
    _types = std::move(types);
    _chosen = -1;
    _value->setText(getText("kayako.choose_theme"));
    _value->setColor(ReportStyle::INACTIVE_COLOR);
    fillList();
    dispatchEventWith(CHANGE);
}

void BugReportPopUpMenu::fillList() {
    _list->removeAllChildren(true);
    _list->setVisible(false);
    if (_types.empty())
        return;
    const auto titles = platform::create<Container>();
    double longest = WIDTH - 2 * TEXT_X;
    for (size_t i = 0; i < _types.size(); ++i)
        longest = std::max(longest, addTitle(*titles, _types[i].title, double(i) * HEIGHT, LIST_WIDTH)->textWidth());
    const double width = std::min(longest + 2 * TEXT_X, LIST_WIDTH);
    ReportStyle::addPlate(*_list, ReportStyle::LIST_PICTURE, width, HEIGHT * double(_types.size()));
    _selector = ReportStyle::addPlate(*_list, ReportStyle::LIST_SELECTED_PICTURE, width - 2, HEIGHT - 2);
    _selector->setPosition(1, 1);
    _list->addChild(titles);
}

void BugReportPopUpMenu::handleStageTouch(TouchEvent& event) {
    const auto phase = event.touch().phase;
    if (!_list->visible()) {
        if (ReportStyle::isTap(event, *_field))
            _list->setVisible(!_types.empty());
        return;
    }
    const auto* touch = event.touchOn(*_list);
    if (touch && phase != TouchPhase::ENDED)
        _selector->setY(rowOf(*touch) * HEIGHT + 1);
    else if (touch)
        choose(rowOf(*touch));
    else if (phase == TouchPhase::ENDED)
        _list->setVisible(false);
}

int BugReportPopUpMenu::rowOf(const display::Touch& touch) const {
    return std::clamp(int(std::floor(touch.positionIn(*_list).y / HEIGHT)), 0, int(_types.size()) - 1);
}

void BugReportPopUpMenu::choose(int row) {
    _chosen = row;
    _value->setText(_types[size_t(row)].title);
    _value->setColor(ReportStyle::ACTIVE_COLOR);
    _list->setVisible(false);
    dispatchEventWith(CHANGE);
}

} // namespace game::ui
