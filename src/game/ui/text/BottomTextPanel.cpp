#include "game/ui/text/BottomTextPanel.h"

#include "game/ui/background/Plate.h"

namespace game::ui {

namespace {

constexpr double HEIGHT = 200;
constexpr double GAP = 20;
constexpr double TEXT_MARGIN = 30;

} // namespace

void BottomTextPanel::createChildren() {
    SimpleGroup::createChildren();
    addBar(*this);

    _contentGroup = add<toolkit::VerticalGroup>(GAP, toolkit::HorizontalAlign::CENTER);
    _contentGroup->fillWidth().center();
    _text = _contentGroup->add<GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE.centred(), _textKey);
    _text->fillWidth();
    _text->margin().setTo(TEXT_MARGIN, TEXT_MARGIN, 0, 0);
}

void BottomTextPanel::initInstance() {
    SimpleGroup::initInstance();
    setHeight(HEIGHT);
    fillWidth();
}

} // namespace game::ui
