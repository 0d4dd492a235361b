#pragma once

#include "game/combat/players/ItemSpellView.h"
#include "game/combat/players/SpellState.h"

namespace game::combat {

/// An elixir, with how many are left. The last one takes its button with it.
class ConsumableView : public ItemSpellView {
protected:
    ConsumableView() = default;
    void createChildren() override;
    void showView() override;
    void handleSpellChanged() override;
    void setUseIndicatorVisible(bool isVisible) override { _useIndicator->setVisible(isVisible); }

private:
    void showCount();

    std::shared_ptr<SpellState> _state;
    std::shared_ptr<ui::GameTextField> _count;
    std::shared_ptr<ui::GameImage> _useIndicator;
};

} // namespace game::combat
