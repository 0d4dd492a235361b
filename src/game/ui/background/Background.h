#pragma once

#include "display/FrameClock.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace game::ui {

/// The picture behind the screens. One fades over into the next, which may wait for a while until it is allowed to.
class Background : public toolkit::SmartDisplayObjectContainer {
public:
    /// Of pictures that are not meant to cover the screen.
    static constexpr double DEFAULT_SCALE = 1.083984375;

    /// No texture: nothing is to be seen. The very first one stands there at once.
    void prepareTransition(toolkit::TexturePtr texture, bool isCovering = true);
    void animateTransition();

protected:
    Background() = default;
    void handleSizeUpdated() override;

private:
    struct Picture {
        std::shared_ptr<toolkit::SmartImage> image;
        bool isCovering = true;
    };
    Picture makePicture(const toolkit::TexturePtr& texture, bool isVisible, bool isCovering);
    void fit(const Picture& picture);
    void fitAll();
    void completeTransition();

    Picture _current;
    Picture _next;
};

} // namespace game::ui
