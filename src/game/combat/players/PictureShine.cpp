#include "game/combat/players/PictureShine.h"

#include "display/Tween.h"
#include "game/combat/animation/ManaTeaserController.h"

namespace game::combat {

using display::FrameClock;

namespace {

constexpr double LIGHT_ALPHA = 0.6;

} // namespace

void PictureShine::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setTouchable(false);
    setVisible(false);
}

void PictureShine::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    _light = add<toolkit::SmartSprite>();
    _dawn = _light->add<display::Quad>(1.0, 1.0, 0xFFFFFFu);
    _dusk = _light->add<display::Quad>(1.0, 1.0, 0xFFFFFFu);
    for (const int corner : {0, 1, 2, 3}) { // Brightest in the middle: no edge runs over the picture.
        _dawn->setCorner(corner, 0xFFFFFF, corner < 2 ? 0 : LIGHT_ALPHA);
        _dusk->setCorner(corner, 0xFFFFFF, corner < 2 ? LIGHT_ALPHA : 0);
    }
    _dawn->setBlendMode(display::BlendMode::ADD);
    _dusk->setBlendMode(display::BlendMode::ADD);
}

void PictureShine::start() {
    // By now the picture is there with its true size.
    const double width = _picture->width();
    const double height = _picture->height();
    const auto shape = platform::create<toolkit::SmartImage>(_picture->texture());
    shape->setSize(width, height);
    setMask(shape);
    _dawn->resize(width, height / 2);
    _dusk->resize(width, height / 2);
    _dusk->setY(height / 2);
    _light->setY(height);

    auto& clock = FrameClock::game();
    clock.removeTweens(_light.get());
    clock.tween(_light, ManaTeaserController::ANIMATION_TIME)
        .moveTo(0, -height)
        .onComplete({this, &PictureShine::stop});
    setVisible(true);
}

void PictureShine::stop() {
    FrameClock::game().removeTweens(_light.get());
    setVisible(false);
}

} // namespace game::combat
