#include "game/screens/chests/TextPanel.h"

#include "game/ui/GameImage.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

namespace {

constexpr double HEIGHT = 170;

} // namespace

void TextPanel::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.big"))->fill();
    _text = add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_36_WHITE, _textKey);
    _text->center();
}

void TextPanel::initInstance() {
    SimpleGroup::initInstance();
    setHeight(HEIGHT);
    fillWidth();
}

} // namespace game::screens
