#pragma once

#include "game/core/Waiting.h"
#include "game/data/ItemData.h"
#include "game/ui/buttons/GreenPriceButton.h"
#include "game/ui/text/BottomTextPanel.h"

namespace game::screens {

/// How a pet is: so many of it found, or hungry, or full. Who is not full can be fed here.
class PetsBottomPanel : public toolkit::HorizontalGroup {
public:
    void setItemData(std::shared_ptr<data::ItemData> pet);

protected:
    PetsBottomPanel();
    void createChildren() override;
    void initInstance() override;
    void destroy() override;

private:
    void update();
    void feed();
    void handleNewItem(platform::Event& event);

    std::shared_ptr<data::ItemData> _pet;
    std::shared_ptr<ui::BottomTextPanel> _panel;
    std::shared_ptr<ui::GameTextField> _progress;
    std::shared_ptr<ui::GreenPriceButton> _feedButton;
    core::Waiting _waiting; ///< Until the fed pet is here.
};

} // namespace game::screens
