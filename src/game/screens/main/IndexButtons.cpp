#include "game/screens/main/IndexButtons.h"

#include "game/managers/ContentLockManager.h"
#include "game/managers/ScreenManager.h"
#include "game/managers/ScreenParams.h"
#include "game/managers/UserManager.h"
#include "game/screens/ScreenNames.h"

namespace game::screens {

using managers::ContentLockConsts;
using managers::ScreenManager;
using toolkit::Anchor;
using toolkit::SimpleGroup;

void IndexButton::createChildren() {
    ButtonComponent::createChildren();
    const auto column = add<toolkit::VerticalGroup>();
    column->setGap(-3);
    column->setHAlign(toolkit::HorizontalAlign::CENTER);
    const auto box = column->add<SimpleGroup>();
    box->setSize(150, 150);
    const auto slot = box->add<ui::GameImage>("item.slot_bg");
    slot->center();
    slot->layerIndex = 1;
    const auto icon = box->add<ui::GameImage>(_textureKey);
    icon->center();
    icon->layerIndex = 2;
    _indicator = box->add<ui::ButtonIndicator>();
    _indicator->place(Anchor::TOP_RIGHT, {.right = 5, .top = 5});
    _indicator->layerIndex = 3;
    column->add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_30_GRADIENT, _labelKey)->layerIndex = 4;
}

void IndexButtonsRow::initInstance() {
    HorizontalGroup::initInstance();
    setGap(25);
    setRenderByLayersEnabled(true);
    addButton("index.news.button", "index.news.label", ContentLockConsts::NEWS, ScreenNames::NEWS);
    addButton("index.collections.button", "index.collections.label", ContentLockConsts::MEDALS, ScreenNames::MEDALS)
        ->indicator()
        .addChangesIndicator(managers::UserManager::getInstance().hasMedalRewardsIndicator());
    addButton("index.tournament.button", "index.tournament.label", ContentLockConsts::TOURNAMENT,
              ScreenNames::TOURNAMENT);
    addButton("index.rating.button", "index.rating.label", 0, ScreenNames::RATING);
    addButton("index.mini_ratings.button", "index.mini_ratings.button", ContentLockConsts::MINI_RATING,
              ScreenNames::MINI_RATINGS);
}

std::shared_ptr<IndexButton> IndexButtonsRow::addButton(const char* textureKey, const char* labelKey, int contentLockId,
                                                        const char* screen) {
    const auto button = add<IndexButton>(textureKey, labelKey);
    if (contentLockId != 0)
        button->indicator().setContentLockId(contentLockId);
    button->addEventListener(IndexButton::TRIGGERED,
                             {this, [screen] { ScreenManager::getInstance().openScreenByName(screen); }});
    return button;
}

void BankButton::createChildren() {
    ButtonComponent::createChildren();
    const auto box = add<SimpleGroup>();
    const auto picture = box->add<ui::GameImage>("index.shop.button");
    picture->place(Anchor::BOTTOM, {.left = -9, .right = -9, .top = -38, .bottom = -14});
    _indicator = box->add<ui::ButtonIndicator>();
    _indicator->place(Anchor::TOP_RIGHT);
}

void BankButton::handleTriggered() {
    ButtonComponent::handleTriggered();
    ScreenManager::getInstance().openScreenByName(ScreenNames::SHOP,
                                                  std::make_shared<managers::ShopScreenParams>("bank", "misc"));
}

} // namespace game::screens
