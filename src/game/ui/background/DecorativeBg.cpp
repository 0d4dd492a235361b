#include "game/ui/background/DecorativeBg.h"

#include "game/ui/GameImage.h"

namespace game::ui {

using toolkit::SmartImage;

namespace {

constexpr double SIDE_DECOR_PADDING_X = 27;
constexpr double MIN_DECOR_GAP_X = 10;
constexpr double DECOR_OFFSET_Y = 18; // So far the ornaments reach into the plate.

} // namespace

DecorativeBg::DecorativeBg(const std::string& bgKey, const std::string& decorTopKey, const std::string& decorSideKey)
    : _bgTexture(textureOf(bgKey)), _topTexture(textureOf(decorTopKey)), _sideTexture(textureOf(decorSideKey)) {}

void DecorativeBg::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    _bg = add<toolkit::ScaleImage>(_bgTexture);
    _decorCenter = add<SmartImage>(_topTexture);
    _decorRightTop = add<SmartImage>(_sideTexture);
    _decorRightTop->setFlipHorizontally(true);
    _decorRightTop->setFlipVertically(true);
    _decorLeftBottom = add<SmartImage>(_sideTexture);
    setOriginalSize(_bgTexture->width(), _bgTexture->height());
}

void DecorativeBg::handleSizeUpdated() {
    SmartDisplayObjectContainer::handleSizeUpdated();
    const double ownWidth = sizeComponent().width(), ownHeight = sizeComponent().height();
    _bg->setSize(ownWidth, ownHeight);
    _decorCenter->setPosition(
        std::trunc((ownWidth - _decorCenter->width()) / 2), DECOR_OFFSET_Y - _decorCenter->height());
    _decorRightTop->setPosition(
        ownWidth - _decorRightTop->width() - SIDE_DECOR_PADDING_X, DECOR_OFFSET_Y - _decorRightTop->height());
    _decorLeftBottom->setPosition(SIDE_DECOR_PADDING_X, ownHeight - DECOR_OFFSET_Y);
}

double DecorativeBg::calculateMinWidth() const {
    return (SIDE_DECOR_PADDING_X + MIN_DECOR_GAP_X + _decorLeftBottom->width()) * 2 + _decorCenter->width();
}

display::DisplayObject* DecorativeBg::hitTest(display::Point local, bool isForTouch) {
    if (isForTouch && (!visible() || !touchable()))
        return nullptr;
    return containsPoint(local) ? this : nullptr;
}

} // namespace game::ui
