#include "game/combat/players/DisappearingImage.h"

#include <algorithm>

namespace game::combat {

using display::Quad;
using toolkit::SmartImage;

namespace {

constexpr double GONE_ALPHA = 0.01;

} // namespace

DisappearingImage::DisappearingImage(toolkit::TexturePtr source, toolkit::TexturePtr mask)
    : _source(std::move(source)), _maskTexture(std::move(mask)),
      _target(int(_source->width()), int(_source->height()), false) {}

void DisappearingImage::initInstance() {
    SmartImage::initInstance();
    const double width = _source->width();
    const double height = _source->height();
    _content = platform::create<display::Container>();
    _content->add<display::Image>(_source);

    // What is kept, the edge, what is gone: together they always cover all of the picture.
    _edge = _content->add<display::Container>();
    _edge->setBlendMode(display::BlendMode::MASK);
    _edge->add<Quad>(width, height, 0u);
    const auto mask = _edge->add<SmartImage>(_maskTexture);
    mask->setFlipHorizontally(true);
    mask->setHeight(height);
    mask->setX(width);
    const auto gone = _edge->add<Quad>(width, height, 0u);
    gone->setX(width + mask->width());
    gone->setAlpha(GONE_ALPHA);

    setTexture(_target.texture());
    draw();
}

void DisappearingImage::setProgress(double progress) {
    if (std::exchange(_progress, std::clamp(progress, 0.0, 1.0)) != _progress)
        draw();
}

void DisappearingImage::draw() {
    _edge->setX(-_progress * (_source->width() + _maskTexture->width()));
    _target.draw(*_content);
}

} // namespace game::combat
