#pragma once

#include "display/Image.h"
#include "toolkit/component/Textured.h"

namespace toolkit {

/// A picture, stretched to its size.
class SmartImage : public Textured<display::Image> {
public:
    void setFlipHorizontally(bool isFlipped);
    void setFlipVertically(bool isFlipped);

protected:
    /// Without a texture the image is empty until it gets one.
    explicit SmartImage(TexturePtr texture = nullptr) : Textured(std::move(texture)) {}
    void applySize() override { stretch(sizeComponent().width(), sizeComponent().height()); }

private:
    bool _isFlippedHorizontally = false;
    bool _isFlippedVertically = false;
};

} // namespace toolkit
