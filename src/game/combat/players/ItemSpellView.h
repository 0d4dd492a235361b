#pragma once

#include "game/combat/players/BaseSpellView.h"
#include "game/ui/GameImage.h"

namespace game::combat {

/// The base of buttons for what comes from an item: its picture on a dark plate.
class ItemSpellView : public BaseSpellView {
protected:
    ItemSpellView() = default;
    void initInstance() override;
    void createChildren() override;
    void showView() override;

private:
    std::shared_ptr<toolkit::SmartImage> _image;
};

} // namespace game::combat
