#include "game/screens/tournament/TitledList.h"

namespace game::screens {

namespace {

constexpr double ROWS_GAP = 8;

} // namespace

void TitledList::createChildren() {
    VerticalGroup::createChildren();
    if (!_titleKey.empty())
        add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_40_GRADIENT, _titleKey)->margin().setTop(12);
    _window = add<toolkit::VerticalScrollableGroup>();
    _window->fill();
    _window->setHAlign(toolkit::HorizontalAlign::CENTER);
    rows = platform::create<toolkit::VerticalGroup>(ROWS_GAP);
    rows->setRenderByLayersEnabled(true);
    rows->setIgnoreInvisible(false);
    _window->addContentObject(rows);
}

void TitledList::scrollToRow(int index, double rowHeight) {
    _window->scrollToPosition(index * (rowHeight + ROWS_GAP) + rowHeight / 2);
}

void TitledList::initInstance() {
    VerticalGroup::initInstance();
    setWidth(_rowWidth);
}

} // namespace game::screens
