#include "game/combat/players/ItemSpellView.h"

#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/items.pb.h"
#include "toolkit/component/ScaleImage.h"

namespace game::combat {

namespace {

constexpr double SIZE = 70;
constexpr double PLATE_OVERHANG = 18;
constexpr double IMAGE_SIZE = 68;

} // namespace

void ItemSpellView::initInstance() {
    BaseSpellView::initInstance();
    setSize(SIZE, SIZE);
}

void ItemSpellView::createChildren() {
    BaseSpellView::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.big_dark"))->fill().center().margin().setTo(-PLATE_OVERHANG);
    _image = add<toolkit::SmartImage>();
    _image->center();
}

void ItemSpellView::showView() {
    if (const auto item = dic().getItemArtikul(spellModel()->spellKey().artikul_id()))
        _image->setTexture(ui::textureOfLink(item->picture()));
    _image->setSize(IMAGE_SIZE, IMAGE_SIZE);
}

} // namespace game::combat
