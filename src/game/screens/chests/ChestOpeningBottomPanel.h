#pragma once

#include "game/data/ItemData.h"
#include "game/ui/buttons/GreenPriceButton.h"

namespace game::screens {

/// From which chest the rewards come, how many are left, and the button that leads on.
class ChestOpeningBottomPanel : public toolkit::SimpleGroup {
public:
    /// It rises into its place, which keeps its size meanwhile.
    void appear();
    void setRewardsLeft(int count);

protected:
    explicit ChestOpeningBottomPanel(std::shared_ptr<data::ItemData> chest) : _chest(std::move(chest)) {}
    void createChildren() override;
    void initInstance() override;

private:
    std::shared_ptr<data::ItemData> _chest;
    std::shared_ptr<toolkit::HorizontalGroup> _row;
    std::shared_ptr<ui::GameTextField> _rewardsLeft;
    std::shared_ptr<ui::GreenPriceButton> _nextButton;
};

} // namespace game::screens
