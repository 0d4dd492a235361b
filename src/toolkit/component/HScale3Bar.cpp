#include "toolkit/component/HScale3Bar.h"

namespace toolkit {

HScale3Bar::HScale3Bar(TexturePtr picture, double first, double middle)
    : CutImage(std::move(picture), first, 0, middle, 0) {
    horizontal = Cut(texture()->width(), first, middle, 1);
}

} // namespace toolkit
