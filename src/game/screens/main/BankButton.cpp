#include "game/screens/main/BankButton.h"

#include "game/core/ScreenNames.h"
#include "game/managers/ScreenManager.h"
#include "game/managers/ScreenParams.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

using managers::ScreenManager;
using toolkit::Anchor;
using toolkit::SimpleGroup;

void BankButton::createChildren() {
    PlainButton::createChildren();
    const auto box = add<SimpleGroup>();
    const auto picture = box->add<ui::GameImage>("index.shop.button");
    picture->place(Anchor::BOTTOM, {.left = -9, .right = -9, .top = -38, .bottom = -14});
    _indicator = box->add<ui::ButtonIndicator>();
    _indicator->place(Anchor::TOP_RIGHT);
}

void BankButton::handleTriggered() {
    PlainButton::handleTriggered();
    ScreenManager::getInstance().openScreenByName(
        ScreenNames::SHOP, std::make_shared<managers::ShopScreenParams>("bank", "misc"));
}

} // namespace game::screens
