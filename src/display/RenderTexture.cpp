#include "display/RenderTexture.h"

#include "display/Display.h"

#include <cmath>

namespace display {

namespace {

// Not the window's: that one may be in the middle of a frame.
Painter& painter() {
    static auto* instance = new Painter;
    return *instance;
}

double screenScale() {
    const auto* display = Display::current();
    const double scale = display ? display->contentScale() : 1;
    return scale > 0 && std::isfinite(scale) ? scale : 1;
}

} // namespace

RenderTexture::RenderTexture(int width, int height, bool isPersistent)
    : _scale(screenScale()), _isPersistent(isPersistent) {
    const double pixelWidth = width * _scale, pixelHeight = height * _scale;
    const auto storage = std::make_shared<TextureStorage>(
        int(std::ceil(pixelWidth)), int(std::ceil(pixelHeight)), TextureStorage::Options{});
    storage->makeDrawable();
    // The last pixels may be there in part.
    _texture = std::make_shared<Texture>(
        std::make_shared<Texture>(storage, _scale), Texture::Region{{0, 0, pixelWidth, pixelHeight}, {}, false});
}

void RenderTexture::begin(bool isCleared) {
    const auto& storage = *_texture->storage();
    const Rectangle all{0, 0, double(storage.width()), double(storage.height())};
    const Rectangle area{0, 0, all.width / _scale, all.height / _scale};
    painter().begin({.storage = _texture->storage().get(),
        .width = storage.width(),
        .height = storage.height(),
        .viewPort = all,
        .area = area,
        .isCleared = isCleared,
        .eye = {area.width / 2, area.height / 2}});
}

void RenderTexture::clear() {
    begin(true);
    painter().end();
    DisplayObject::picturesChanged();
}

void RenderTexture::draw(DisplayObject& object) {
    draw(object, object.matrix());
}

void RenderTexture::draw(DisplayObject& object, const Matrix& place) {
    begin(!_isPersistent);
    painter().setMatrix(place * object.matrix().inverted()); // The painter adds the object's own.
    painter().draw(object);
    painter().end();
    DisplayObject::picturesChanged();
}

} // namespace display
