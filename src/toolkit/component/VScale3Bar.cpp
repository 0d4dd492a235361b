#include "toolkit/component/VScale3Bar.h"

namespace toolkit {

VScale3Bar::VScale3Bar(TexturePtr picture, double first, double middle)
    : CutImage(std::move(picture), 0, first, 0, middle) {
    vertical = Cut(texture()->height(), first, middle, 1);
}

} // namespace toolkit
