#include "toolkit/component/SmartImage.h"

#include <cmath>

namespace toolkit {

void SmartImage::initInstance() {
    setOriginalSize(texture()->width(), texture()->height());
    _isReady = TexturesManager::getInstance().isReady(texture());
    Smart::initInstance();
    checkTextureReady();
}

double SmartImage::width() const { return sizeComponent().width() * std::abs(scaleX()); }

double SmartImage::height() const { return sizeComponent().height() * std::abs(scaleY()); }

void SmartImage::applySize() { stretch(sizeComponent().width(), sizeComponent().height()); }

void SmartImage::setTexture(TexturePtr texture) {
    if (!texture || texture == this->texture())
        return;
    Image::setTexture(std::move(texture));
    if (!sizeInited())
        return;
    setOriginalSize(this->texture()->width(), this->texture()->height());
    updateWrapSize();
    applySize();
    checkTextureReady();
    notifySizeChanged();
}

void SmartImage::checkTextureReady() {
    auto& textures = TexturesManager::getInstance();
    const bool isReady = textures.isReady(texture());
    if (!isReady)
        textures.addReadyCallback(texture(), {this, [this, awaited = std::weak_ptr(texture())] {
                                                  if (awaited.lock() == texture()) // It may show another one by now.
                                                      setReady(true);
                                              }});
    setReady(isReady);
}

void SmartImage::setReady(bool isReady) {
    if (std::exchange(_isReady, isReady) != isReady)
        dispatchEventWith(isReady ? EVENT_READY : EVENT_NOT_READY);
}

void SmartImage::setFlipHorizontally(bool isFlipped) {
    if (std::exchange(_isFlippedHorizontally, isFlipped) == isFlipped)
        return;
    for (const int left : {0, 2}) {
        const display::Point former = textureCoordinates(left);
        setTextureCoordinates(left, textureCoordinates(left + 1));
        setTextureCoordinates(left + 1, former);
    }
}

void SmartImage::setFlipVertically(bool isFlipped) {
    if (std::exchange(_isFlippedVertically, isFlipped) == isFlipped)
        return;
    for (const int top : {0, 1}) {
        const display::Point former = textureCoordinates(top);
        setTextureCoordinates(top, textureCoordinates(top + 2));
        setTextureCoordinates(top + 2, former);
    }
}

} // namespace toolkit
