#pragma once

#include "display/Painter.h"

namespace display {

/// A texture to draw display objects into, at any moment: from tweens and event handlers, not only while a frame is
/// drawn. It has as many pixels as the screen shows of it, so that snapshots are as sharp as what they were taken of.
/// After a lost context it is empty.
class RenderTexture {
public:
    /// In logical pixels. What is not persistent is cleared before each drawing.
    RenderTexture(int width, int height, bool isPersistent = true);

    const TexturePtr& texture() const { return _texture; }

    /// To transparent.
    void clear();
    /// The object with its alpha, blend mode, filter, mask and children, whether it is on the stage or not. What its
    /// parents do to it does not count. `place` stands in for its own position, scale and rotation.
    void draw(DisplayObject& object);
    void draw(DisplayObject& object, const Matrix& place);

private:
    void begin(bool isCleared);

    double _scale; ///< Pixels for each logical one.
    TexturePtr _texture;
    bool _isPersistent;
};

} // namespace display
