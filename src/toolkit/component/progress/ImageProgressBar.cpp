#include "toolkit/component/progress/ImageProgressBar.h"

#include "toolkit/component/SmartImage.h"

namespace toolkit {

std::shared_ptr<display::DisplayObject> ImageProgressBar::createBgBar() {
    return _bgTexture ? platform::create<SmartImage>(_bgTexture) : nullptr;
}

std::shared_ptr<display::DisplayObject> ImageProgressBar::createLineBar() {
    return platform::create<SmartImage>(_lineTexture);
}

} // namespace toolkit
