#include "game/screens/user/runes/RuneSlot.h"

#include "game/ui/tooltips/RuneTooltip.h"
#include "proto/dictionary/items.pb.h"

namespace game::screens {

using toolkit::Anchor;
using ui::GameImage;

namespace {

constexpr double WIDTH = 114, HEIGHT = 128;
constexpr double PICTURE_SIZE = 100;
constexpr double BADGE_OVERHANG = 9;

} // namespace

void RuneSlot::createChildren() {
    WornItemSlot::createChildren();
    _bg = add<GameImage>("rune.slot_bg");
    _bg->center().onLayer(1);
    _emptyIcon = add<GameImage>("rune.icon_empty");
    _emptyIcon->center().onLayer(2);
    _picture = add<ui::RecordImage>("", PICTURE_SIZE);
    _picture->center().onLayer(3);

    _badge = add<toolkit::SimpleGroup>();
    _badge->place(Anchor::TOP_RIGHT, {.right = -BADGE_OVERHANG, .top = -BADGE_OVERHANG});
    _badge->add<GameImage>("runes.level_bg")->center().onLayer(4);
    _level = _badge->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_24_WHITE_LEFT);
    _level->center().onLayer(5);
}

void RuneSlot::initInstance() {
    WornItemSlot::initInstance();
    setSize(WIDTH, HEIGHT);
    update();
}

void RuneSlot::setSelected(bool isSelected) {
    _bg->setTextureKey(isSelected ? "rune.slot_bg_selected" : "rune.slot_bg");
}

void RuneSlot::update() {
    const auto& rune = itemData();
    _emptyIcon->setVisible(!rune);
    _picture->setVisible(rune != nullptr);
    _badge->setVisible(rune != nullptr);
    if (!rune) {
        clearTooltip();
        return;
    }
    _picture->setLink(rune->artikulDic()->picture());
    _level->setText(std::to_string(rune->level()));
    setTooltip<ui::RuneTooltip>(rune);
}

} // namespace game::screens
