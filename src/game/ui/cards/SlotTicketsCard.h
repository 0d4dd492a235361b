#pragma once

#include "game/ui/cards/Card.h"

namespace game::ui {

/// Free turns of the slot machine.
class SlotTicketsCard : public Card {
protected:
    explicit SlotTicketsCard(int amount) : _amount(amount) {}
    void createChildren() override;

private:
    int _amount;
};

} // namespace game::ui
