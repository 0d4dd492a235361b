#pragma once

#include "display/FrameClock.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

#include <vector>

namespace game::ui {

/// The picture behind the screens. One fades over into the next, which may wait for a while until it is allowed to:
/// until then the old one stays, whatever else was meant to come.
class Background : public toolkit::SmartDisplayObjectContainer {
public:
    static constexpr double FADE_TIME = 0.25;
    /// At least, of pictures that are larger than most screens: they grow only where they would end before the edge.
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
        bool isShown = false; ///< Or on its way.
    };
    void addPicture(const toolkit::TexturePtr& texture, bool isVisible);
    void fit(const Picture& picture) const;
    void fitAll();
    void removeAllBelow(const toolkit::SmartImage& image);

    std::vector<Picture> _pictures; ///< The latest last. The others go when it stands.
};

} // namespace game::ui
