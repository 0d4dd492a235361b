#pragma once

#include "game/ui/buttons/PlainButton.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::ui {

/// Offers a video, and says what watching it brings. It goes with its tap.
class VideoAdButton : public PlainButton {
protected:
    /// One of `data::VideoAdPlaces`.
    explicit VideoAdButton(std::string place) : _place(std::move(place)) {}
    void createChildren() override;
    void handleTriggered() override;
    void dispatchRequiredEvent() override {} // Who holds it hears of the video from the service.

private:
    void addReward(toolkit::VerticalGroup& column);

    std::string _place;
};

} // namespace game::ui
