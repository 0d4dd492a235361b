#include "game/ui/background/Background.h"

#include "display/Tween.h"

#include <algorithm>

namespace game::ui {

using display::FrameClock;
using toolkit::SmartImage;

void Background::prepareTransition(toolkit::TexturePtr texture, bool isCovering) {
    const bool isVisible = texture != nullptr;
    if (!texture)
        texture = toolkit::TexturesManager::getInstance().getEmpty();
    const auto isLatest = [&] { return !_pictures.empty() && _pictures.back().image->texture() == texture; };
    if (!isLatest() && !_pictures.empty() && !_pictures.back().isShown) { // Its screen never came.
        removeChild(*_pictures.back().image, true);
        _pictures.pop_back();
    }
    if (!isLatest())
        addPicture(texture, isVisible);
    _pictures.back().isCovering = isCovering;
    fit(_pictures.back());
}

void Background::addPicture(const toolkit::TexturePtr& texture, bool isVisible) {
    const auto image = add<SmartImage>(texture);
    image->setVisible(isVisible);
    image->setAlpha(_pictures.empty() ? 1 : 0);
    // Some learn their size only from their pixels.
    image->addEventListener(EVENT_READY, {this, &Background::fitAll});
    _pictures.push_back({.image = image, .isShown = _pictures.empty()});
}

void Background::fit(const Picture& picture) const {
    auto& image = *picture.image;
    const auto& texture = *image.texture();
    const double ownWidth = width() / scaleX(), ownHeight = height() / scaleY();
    const double covering = std::max(ownWidth / texture.width(), ownHeight / texture.height());
    image.setScale(picture.isCovering ? covering : std::max(covering, DEFAULT_SCALE));
    image.setPosition((ownWidth - image.width()) / 2, (ownHeight - image.height()) / 2);
}

void Background::handleSizeUpdated() {
    SmartDisplayObjectContainer::handleSizeUpdated();
    fitAll();
}

void Background::fitAll() {
    for (const auto& picture : _pictures)
        fit(picture);
}

void Background::animateTransition() {
    if (_pictures.empty())
        return;
    _pictures.back().isShown = true;
    auto* image = _pictures.back().image.get();
    if (image->alpha() == 1)
        return;
    auto& clock = FrameClock::game();
    clock.removeTweens(image); // It may be on its way already.
    clock.tween(image, FADE_TIME).fadeTo(1).onComplete({this, [this, image] { removeAllBelow(*image); }});
}

void Background::removeAllBelow(const SmartImage& image) {
    while (_pictures.front().image.get() != &image) {
        removeChild(*_pictures.front().image, true);
        _pictures.erase(_pictures.begin());
    }
}

} // namespace game::ui
