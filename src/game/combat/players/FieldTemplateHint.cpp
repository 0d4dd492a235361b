#include "game/combat/players/FieldTemplateHint.h"

#include "game/combat/field/CellView.h"
#include "game/combat/field/FieldTemplate.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

using ui::BitmapTextFormats;

namespace {

constexpr double TEXT_WIDTH = 370;

/// Small shapes are drawn larger.
constexpr double LARGER_SCALE = 1.4;
constexpr double LARGE_WIDTH = 250;
constexpr double LARGE_HEIGHT = 100;
/// What the texts leave; a whole column of the field is drawn smaller.
constexpr double ROOM_HEIGHT = 230;

} // namespace

void FieldTemplateHint::createChildren() {
    BaseCombatSpellHint::createChildren();
    _drawing = picture->add<toolkit::SmartDisplayObjectContainer>();
    _drawing->center();
    const auto message =
        offer->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_CENTER, "combat.field_template.hint");
    message->setWidth(TEXT_WIDTH);
}

void FieldTemplateHint::destroy() {
    clearDrawing();
    BaseCombatSpellHint::destroy();
}

void FieldTemplateHint::showSpell(const SpellModel& spell) {
    BaseCombatSpellHint::showSpell(spell);
    clearDrawing();
    const auto& data = *spell.fieldTemplateData();
    const auto effect = dic().getFieldEffect(data.effectId);
    title->setText(effect ? effect->title() : "");
    description->setText(effect ? effect->description() : "");
    draw(data);
}

void FieldTemplateHint::clearDrawing() {
    if (const auto old = std::exchange(_template, nullptr))
        old->dispose();
    _drawing->removeAllChildren(true);
}

void FieldTemplateHint::draw(const FieldTemplateData& data) {
    _template = platform::create<FieldTemplate>(data);
    const auto area = _template->area();
    const auto shape = _drawing->add<display::Sprite>(); // Its origin is the corner of the cell that is aimed at.
    shape->setPosition(-area.x, -area.y);
    shape->addChild(_template->border());
    shape->addChild(_template->bg());

    const auto effect = dic().getFieldEffect(data.effectId);
    const auto cell = effect ? dic().getCell(effect->end_cell_id()) : nullptr;
    const auto mark = cell ? ui::textureOfLink(cell->picture()) : ui::textureOf("combat.field_template.destroy_cell");
    for (const auto& point : data.points)
        shape->add<toolkit::SmartImage>(mark)->setPosition(point.x * CellView::SIZE, -point.y * CellView::SIZE);

    const bool isSmall = area.width < LARGE_WIDTH && area.height < LARGE_HEIGHT;
    const double room = std::min(1.0, ROOM_HEIGHT / area.height);
    _drawing->setScale(isSmall ? LARGER_SCALE : room);
    _drawing->setSize(area.width * _drawing->scale(), area.height * _drawing->scale());
}

void FieldTemplateHint::setErrorVisible(bool isVisible) {
    BaseCombatSpellHint::setErrorVisible(isVisible);
    offer->setVisible(!isVisible);
    // While the player aims, taps on the field are meant for it.
    closeOnClickOutside = isVisible;
}

} // namespace game::combat
