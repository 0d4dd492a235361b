#pragma once

#include "toolkit/component/SmartImage.h"

namespace toolkit {

/// A picture that is dyed: 0 shows it as it is, 1 its shape in the plain colour.
class TintImage : public SmartImage {
public:
    void setTintColor(uint32_t rgb) { set(_tintColor, rgb), updateTint(); }
    void setTintAmount(double amount) { set(_tintAmount, amount), updateTint(); }

    void render(display::Painter& painter) override;

protected:
    explicit TintImage(TexturePtr texture) : SmartImage(std::move(texture)) { setTouchable(false); }

private:
    void updateTint();

    uint32_t _tintColor = 0xFFFFFF;
    double _tintAmount = 0;
    uint32_t _added = 0;
};

} // namespace toolkit
