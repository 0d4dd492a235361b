#pragma once

#include "display/Image.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"
#include "toolkit/display/SmartSprite.h"

namespace game::combat {

/// Light that runs up over a picture once, as the mana teaser bids. Stands where the picture stands.
class PictureShine : public toolkit::SmartDisplayObjectContainer {
public:
    void start();
    void stop();

protected:
    explicit PictureShine(std::shared_ptr<toolkit::SmartImage> picture) : _picture(std::move(picture)) {}
    void initInstance() override;
    void createChildren() override;

private:
    std::shared_ptr<toolkit::SmartImage> _picture;
    std::shared_ptr<toolkit::SmartSprite> _light;
    std::shared_ptr<display::Quad> _dawn;
    std::shared_ptr<display::Quad> _dusk;
};

} // namespace game::combat
