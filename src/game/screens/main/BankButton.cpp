#include "game/screens/main/BankButton.h"

#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

using navigation::ScreenManager;
using navigation::ShopBankTabs;
using navigation::ShopScreenTabs;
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
        ScreenNames::SHOP, std::make_shared<navigation::ShopScreenParams>(ShopScreenTabs::BANK, ShopBankTabs::MISC));
}

} // namespace game::screens
