#include "toolkit/display/IDisplayObject.h"

#include "display/Container.h"
#include "platform/Error.h"

#include <array>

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

void IDisplayObject::notifyReadiness(bool isReady) {
    if (auto* parent = of(view().parent()))
        parent->handleChildReadiness(*this, isReady);
    view().dispatchEventWith(isReady ? EVENT_READY : EVENT_NOT_READY);
}

void IDisplayObject::setFixedWidth(double width) {
    if (!_size.isInited)
        throw platform::Error("Width setter can not be called before initInstance is completed");
    setFixed(_size.final.width, width, _size.widthType);
}

void IDisplayObject::setFixedHeight(double height) {
    if (!_size.isInited)
        throw platform::Error("Height setter can not be called before initInstance is completed");
    setFixed(_size.final.height, height, _size.heightType);
}

void IDisplayObject::setFixed(double& length, double value, SizeType& type) {
    if (length == value && type == SizeType::PIXELS)
        return; // Views size their children with each pass, which must not ask for the next one.
    length = value;
    type = SizeType::PIXELS;
    handleSizeSet();
    view().changed();
    notifySizeChanged();
}

void IDisplayObject::changeType(SizeType& type, SizeType value) {
    if (std::exchange(type, value) == value)
        return;
    handleSizeSet();
    view().changed();
    notifySizeChanged();
}

IDisplayObject& IDisplayObject::place(Anchor anchor, const Gaps& margins) {
    constexpr std::array COLUMNS{HorizontalAlign::LEFT, HorizontalAlign::CENTER, HorizontalAlign::RIGHT};
    constexpr std::array ROWS{VerticalAlign::TOP, VerticalAlign::CENTER, VerticalAlign::BOTTOM};
    _size.horizontalGravity = COLUMNS[size_t(anchor) % 3];
    _size.verticalGravity = ROWS[size_t(anchor) / 3];
    _size.margin.setTo(margins.left, margins.right, margins.top, margins.bottom);
    return *this;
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
