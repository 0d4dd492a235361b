#pragma once

#include "toolkit/component/HScale3Bar.h"
#include "toolkit/component/progress/BaseProgressBar.h"

namespace toolkit {

/// As wide as it is told, in colours of its own.
class HScaleProgressBar : public BaseProgressBar {
public:
    void setBgBarColor(uint32_t rgb) { _bgBar->setColor(rgb); }
    void setLineBarColor(uint32_t rgb) { _lineBar->setColor(rgb); }

protected:
    HScaleProgressBar(TexturePtr lineTexture, TexturePtr bgTexture, bool fromLeftToRight = true);
    std::shared_ptr<display::DisplayObject> createBgBar() override { return _bgBar; }
    std::shared_ptr<display::DisplayObject> createLineBar() override { return _lineBar; }
    void updateWidth() override;

private:
    std::shared_ptr<HScale3Bar> _bgBar;
    std::shared_ptr<HScale3Bar> _lineBar;
};

} // namespace toolkit
