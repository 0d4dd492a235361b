/*
 * Tells how far a pet has been collected or how well it is fed, and sells it food. setItemData()
 * keeps the pet and redraws everything through update(). Feeding starts a wait and sends the
 * request; the fed pet then comes back as a NEW_ITEM, which ends the wait and replaces the one
 * kept here. Leaving the screen ends the wait as well.
 */
#include "game/screens/user/runes/PetsBottomPanel.h"

#include "game/data/ItemsUtils.h"
#include "game/managers/ItemsManager.h"
#include "proto/common.pb.h"
#include "proto/dictionary/items.pb.h"

namespace game::screens {

using data::ItemsUtils;
using managers::ItemsManager;
using ui::GreenPriceButton;

namespace {

constexpr double GAP = 20;

/// To make it full.
core::ResourcesData feedPriceOf(const data::ItemData& pet) {
    core::ResourcesData price;
    // The price covers all that is missing: with 40 of 100 and a coefficient of 2 it is 60 * 2 =
    // 120. A satiety above the maximum counts as nothing missing.
    price.setAmount(proto::common::Resources::PET_FOOD,
        std::max(pet.maxSatiety() - pet.satiety(), 0) * pet.artikulDic()->satiety_refill_coeff());
    return price;
}

} // namespace

PetsBottomPanel::PetsBottomPanel() : HorizontalGroup(GAP, toolkit::VerticalAlign::CENTER) {}

void PetsBottomPanel::createChildren() {
    HorizontalGroup::createChildren();
    _panel = add<ui::BottomTextPanel>("pets.not_collected.description");
    _progress = _panel->contentGroup().add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_36_GRADIENT);
    _feedButton = add<GreenPriceButton>();
    _feedButton->setTextKey("pets.feed");
    _feedButton->addEventListener(GreenPriceButton::TRIGGERED, {this, &PetsBottomPanel::feed});
}

void PetsBottomPanel::initInstance() {
    HorizontalGroup::initInstance();
    fillWidth();
    ItemsManager::getInstance().addEventListener(ItemsManager::NEW_ITEM, {this, &PetsBottomPanel::handleNewItem});
}

void PetsBottomPanel::destroy() {
    _waiting.end();
    HorizontalGroup::destroy();
}

// The pet must not be null, since update() reads it without asking.
void PetsBottomPanel::setItemData(std::shared_ptr<data::ItemData> pet) {
    _pet = std::move(pet);
    update();
}

void PetsBottomPanel::update() {
    if (!ItemsUtils::isPetCollected(*_pet)) {
        const auto* next = ItemsUtils::getNextLevel(*_pet);
        // Set each time, because the same panel may have shown a collected pet before.
        _panel->setTextKey("pets.not_collected.description");
        const int needed = next ? next->requirement_count() : 0;
        const std::string found = std::to_string(_pet->currentDurab());
        // Reads "3/10" while a next level asks for 10, and just "3" when there is no such number.
        _progress->setTextKey("pets.progress", needed > 0 ? found + "/" + std::to_string(needed) : found);
        _feedButton->setVisible(false);
        // Satiety and price have no part in a pet that is not collected yet.
        return;
    }
    const int satiety = _pet->satiety(), full = _pet->maxSatiety();
    _panel->setTextKey(satiety == 0 ? "pets.hungry.description" : "pets.not_hungry.description");
    _progress->setTextKey("pets.satiety", std::to_string(satiety) + "/" + std::to_string(full));
    // A full pet has nothing to buy, so the button goes.
    _feedButton->setVisible(satiety < full);
    _feedButton->showResourcePrice(feedPriceOf(*_pet));
}

void PetsBottomPanel::feed() {
    _waiting.begin();
    // Sends the price that the button shows, so the player pays what was seen. The wait has to
    // begin before the call, as the callback ends it.
    ItemsManager::getInstance().feedPet(_pet, _feedButton->resourcePrice(), {}, {this, [this] { _waiting.end(); }});
}

void PetsBottomPanel::handleNewItem(platform::Event& event) {
    const auto& item = event.data<ItemsManager::NewItem>()->itemData;
    // Events may arrive before any pet is set, and other items are reported too. Only one with the
    // same artifact id is taken for this pet.
    if (!_pet || item->artifactId() != _pet->artifactId())
        return;
    _waiting.end();
    // The item from the event becomes the pet kept here, so text, button and price follow its new
    // satiety.
    setItemData(item);
}

} // namespace game::screens
