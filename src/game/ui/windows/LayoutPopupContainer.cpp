#include "game/ui/windows/LayoutPopupContainer.h"

namespace game::ui {

using toolkit::SimpleGroup;

void LayoutPopupContainer::createChildren() {
    GamePopupContainer::createChildren();
    mainGroup = add<SimpleGroup>();
}

void LayoutPopupContainer::handleReadyForOpen() {
    updateSize(); // It is centred by its size.
    GamePopupContainer::handleReadyForOpen();
}

void LayoutPopupContainer::handleSizeUpdated() {
    GamePopupContainer::handleSizeUpdated();
    updateContentRect();
}

void LayoutPopupContainer::updateContentRect() {
    const auto& padding = mainGroup->padding();
    _contentRect = display::Rectangle{padding.left(), padding.top(), mainGroup->width() - padding.horizontal(),
        mainGroup->height() - padding.vertical()};
}

} // namespace game::ui
