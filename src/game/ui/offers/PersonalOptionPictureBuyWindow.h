#pragma once

#include "game/managers/PersonalOptionData.h"
#include "game/ui/windows/LayoutPopupContainer.h"

namespace game::ui {

/// An offer made for the player alone, as one large picture that leads to it, for as long as it stands. It buys nothing
/// by itself.
class PersonalOptionPictureBuyWindow : public LayoutPopupContainer {
protected:
    explicit PersonalOptionPictureBuyWindow(managers::PersonalOptionData option);
    void createChildren() override;
    void initInstance() override;
    void handleReadyForOpen() override;

private:
    void showOffer();

    managers::PersonalOptionData _personalOption;
};

} // namespace game::ui
