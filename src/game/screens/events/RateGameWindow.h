#pragma once

#include "game/ui/buttons/BlueGemButton.h"
#include "game/ui/windows/FramedWindow.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

/// Asks how the player likes the game. Who does is asked to say so in the store, who does not may tell us why.
class RateGameWindow : public ui::FramedWindow {
protected:
    RateGameWindow() { isModal = true; }
    void createChildren() override;
    void initInstance() override;
    void handleClose() override;

private:
    void startPage(const std::string& titleKey, const char* statusWhenClosed);
    std::shared_ptr<ui::BlueGemButton> addButton(
        toolkit::Group& row, const std::string& textKey, platform::Callback<void()> triggered);
    void askForStars();
    void showStars(int count);
    void askForStoreRating();
    void askForFeedback();
    void sayThanks();

    void handleRatingSelected();
    void handleStatusChanged(platform::Event& event);

    std::string _statusWhenClosed; ///< What closing the window with its button means.
    int _selectedRating = 0;
    std::vector<std::shared_ptr<display::DisplayObject>> _stars;
    std::shared_ptr<ui::BlueGemButton> _confirmButton;
};

} // namespace game::screens
