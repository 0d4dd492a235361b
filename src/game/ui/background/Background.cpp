#include "game/ui/background/Background.h"

#include "display/Tween.h"

namespace game::ui {

using display::FrameClock;
using toolkit::SmartImage;

namespace {

constexpr double FADE_TIME = 0.25;

} // namespace

void Background::prepareTransition(toolkit::TexturePtr texture, bool isCovering) {
    const bool isVisible = texture != nullptr;
    if (!texture)
        texture = toolkit::TexturesManager::getInstance().getEmpty();
    if (!_current.image) {
        _current = makePicture(texture, isVisible, isCovering);
        return;
    }
    auto& latest = _next.image ? _next : _current;
    if (latest.image->texture() == texture) {
        latest.isCovering = isCovering;
        fit(latest);
        return;
    }
    completeTransition();
    _next = makePicture(texture, isVisible, isCovering);
    _next.image->setAlpha(0);
}

Background::Picture Background::makePicture(const toolkit::TexturePtr& texture, bool isVisible, bool isCovering) {
    const Picture picture{add<SmartImage>(texture), isCovering};
    picture.image->setVisible(isVisible);
    // Some learn their size only from their pixels.
    picture.image->addEventListener(EVENT_READY, {this, &Background::fitAll});
    fit(picture);
    return picture;
}

void Background::fit(const Picture& picture) {
    if (!picture.image)
        return;
    auto& image = *picture.image;
    const auto& texture = *image.texture();
    const double ownWidth = width() / scaleX(), ownHeight = height() / scaleY();
    image.setScale(
        picture.isCovering ? std::max(ownWidth / texture.width(), ownHeight / texture.height()) : DEFAULT_SCALE);
    image.setPosition((ownWidth - image.width()) / 2, (ownHeight - image.height()) / 2);
}

void Background::handleSizeUpdated() {
    SmartDisplayObjectContainer::handleSizeUpdated();
    fitAll();
}

void Background::fitAll() {
    fit(_current);
    fit(_next);
}

void Background::animateTransition() {
    if (_next.image)
        FrameClock::game().tween(_next.image, FADE_TIME).fadeTo(1).onComplete({this, &Background::completeTransition});
}

void Background::completeTransition() {
    if (!_next.image)
        return;
    FrameClock::game().removeTweens(_next.image.get());
    removeChild(*_current.image, true);
    _current = std::exchange(_next, {});
    _current.image->setAlpha(1);
}

} // namespace game::ui
