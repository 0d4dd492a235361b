#pragma once

#include "toolkit/popup/PopupContainer.h"

#include <functional>

namespace toolkit {

/// The layer of windows above the screens: shows them, keeps them in place, and closes the top one when the player taps
/// beside it or goes back.
class PopupOrganizer {
public:
    /// Seconds for which nobody can have read what is new on the screen: more than between two quick taps.
    static constexpr double TIME_TO_SEE = 0.4;

    /// The layer must stand on the stage; null takes the old one away.
    static void init(std::shared_ptr<SmartDisplayObjectContainer> popupLayer);

    /// Before there is a layer, what opens waits for it.
    static bool hasLayer();
    /// One that can't be shown yet, and that perhaps nobody else holds.
    static void keepWaiting(PopupContainer& popup);
    static void stopWaiting(const PopupContainer& popup);

    /// Shows the popup, or brings it to front when it is open. Answers its dark background, or null.
    static display::DisplayObject* addPopup(std::shared_ptr<PopupContainer> popup);
    static void removePopup(PopupContainer& popup);
    static void bringToFront(PopupContainer& popup);
    /// An open one whose size has changed is in the middle again, if it shall be there.
    static void centre(PopupContainer& popup);

    /// Those that may be closed, shown or not yet, except for those that the function names.
    static void closeAll(const std::function<bool(const PopupContainer&)>& isKept = {});
    template <class T>
    static void closeAllByClass() {
        closeAllWhere([](const PopupContainer& popup) { return dynamic_cast<const T*>(&popup) != nullptr; });
    }

    /// While one is open, touches are meant for it.
    static bool hasWindows();
    /// True also while the background of a closed one fades.
    static bool hasOpenObjects();
    /// False: neither taps nor keys close the top popup.
    static void setTopObjectControlEnabled(bool isEnabled);

    /// A tap inside never closes a popup: there are buttons above the stage. In the layer's coordinates.
    static void ignoreRectAtClosePopup(const display::Rectangle& rectangle);
    static void clearIgnoredRect(const display::Rectangle& rectangle);

private:
    static void closeAllWhere(const std::function<bool(const PopupContainer&)>& isMeant);
};

} // namespace toolkit
