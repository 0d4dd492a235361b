#include "game/ui/RecordImage.h"

#include "game/ui/GameImage.h"

#include <algorithm>

namespace game::ui {

void RecordImage::initInstance() {
    SmartImage::initInstance();
    setLink(_initialLink);
}

void RecordImage::setLink(const std::string& dicLink) {
    setVisible(!dicLink.empty());
    if (visible())
        setTexture(textureOfLink(dicLink));
}

void RecordImage::setTexture(toolkit::TexturePtr texture) {
    SmartImage::setTexture(std::move(texture));
    fit();
}

void RecordImage::setMaxSize(double pixels) {
    _maxSize = pixels;
    fit();
}

void RecordImage::fit() {
    const double longest = std::max(texture()->width(), texture()->height());
    if (_maxSize > 0 && longest > 0)
        setScale(std::min(1.0, _maxSize / longest));
}

} // namespace game::ui
