/*
 * Puts an animated panel into the main group, and into the panel a column for derived windows to
 * fill. The panel's CLOSE event closes the whole window.
 */
#include "game/ui/windows/FramedWindow.h"

namespace game::ui {

void FramedWindow::createChildren() {
    LayoutPopupContainer::createChildren();
    _frame = mainGroup->add<AnimatedWindowContainer>();
    _frame->addEventListener(AnimatedWindowContainer::CLOSE, {this, &FramedWindow::close});
    column = platform::create<toolkit::VerticalGroup>(24, toolkit::HorizontalAlign::CENTER);
    column->place(toolkit::Anchor::CENTER, {.left = 90, .right = 90, .top = 80, .bottom = 70});
    _frame->addWindowContentObject(column);
}

void FramedWindow::handleReadyForOpen() {
    LayoutPopupContainer::handleReadyForOpen();
    // Started only now, so that the animation isn't spent while the window still waits.
    _frame->show();
}

} // namespace game::ui
