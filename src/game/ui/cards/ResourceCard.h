#pragma once

#include "game/ui/cards/Card.h"

namespace game::ui {

/// So much of a resource. All resources are of one quality.
class ResourceCard : public Card {
public:
    static int qualityId();

    void setResourceId(int resourceId);
    void setAmount(int amount);

protected:
    ResourceCard() = default;
};

} // namespace game::ui
