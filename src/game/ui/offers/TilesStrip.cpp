#include "game/ui/offers/TilesStrip.h"

#include "game/dictionary/Texts.h"

namespace game::ui {

namespace {

constexpr double GAP = 20;

} // namespace

void TilesStrip::createChildren() {
    HorizontalScrollableGroup::createChildren();
    fill();
    setHAlign(toolkit::HorizontalAlign::CENTER);
    setVAlign(toolkit::VerticalAlign::CENTER);
    contentPadding().setTo(_leftMargin, _rightMargin, 0, 0);
    _row = platform::create<toolkit::HorizontalGroup>(GAP);
    _row->setIgnoreInvisible(false);
    addContentObject(_row);
}

void TilesStrip::addEmptyText(const std::string& textKey) {
    _emptyText = platform::create<GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE);
    _emptyText->setTextProvider([textKey] { return getText(textKey, ""); });
    _emptyText->setVisible(false); // Until it is known.
    addContentObject(_emptyText);
}

} // namespace game::ui
