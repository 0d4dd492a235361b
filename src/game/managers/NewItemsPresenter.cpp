#include "game/managers/NewItemsPresenter.h"

#include "corelib/Logger.h"
#include "game/data/ItemsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AvatarsManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/PopupWindowManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "proto/common.pb.h"
#include "proto/dictionary/items.pb.h"
#include "proto/items.pb.h"

#include <algorithm>

namespace game::managers {

using data::ItemsUtils;
using navigation::AvatarInfoScreenParams;
using navigation::OpenChestScreenParams;
using navigation::PopupWindowManager;
using navigation::PopupWindowTypes;
using navigation::ScreenManager;
using navigation::Turn;
using navigation::UpgradeSpellScreenParams;
using enum PopupWindowTypes;

namespace {

int findCultIdByArtikulId(int artikulId) {
    return AvatarsManager::getInstance().findCultIdByArtikulId(artikulId);
}

template <class Params, class... Args>
bool openScreen(const char* name, platform::Callback<void()> closed, Args&&... args) {
    const auto params = std::make_shared<Params>(std::forward<Args>(args)...);
    params->closeCallback = std::move(closed);
    return ScreenManager::getInstance().openScreenByName(name, params);
}

} // namespace

NewItemsPresenter& NewItemsPresenter::getInstance() {
    static const auto instance = platform::create<NewItemsPresenter>();
    return *instance;
}

void NewItemsPresenter::handleInit() {
    auto& items = ItemsManager::getInstance();
    listen(items, ItemsManager::NEW_ITEM, {this, &NewItemsPresenter::handleNewItem});
    listen(items, ItemsManager::ITEM_REMOVED, {this, &NewItemsPresenter::handleItemRemoved});
    _newChests.clear(); // What is in the bag already is no news.
    if (UserManager::getInstance().isAnotherPlayer()) {
        _isTracking = false;
        _newUpgradableArtikulIds.clear();
        _newCardsArtikulIds.clear();
    }
    completeInit();
}

void NewItemsPresenter::handleNewItem(const platform::Event& event) {
    const auto& added = *event.data<ItemsManager::NewItem>();
    if (added.isWorn)
        return;
    if (added.itemData->typeId() == proto::items::ItemTypes::ITEM_TYPE_CHEST)
        addNewChest(added.itemData);
    trackUpgrades(*added.itemData, added.deltaQuantity);
}

void NewItemsPresenter::openContainerWindow(const ItemPtr& chest, std::shared_ptr<const TimerChestData> timerChest) {
    const auto turn = PopupWindowManager::getInstance().takeTurn(TYPE_OPEN_CHEST);
    openScreen<OpenChestScreenParams>(
        ScreenNames::OPEN_CHEST, {this, [this, turn] { showOwnCards(turn); }}, chest, std::move(timerChest));
}

// --- Cards ---

/// What an earlier chest has brought and was not shown yet stays.
void NewItemsPresenter::startTrackingUpgrades() {
    _isTracking = true;
}

void NewItemsPresenter::trackUpgrades(const data::ItemData& item, int deltaQuantity) {
    if (!_isTracking || deltaQuantity <= 0 || item.artikulDic()->has_container())
        return;
    const int artikulId = item.artikulId();
    const int count = ItemsManager::getInstance().getGrossItemsQuantityByArtikulId(artikulId);
    if (count == deltaQuantity)
        _newCardsArtikulIds.push_back(artikulId);
    const int level = item.artifactInfo()->has_level() ? item.artifactInfo()->level() : 1;
    const auto* next = ItemsUtils::findLevel(item, level + 1);
    if (next && count >= next->requirement_count() && count - deltaQuantity < next->requirement_count())
        _newUpgradableArtikulIds.insert(artikulId);
}

/// The player has opened the chest himself: what can grow now still belongs to it, and new cards wait right behind.
void NewItemsPresenter::showOwnCards(const Turn& turn) {
    if (!std::exchange(_isTracking, false))
        return;
    showUpgradeSpellWindows(turn);
    queueCardWindows();
}

void NewItemsPresenter::queueCardWindows() {
    auto& popups = PopupWindowManager::getInstance();
    if (!_newUpgradableArtikulIds.empty())
        popups.addPopupToQueue(TYPE_UPGRADE_SPELL, {this, &NewItemsPresenter::showUpgradeSpellWindows});
    if (!_newCardsArtikulIds.empty())
        popups.addPopupToQueue(TYPE_NEW_CARD, {this, &NewItemsPresenter::showNewCardWindows});
}

/// One after the other: each screen that closes brings the next one.
void NewItemsPresenter::showUpgradeSpellWindows(const Turn& turn) {
    const auto& screens = ScreenManager::getInstance();
    if (screens.currentScreenName() == ScreenNames::UPGRADE_SPELL || screens.isOpeningScreen()) {
        queueCardWindows(); // The player has turned to another card himself, or to something else.
        return;
    }
    const auto& items = ItemsManager::getInstance();
    while (!_newUpgradableArtikulIds.empty()) {
        const auto first = _newUpgradableArtikulIds.extract(_newUpgradableArtikulIds.begin());
        const auto card = items.getEquipmentByArtikul(first.value());
        if (card && items.canBeUpgraded(*card) &&
            openScreen<UpgradeSpellScreenParams>(ScreenNames::UPGRADE_SPELL,
                {this, [this, turn] { showUpgradeSpellWindows(turn); }}, card,
                UpgradeSpellScreenParams::COMES_BY_ITSELF))
            return;
    }
}

/// All new cards of one avatar at once. Something more important may come before those of the next.
void NewItemsPresenter::showNewCardWindows(const Turn& turn) {
    while (!_newCardsArtikulIds.empty()) {
        const int cultId = findCultIdByArtikulId(_newCardsArtikulIds.back());
        const auto cards = getAndClearNewItemsForAvatar(cultId);
        if (cultId != AvatarsManager::NO_CULT &&
            openScreen<AvatarInfoScreenParams>(
                ScreenNames::AVATAR_INFO, [turn] { turn.complete(); }, cultId, cards)) {
            queueCardWindows();
            return;
        }
    }
}

std::vector<int> NewItemsPresenter::getAndClearNewItemsForAvatar(int cultId) {
    std::vector<int> cards;
    for (const int artikulId : _newCardsArtikulIds)
        if (findCultIdByArtikulId(artikulId) == cultId)
            cards.insert(cards.begin(), artikulId); // The latest first.
    std::erase_if(_newCardsArtikulIds, [&](int artikulId) { return findCultIdByArtikulId(artikulId) == cultId; });
    return cards;
}

// --- Chests ---

void NewItemsPresenter::addNewChest(const ItemPtr& chest) {
    _newChests.push_back(chest);
    corelib::Logger::logInfo(this, "Added chest " + std::to_string(chest->artifactId()) +
                                       " to open queue. Queue length: " + std::to_string(_newChests.size()));
    queueChests();
}

void NewItemsPresenter::queueChests() {
    PopupWindowManager::getInstance().addPopupToQueue(
        TYPE_OPEN_CHEST, {this, &NewItemsPresenter::showOpenChestWindows});
}

void NewItemsPresenter::handleItemRemoved(const platform::Event& event) {
    const int artifactId = *event.data<int>();
    // A stack that has changed waits several times.
    if (std::erase_if(_newChests, [&](const ItemPtr& chest) { return chest->artifactId() == artifactId; }) == 0)
        return;
    if (_newChests.empty())
        PopupWindowManager::getInstance().removePopupFromQueue(
            TYPE_OPEN_CHEST, {this, &NewItemsPresenter::showOpenChestWindows});
    corelib::Logger::logInfo(this, "Removed chest " + std::to_string(artifactId) +
                                       " from open queue. Queue length: " + std::to_string(_newChests.size()));
}

/// One after the other, and only then what was in them.
void NewItemsPresenter::showOpenChestWindows(const Turn& turn) {
    if (!_newChests.empty() && ScreenManager::getInstance().isOpeningScreen()) {
        queueChests(); // Another screen has taken the place of the last chest's before that could come.
        return;
    }
    while (!_newChests.empty()) {
        const auto chest = _newChests.front();
        _newChests.erase(_newChests.begin());
        if (openScreen<OpenChestScreenParams>(
                ScreenNames::OPEN_CHEST, {this, [this, turn] { showOpenChestWindows(turn); }}, chest))
            return;
    }
    if (std::exchange(_isTracking, false))
        queueCardWindows();
}

} // namespace game::managers
