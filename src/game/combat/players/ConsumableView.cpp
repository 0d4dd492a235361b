#include "game/combat/players/ConsumableView.h"

namespace game::combat {

using toolkit::Anchor;
using ui::BitmapTextFormats;

namespace {

constexpr double COUNT_PLATE_SIZE = 28;
constexpr double COUNT_OVERHANG = 4;
constexpr double COUNT_SIZE = 21; // Items are drawn smaller than the rest; their numbers are not.

constexpr int USE_INDICATOR_LAYER = 5;
constexpr int COUNT_LAYER = 6;

} // namespace

void ConsumableView::createChildren() {
    ItemSpellView::createChildren();
    _state = add<SpellState>();
    _useIndicator = add<ui::GameImage>("combat.cast_spell");
    _useIndicator->center().onLayer(USE_INDICATOR_LAYER);

    const auto corner = add<toolkit::SimpleGroup>();
    corner->setSize(COUNT_PLATE_SIZE, COUNT_PLATE_SIZE);
    corner->place(Anchor::BOTTOM_RIGHT, {.right = -COUNT_OVERHANG, .bottom = -COUNT_OVERHANG});
    const auto plate = corner->add<ui::GameImage>("combat.count_bg");
    plate->setSize(COUNT_PLATE_SIZE, COUNT_PLATE_SIZE);
    plate->onLayer(USE_INDICATOR_LAYER);
    _count = corner->add<ui::GameTextField>(BitmapTextFormats::BOLD_16_GRADIENT);
    _count->setFontSize(COUNT_SIZE);
    _count->center().onLayer(COUNT_LAYER);
}

void ConsumableView::showView() {
    ItemSpellView::showView();
    _state->init(spellModel());
    showCount();
}

void ConsumableView::handleSpellChanged() {
    ItemSpellView::handleSpellChanged();
    showCount();
}

void ConsumableView::showCount() {
    const int count = spellModel()->castCount();
    setVisible(count > 0);
    _count->setText(std::to_string(count));
}

} // namespace game::combat
