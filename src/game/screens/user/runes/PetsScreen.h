#pragma once

#include "game/data/SelectedRuneData.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/user/runes/PetInfoView.h"
#include "game/screens/user/runes/PetsAvatarsList.h"
#include "game/screens/user/runes/PetsBottomPanel.h"
#include "game/screens/user/runes/WearScreen.h"
#include "game/ui/buttons/SmallGreenButton.h"

namespace game::screens {

/// The player's pets: who goes along with whom, and who is hungry.
class PetsScreen : public WearScreen {
public:
    static constexpr const char* NAME = ScreenNames::PETS;

    /// With a pet to look at (`PetsScreenParams`), or with none: then it is any that the player has.
    void applyParams(std::shared_ptr<navigation::BaseScreenParams> params) override;

protected:
    PetsScreen();
    void createChildren() override;
    void initInstance() override;

private:
    void handlePetSelected(platform::Event& event);
    void select(const data::SelectedRuneData& pet);
    void updateEquipButton();
    /// Takes it along, or leaves it at home.
    void move();
    void completeMove(int cultId);
    void endMove();
    void handleNewItem(platform::Event& event);
    void handleItemRemoved(platform::Event& event);

    data::SelectedRuneData _pet;
    bool _isAnswered = false; ///< The server has agreed to the move.
    bool _hasLeft = false;    ///< Its old place.
    std::shared_ptr<PetInfoView> _info;
    std::shared_ptr<ui::SmallGreenTextButton> _equipButton;
    std::shared_ptr<PetsAvatarsList> _avatars;
    std::shared_ptr<PetsBottomPanel> _panel;
};

} // namespace game::screens
