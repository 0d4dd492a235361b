#include "toolkit/component/progress/HScaleProgressBar.h"

namespace toolkit {

HScaleProgressBar::HScaleProgressBar(TexturePtr lineTexture, TexturePtr bgTexture, bool fromLeftToRight)
    : BaseProgressBar(fromLeftToRight, false), _bgBar(platform::create<HScale3Bar>(std::move(bgTexture))),
      _lineBar(platform::create<HScale3Bar>(std::move(lineTexture))) {}

void HScaleProgressBar::updateWidth() {
    _bgBar->setWidth(width() / scaleX());
    _lineBar->setWidth(width() / scaleX());
}

} // namespace toolkit
