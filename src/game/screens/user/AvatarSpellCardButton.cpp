#include "game/screens/user/AvatarSpellCardButton.h"

#include "game/data/ItemsUtils.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/user/AvatarSpellView.h"
#include "game/ui/cards/CardsFactory.h"
#include "game/ui/cards/UpgradableSpellCard.h"

namespace game::screens {

void AvatarSpellCardButton::createChildren() {
    ButtonComponent::createChildren();
    const auto item =
        _isNew ? data::ItemsUtils::generateItemDataFromArtikul(_spellData.artikulId) : cardOfSpell(_spellData);
    _card = ui::CardsFactory::createCard3DForItem(item, 0);
    _card->showFrontSide();
    addChild(_card);
}

void AvatarSpellCardButton::animate(platform::Callback<void()> completeCallback) {
    _card->playUpgradeAnimation(std::move(completeCallback));
    if (const auto card = std::dynamic_pointer_cast<ui::UpgradableSpellCard>(_card->card()))
        card->setItemData(cardOfSpell(_spellData));
}

void AvatarSpellCardButton::handleTriggered() {
    ButtonComponent::handleTriggered();
    navigation::ScreenManager::getInstance().openScreenByName(
        ScreenNames::UPGRADE_SPELL, std::make_shared<navigation::UpgradeSpellScreenParams>(cardOfSpell(_spellData)));
}

} // namespace game::screens
