#pragma once

#include "display/TouchEvent.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/component/groups/Group.h"

namespace toolkit {

/// Shows which part of a list is seen. The player drags its handle, taps beside it to go there, and steps with its
/// ends.
class VScrollbar : public Group {
public:
    /// The player has moved the handle.
    static constexpr std::string_view CHANGE = "change";
    static constexpr std::string_view EVENT_SCROLL_UP_TRIGGERED = "scrollUpTriggered";
    static constexpr std::string_view EVENT_SCROLL_DOWN_TRIGGERED = "scrollDownTriggered";

    /// 0 at the top, 1 at the bottom.
    double progress() const { return _progress; }
    void setProgress(double progress);

    void updateFillSize() override;

protected:
    VScrollbar(TexturePtr bgTexture, TexturePtr handleTexture, int upDownButtonsHeight)
        : _bgTexture(std::move(bgTexture)), _handleTexture(std::move(handleTexture)), _endHeight(upDownButtonsHeight) {}
    void initInstance() override;
    void createChildren() override;

    std::shared_ptr<SmartImage> handle;

private:
    void addEnd(VerticalAlign gravity, std::string_view eventType);
    void handleTouch(display::TouchEvent& event);
    void press(double y);
    void follow(double y);
    double length() const { return height() / scaleY(); }

    TexturePtr _bgTexture;
    TexturePtr _handleTexture;
    const int _endHeight;
    double _progress = 0;
    bool _isPressed = false;
};

} // namespace toolkit
