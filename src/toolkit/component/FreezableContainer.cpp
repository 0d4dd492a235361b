#include "toolkit/component/FreezableContainer.h"

#include "display/Filter.h"

namespace toolkit {

namespace {

// Rims and shadows of windows reach beyond their box.
constexpr double RIM = 40;

} // namespace

void FreezableContainer::freeze() {
    _isFrozen = true;
    if (_content)
        _content->setFilter(std::make_shared<display::StillFilter>(RIM));
}

void FreezableContainer::unfreeze() {
    _isFrozen = false;
    if (_content)
        _content->setFilter(nullptr);
    changed();
}

void FreezableContainer::setContentObject(std::shared_ptr<SmartDisplayObjectContainer> content) {
    if (_content)
        removeChild(*_content, true);
    _content = std::move(content);
    if (_content)
        addChild(_content);
    if (_isFrozen)
        freeze();
}

display::DisplayObject* FreezableContainer::hitTest(display::Point local, bool isForTouch) {
    auto* hit = SimpleGroup::hitTest(local, isForTouch);
    return hit && _isFrozen ? this : hit;
}

void FreezableContainer::render(display::Painter& painter) {
    using display::Matrix;
    if (!_isFrozen) {
        SimpleGroup::render(painter);
        return;
    }
    const Matrix own = painter.matrix();
    const double middleX = width() / scaleX() / 2, middleY = height() / scaleY() / 2;
    painter.setMatrix(own * Matrix::translation(middleX, middleY) *
                      Matrix::scaling(_frozenContentScale, _frozenContentScale) *
                      Matrix::translation(-middleX, -middleY));
    SimpleGroup::render(painter);
    painter.setMatrix(own);
}

} // namespace toolkit
