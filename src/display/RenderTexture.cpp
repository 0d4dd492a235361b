#include "display/RenderTexture.h"

#include "display/DisplayObject.h"

namespace display {

namespace {

// Not the window's: that one may be in the middle of a frame.
Painter& painter() {
    static auto* instance = new Painter;
    return *instance;
}

} // namespace

RenderTexture::RenderTexture(int width, int height, bool isPersistent)
    : _texture(Texture::empty(width, height)), _isPersistent(isPersistent) {
    _texture->storage()->makeDrawable();
}

void RenderTexture::begin(bool isCleared) {
    const auto& storage = *_texture->storage();
    const Rectangle all{0, 0, double(storage.width()), double(storage.height())};
    painter().begin({.storage = _texture->storage().get(),
                     .width = storage.width(),
                     .height = storage.height(),
                     .viewPort = all,
                     .area = all,
                     .isCleared = isCleared,
                     .eye = {all.width / 2, all.height / 2}});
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
