#pragma once

#include "game/ui/windows/InfoWindow.h"

namespace game::ui {

/// An error that was reported. It needs no dictionary.
std::shared_ptr<InfoWindow> createErrorWindow(const std::string& title);
/// The server takes no more commands.
std::shared_ptr<InfoWindow> createServerSoftStopModeWindow();

/// The server will stop soon. The latest notice takes the place of the one before.
class SoftStopNoticeWindow : public InfoWindow {
protected:
    SoftStopNoticeWindow() = default;
    void initInstance() override;
};

std::shared_ptr<InfoWindow> createNotEnoughResourceWindow(int resourceId);
std::shared_ptr<InfoWindow> createNewsExpiredWindow();
std::shared_ptr<InfoWindow> createOfferExpiredWindow();
std::shared_ptr<InfoWindow> createEventExpiredWindow();
/// The device's store does not sell what the player wants.
std::shared_ptr<InfoWindow> createStoreUnavailableWindow();
/// Null when the dictionary does not know the lock.
std::shared_ptr<InfoWindow> createLockedContentWindow(int contentId);

} // namespace game::ui
