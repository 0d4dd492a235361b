#pragma once

#include "display/Image.h"
#include "toolkit/display/Smart.h"
#include "toolkit/textures/TexturesManager.h"

namespace toolkit {

/// A picture. Its size is that of the texture, or the one it is given, times its scale. It is ready when its texture is.
class SmartImage : public Smart<display::Image> {
public:
    double width() const override;
    void setWidth(double width) override { setFixedWidth(width), applySize(); }
    double height() const override;
    void setHeight(double height) override { setFixedHeight(height), applySize(); }
    void setSize(double width, double height) { setWidth(width), setHeight(height); }

    /// Null and the one already shown change nothing.
    void setTexture(TexturePtr texture) override;
    bool isReadyToShow() const override { return _isReady; }

    void setFlipHorizontally(bool isFlipped);
    void setFlipVertically(bool isFlipped);

protected:
    /// Without a texture the image is empty until it gets one.
    explicit SmartImage(TexturePtr texture = nullptr)
        : Smart(texture ? std::move(texture) : TexturesManager::getInstance().getEmpty()) {}
    void initInstance() override;
    void handleSizeUpdated() override { applySize(); }

private:
    void applySize();
    void checkTextureReady();
    void setReady(bool isReady);

    bool _isReady = false;
    bool _isFlippedHorizontally = false;
    bool _isFlippedVertically = false;
};

} // namespace toolkit
