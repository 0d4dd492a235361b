#include "game/combat/players/ConsumableView.h"

namespace game::combat {

using toolkit::Anchor;
using ui::BitmapTextFormats;

namespace {

constexpr int USE_INDICATOR_LAYER = 5;
constexpr int COUNT_LAYER = 6;

} // namespace

void ConsumableView::createChildren() {
    ItemSpellView::createChildren();
    _state = add<SpellState>();
    _count = add<ui::GameTextField>(BitmapTextFormats::BOLD_16_GRADIENT);
    _count->place(Anchor::BOTTOM_RIGHT, {.right = 4, .bottom = 3}).onLayer(COUNT_LAYER);
    _useIndicator = add<ui::GameImage>("combat.cast_spell");
    _useIndicator->center().onLayer(USE_INDICATOR_LAYER);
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
