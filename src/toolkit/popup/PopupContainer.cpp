#include "toolkit/popup/PopupContainer.h"

#include "corelib/Logger.h"
#include "services/InternetAccessTester.h"
#include "toolkit/popup/PopupOrganizer.h"
#include "toolkit/utils/GpuContextUtils.h"

namespace toolkit {

using services::InternetAccessTester;

void PopupContainer::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    startForcingTimer();
}

void PopupContainer::destroy() {
    _forcing.stop();
    SmartDisplayObjectContainer::destroy();
}

void PopupContainer::open() {
    if (isDisposed() || GpuContextUtils::contextIsLost({this, &PopupContainer::open}))
        return;
    if (isReadyToShow())
        handleReadyForOpen();
    else
        handleNotReadyForOpen();
}

void PopupContainer::handleNotReadyForOpen() {
    addEventListener(EVENT_READY, {this, [this] {
                                       removeEventListeners(EVENT_READY);
                                       handleReadyForOpen();
                                   }});
}

void PopupContainer::handleReadyForOpen() {
    auto* background = PopupOrganizer::addPopup(std::static_pointer_cast<PopupContainer>(shared_from_this()));
    corelib::Logger::logInfo(this, "opened");
    handleShown(background);
}

void PopupContainer::close() {
    if (!canBeClosed || isDisposed())
        return;
    handleClose();
    dispose();
}

void PopupContainer::handleClose() {
    PopupOrganizer::removePopup(*this);
    corelib::Logger::logInfo(this, "closed");
}

// --- Shown at last, whatever is missing ---

void PopupContainer::startForcingTimer() {
    _forcing = display::FrameClock::game().delayCall({this, &PopupContainer::checkForcing}, FORCE_READY_TO_SHOW_AFTER_SECONDS);
}

void PopupContainer::checkForcing() {
    auto& tester = InternetAccessTester::getInstance();
    if (tester.isAvailable()) {
        forceReady();
        return;
    }
    tester.addEventListener(InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED,
                            {this, &PopupContainer::handleInternetRestored});
    tester.testInternetAccess();
}

void PopupContainer::handleInternetRestored() {
    InternetAccessTester::getInstance().removeEventListener(InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED,
                                                            {this, &PopupContainer::handleInternetRestored});
    if (!isReadyToShow())
        startForcingTimer();
}

void PopupContainer::forceReady() {
    if (isReadyToShow())
        return;
    _isForcedReady = true;
    dispatchEventWith(EVENT_READY);
}

} // namespace toolkit
