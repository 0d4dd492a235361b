#include "game/screens/shop/NewChests.h"

#include "game/navigation/PopupWindowManager.h"

namespace game::screens {

using navigation::PopupWindowManager;
using navigation::PopupWindowTypes;

void openNewChestsAtOnce(platform::Object& view) {
    PopupWindowManager::getInstance().addEventListener(PopupWindowManager::NEW_POPUP_ADDED,
        {&view, [](platform::Event& event) {
             if (*event.data<PopupWindowTypes>() == PopupWindowTypes::TYPE_OPEN_CHEST)
                 PopupWindowManager::getInstance().forceShowPopup(PopupWindowTypes::TYPE_OPEN_CHEST);
         }});
}

} // namespace game::screens
