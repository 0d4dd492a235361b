#pragma once

#include "game/managers/PersonalOptionData.h"
#include "game/ui/text/GameTextField.h"
#include "game/ui/windows/FramedWindow.h"

namespace game::ui {

/// Offers made for the player that belong together, side by side, and the time that is left for all of them: it goes
/// with them. It buys nothing by itself.
class PersonalOptionGroupBuyWindow : public FramedWindow {
protected:
    explicit PersonalOptionGroupBuyWindow(managers::PersonalOptionGroupData group);
    void createChildren() override;
    void initInstance() override;
    void handleReadyForOpen() override;

private:
    void addBanner();
    void addTimer(toolkit::Group& banner);
    void addOptions();
    void updateTimer();
    void showOffer(platform::Event& event);

    managers::PersonalOptionGroupData _group;
    std::optional<corelib::CountdownData> _countdown; ///< None: the offers stay.
    std::shared_ptr<GameTextField> _timerText;
};

} // namespace game::ui
