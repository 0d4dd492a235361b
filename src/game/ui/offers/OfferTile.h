#pragma once

#include "game/ui/RecordImage.h"
#include "game/ui/buttons/PlainButton.h"
#include "game/ui/buttons/SmallGreenPriceButton.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::ui {

/// The base of all that lies on the shop's counter: what it is called, how it looks, what it costs. All of it is one
/// button.
class OfferTile : public PlainButton {
public:
    static constexpr double WIDTH = 460, HEIGHT = 670;

protected:
    OfferTile() = default;
    void createChildren() override;
    static TextFormat titleFormat();
    /// Below all else, as large as the tile.
    std::shared_ptr<RecordImage> addPicture();

    std::shared_ptr<toolkit::SimpleGroup> ground;
    std::shared_ptr<toolkit::SimpleGroup> marks; ///< What else is written on it.
    std::shared_ptr<GameTextField> title;
    std::shared_ptr<SmallGreenPriceButton> priceButton;
};

} // namespace game::ui
