#include "game/screens/main/IndexChestsContainer.h"

#include "game/data/VideoAdPlaces.h"
#include "game/managers/AdvertisingManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/TriggersManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "platform/Random.h"
#include "proto/dictionary/items.pb.h"

#include <algorithm>

namespace game::screens {

using data::VideoAdPlaces;
using managers::AdvertisingManager;
using managers::ItemsManager;
using navigation::ScreenManager;

namespace {

constexpr double VIDEO_SCALE = 0.75; // The quests begin below it.

} // namespace

void IndexChestsContainer::initInstance() {
    SimpleGroup::initInstance();
    ItemsManager::getInstance().addEventListener(
        ItemsManager::INVENTORY_CHANGED, {this, &IndexChestsContainer::handleInventoryChanged});
    ScreenManager::getInstance().addEventListener(
        ScreenManager::SCREEN_CHANGED, {this, &IndexChestsContainer::handleScreenChanged});
    AdvertisingManager::getInstance().addEventListener(
        AdvertisingManager::EVENT_VIDEO_AD_CHANGED, {this, &IndexChestsContainer::offerVideo});
    updateButtons();
}

void IndexChestsContainer::handleInventoryChanged() {
    const auto& chests = ItemsManager::getInstance().chests();
    if (std::ranges::find(chests, _lastChest) == chests.end())
        updateButtons();
}

void IndexChestsContainer::handleScreenChanged() {
    if (!_chestButton && ScreenManager::getInstance().currentScreenName() == ScreenNames::MAIN)
        updateButtons();
}

void IndexChestsContainer::updateButtons() {
    const auto chest = getRandomChest();
    if (!chest) {
        if (_chestButton)
            std::exchange(_chestButton, nullptr)->removeFromParent(true);
        offerVideo();
        return;
    }
    if (_videoButton)
        std::exchange(_videoButton, nullptr)->removeFromParent(true);
    if (!_chestButton) {
        _chestButton = add<IndexChestButton>();
        _chestButton->addEventListener(IndexChestButton::TRIGGERED, whileAlive([this](platform::Event& event) {
            event.stopImmediatePropagation();
            updateButtons();
        }));
    }
    _chestButton->setChest(chest);
}

void IndexChestsContainer::offerVideo() {
    const bool isPossible =
        !_chestButton && AdvertisingManager::getInstance().canWatchVideoAtPlace(VideoAdPlaces::MAIN);
    const bool isOffered = _videoButton && !_videoButton->isDisposed();
    if (isOffered && !isPossible)
        std::exchange(_videoButton, nullptr)->removeFromParent(true);
    if (!isPossible || isOffered)
        return;
    _videoButton = add<ui::VideoAdButton>(VideoAdPlaces::MAIN);
    _videoButton->setScale(VIDEO_SCALE);
}

/// Never the same twice in a row, if there is another one.
IndexChestButton::ChestPtr IndexChestsContainer::getRandomChest() {
    std::vector<IndexChestButton::ChestPtr> chests;
    for (const auto& chest : ItemsManager::getInstance().chests())
        if (!chest->hasContainerTimer() && managers::TriggersManager::getInstance().checkRestrictions(
                                               chest->artikulDic()->container().open_restrictions()))
            chests.push_back(chest);
    if (chests.empty())
        return nullptr;
    size_t index = size_t(platform::Random::below(int(chests.size())));
    if (chests[index] == _lastChest)
        index = (index + 1) % chests.size();
    return _lastChest = chests[index];
}

} // namespace game::screens
