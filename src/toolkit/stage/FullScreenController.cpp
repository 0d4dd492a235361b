#include "toolkit/stage/FullScreenController.h"

#include "corelib/StageProvider.h"

namespace toolkit {

using corelib::StageProvider;
using platform::PointerEvent;

bool FullScreenController::allowChangeState = false;

FullScreenController& FullScreenController::getInstance() {
    static const auto instance = platform::create<FullScreenController>();
    return *instance;
}

bool FullScreenController::isFullScreen() const {
    return StageProvider::stage() && StageProvider::stage()->isFullScreen();
}

void FullScreenController::switchToFullScreen() {
    if (allowChangeState && StageProvider::stage() && !isFullScreen())
        StageProvider::stage()->addEventListener(PointerEvent::UP, {this, &FullScreenController::handleRelease});
}

void FullScreenController::switchToNormal() {
    if (!allowChangeState || !StageProvider::stage())
        return;
    StageProvider::stage()->removeEventListener(PointerEvent::UP, {this, &FullScreenController::handleRelease});
    if (isFullScreen())
        StageProvider::stage()->setFullScreen(false);
}

void FullScreenController::handleRelease() {
    const auto& window = StageProvider::stage();
    window->removeEventListener(PointerEvent::UP, {this, &FullScreenController::handleRelease});
    if (allowChangeState)
        window->setFullScreen(true);
}

} // namespace toolkit
