#include "game/ui/windows/LayoutPopupContainer.h"

#include "toolkit/stage/StageSizeProcessor.h"

#include <algorithm>

namespace game::ui {

using toolkit::SimpleGroup;

namespace {

constexpr double MARGIN = 20; // Above and below a window that is as high as the stage.

} // namespace

void LayoutPopupContainer::createChildren() {
    GamePopupContainer::createChildren();
    mainGroup = add<SimpleGroup>();
}

void LayoutPopupContainer::handleReadyForOpen() {
    updateSize(); // It is centred by its size.
    if (mostScale > 1) {
        const double room = toolkit::StageSizeProcessor::height() - 2 * MARGIN;
        mainGroup->setScale(std::clamp(room * mainGroup->scale() / mainGroup->height(), 1.0, mostScale));
        updateSize();
    }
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
