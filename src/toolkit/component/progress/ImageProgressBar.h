#pragma once

#include "toolkit/component/progress/BaseProgressBar.h"
#include "toolkit/textures/TexturesManager.h"

namespace toolkit {

/// As large as its pictures.
class ImageProgressBar : public BaseProgressBar {
protected:
    explicit ImageProgressBar(
        TexturePtr lineTexture, TexturePtr bgTexture = nullptr, bool fromLeftToRight = true, bool showShadow = false)
        : BaseProgressBar(fromLeftToRight, showShadow), _lineTexture(std::move(lineTexture)),
          _bgTexture(std::move(bgTexture)) {}
    std::shared_ptr<display::DisplayObject> createBgBar() override;
    std::shared_ptr<display::DisplayObject> createLineBar() override;

private:
    TexturePtr _lineTexture;
    TexturePtr _bgTexture;
};

} // namespace toolkit
