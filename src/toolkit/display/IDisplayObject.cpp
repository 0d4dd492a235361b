#include "toolkit/display/IDisplayObject.h"

#include "display/Container.h"
#include "platform/Error.h"

namespace toolkit {

void IDisplayObject::completeInit() {
    _size.completeInit();
    _size.margin.setUpdateCallback([this] { notifySizeChanged(); });
}

void IDisplayObject::notifySizeChanged() {
    if (auto* parent = of(view().parent()))
        parent->handleChildSizeChanged();
    view().dispatchEventWith(SIZE_CHANGED);
}

void IDisplayObject::setFixedWidth(double width) {
    if (!_size.isInited)
        throw platform::Error("Width setter can not be called before initInstance is completed");
    _size.final.width = width;
    _size.widthType = SizeType::PIXELS;
    view().changed();
    notifySizeChanged();
}

void IDisplayObject::setFixedHeight(double height) {
    if (!_size.isInited)
        throw platform::Error("Height setter can not be called before initInstance is completed");
    _size.final.height = height;
    _size.heightType = SizeType::PIXELS;
    view().changed();
    notifySizeChanged();
}

void IDisplayObject::resetFillSize() {
    if (_size.widthType == SizeType::FILL)
        _size.final.width = 0;
    if (_size.heightType == SizeType::FILL)
        _size.final.height = 0;
}

void IDisplayObject::updateWrapSize() {
    if (_size.widthType == SizeType::WRAP)
        _size.final.width = _size.measured.width;
    if (_size.heightType == SizeType::WRAP)
        _size.final.height = _size.measured.height;
}

void IDisplayObject::updateFillSize() {
    takeFillSize();
    handleSizeUpdated();
}

void IDisplayObject::takeFillSize() {
    const auto* parent = of(view().parent());
    if (!parent)
        return;
    if (_size.widthType == SizeType::FILL)
        _size.final.width = parent->fillWidthPerChild() / parent->view().scaleX() - _size.margin.horizontal();
    if (_size.heightType == SizeType::FILL)
        _size.final.height = parent->fillHeightPerChild() / parent->view().scaleX() - _size.margin.vertical();
}

} // namespace toolkit
