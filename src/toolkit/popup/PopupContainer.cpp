#include "toolkit/popup/PopupContainer.h"

#include "corelib/Logger.h"
#include "toolkit/popup/PopupOrganizer.h"
#include "toolkit/utils/GpuContextUtils.h"

namespace toolkit {

void PopupContainer::createChildren() {
    Group::createChildren();
    _patience = platform::create<Patience>();
    _patience->start({this, &PopupContainer::forceReady});
}

void PopupContainer::destroy() {
    PopupOrganizer::removePopup(*this); // It may have gone without being closed.
    PopupOrganizer::stopWaiting(*this);
    _patience->dispose();
    Group::destroy();
}

void PopupContainer::open() {
    if (isDisposed())
        return;
    const auto self = shared_from_this(); // Perhaps nobody else holds it, and its own notices come below.
    if (!PopupOrganizer::hasLayer() || GpuContextUtils::contextIsLost({this, &PopupContainer::open})) {
        PopupOrganizer::keepWaiting(*this);
        return;
    }
    PopupOrganizer::stopWaiting(*this);
    if (isReadyToShow())
        handleReadyForOpen();
    else
        handleNotReadyForOpen();
}

void PopupContainer::handleSizeUpdated() {
    Group::handleSizeUpdated();
    PopupOrganizer::centre(*this);
}

void PopupContainer::handleNotReadyForOpen() {
    PopupOrganizer::keepWaiting(*this);
    addEventListener(EVENT_READY, {this, &PopupContainer::stopWaiting});
}

void PopupContainer::stopWaiting() {
    const auto self = shared_from_this();
    PopupOrganizer::stopWaiting(*this);
    removeEventListener(EVENT_READY, {this, &PopupContainer::stopWaiting});
    handleReadyForOpen();
}

void PopupContainer::handleReadyForOpen() {
    auto* background = PopupOrganizer::addPopup(std::static_pointer_cast<PopupContainer>(shared_from_this()));
    corelib::Logger::logInfo(this, "opened");
    handleShown(background);
}

void PopupContainer::close() {
    if (!canBeClosed || isDisposed())
        return;
    canBeClosed = false;                  // Handlers may close it once more.
    const auto self = shared_from_this(); // The layer may be the last to hold us.
    handleClose();
    dispose();
}

void PopupContainer::handleClose() {
    PopupOrganizer::removePopup(*this);
    corelib::Logger::logInfo(this, "closed");
}

void PopupContainer::forceReady() {
    if (isReadyToShow())
        return;
    _isForcedReady = true;
    notifyReadiness(true);
}

} // namespace toolkit
