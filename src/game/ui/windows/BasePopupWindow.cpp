/*
 * Sets up a centred panel inside a main group of fixed size, with a group for the content over the
 * panel's background.
 */
#include "game/ui/windows/BasePopupWindow.h"

#include "game/ui/GameImage.h"
#include "toolkit/component/ScaleImage.h"

namespace game::ui {

void BasePopupWindow::createChildren() {
    LayoutPopupContainer::createChildren();
    windowContainer = mainGroup->add<toolkit::SimpleGroup>();
    windowContainer->center();
    windowContainer->add<toolkit::ScaleImage>(textureOf("container.bg"))->fill();
    contentContainer = windowContainer->add<toolkit::SimpleGroup>();
}

void BasePopupWindow::initInstance() {
    LayoutPopupContainer::initInstance();
    mainGroup->setSize(1720, 1080);
}

// Takes the panel's bounds in this window's coordinates, and not the whole window, so the space
// round the panel counts as outside.
void BasePopupWindow::updateContentRect() {
    _contentRect = windowContainer->bounds(this);
}

} // namespace game::ui
