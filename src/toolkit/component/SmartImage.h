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
    void swapCorners(int first, int second);

    bool _isFlippedHorizontally = false;
    bool _isFlippedVertically = false;
};

/// A picture that is dyed: 0 shows it as it is, 1 its shape in the plain colour.
class TintImage : public SmartImage {
public:
    void setTintColor(uint32_t rgb) { set(_tintColor, rgb), updateTint(); }
    void setTintAmount(double amount) { set(_tintAmount, amount), updateTint(); }

    void render(display::Painter& painter) override;

protected:
    explicit TintImage(TexturePtr texture) : SmartImage(std::move(texture)) {}

private:
    void updateTint();

    uint32_t _tintColor = 0xFFFFFF;
    double _tintAmount = 0;
    uint32_t _added = 0;
};

} // namespace toolkit
