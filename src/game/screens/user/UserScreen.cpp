#include "game/screens/user/UserScreen.h"

#include "game/combat/model/CombatScreenParams.h"
#include "game/combat/model/PVPManager.h"
#include "game/combat/model/PveManager.h"
#include "game/data/ItemsConsts.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AvatarsManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/SkinsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/buttons/SmallGreenButton.h"
#include "game/ui/header/Header.h"
#include "game/ui/offers/WaistSlotBuyWindow.h"
#include "proto/dictionary/avatars.pb.h"

#include <algorithm>

namespace game::screens {

using data::ItemsConsts;
using managers::AvatarsManager;
using managers::ItemsManager;
using managers::SkinsManager;
using managers::UserManager;
using navigation::ScreenManager;
using toolkit::Anchor;
using toolkit::HorizontalGroup;
using toolkit::SimpleGroup;
using toolkit::VerticalAlign;
using ui::HeaderCounterTypes;
using ui::PlayButton;

namespace {

constexpr double MARGIN = 20;
constexpr double TABS_WIDTH = 820;
constexpr double AVATAR_WIDTH = 840;
constexpr double AVATAR_SCALE = 1.5;
constexpr double AVATAR_BELOW = 50; ///< So far it reaches below the panel, for the sake of tall ones.
constexpr double BELT_HEIGHT = 110;

} // namespace

UserScreen::UserScreen() : _selectedCultId(UserManager::getInstance().cultId()) {
    header.counterTypes = {HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    setBackground("world.bg.blur");
    setPlaylist("user");
    admit({navigation::PopupWindowTypes::TYPE_OPEN_CHEST});
}

void UserScreen::createChildren() {
    BaseScreen::createChildren();
    const auto column = add<toolkit::VerticalGroup>(MARGIN);
    column->fill();
    column->margin().setTo(MARGIN, MARGIN, ui::Header::HEIGHT + MARGIN, MARGIN);
    const auto upper = column->add<HorizontalGroup>(MARGIN);
    upper->fill();
    addAvatar(*upper);
    addTabs(*upper);
    addBottom(*column);
}

void UserScreen::addAvatar(toolkit::Group& row) {
    const auto place = row.add<SimpleGroup>();
    place->fill();
    const auto panel = place->add<SimpleGroup>(); // On a wide screen too, what belongs to the avatar stands around it.
    panel->setWidth(AVATAR_WIDTH);
    panel->fillHeight().center();
    _avatarView = panel->add<ui::AnimatedAvatarView>();
    _avatarView->setScale(AVATAR_SCALE);
    _avatarView->place(Anchor::BOTTOM, {.bottom = -AVATAR_BELOW});

    _stats = panel->add<AvatarStatsList>();
    _stats->place(Anchor::TOP_RIGHT);
    _runes = panel->add<AvatarEquippedRunes>();
    _runes->place(Anchor::TOP_LEFT);

    const auto skinsButton = panel->add<ui::SmallGreenTextButton>();
    skinsButton->setTextKey("user.skins_button");
    skinsButton->place(Anchor::BOTTOM, {.bottom = BELT_HEIGHT + MARGIN});
    skinsButton->addEventListener(ui::SmallGreenTextButton::TRIGGERED, {this, &UserScreen::openSkins});

    const auto things = panel->add<HorizontalGroup>(60, VerticalAlign::BOTTOM);
    things->place(Anchor::BOTTOM);
    _beltView = things->add<UserEquippedConsumablesView>();
    _beltView->addEventListener(UserConsumableClick::TYPE, {this, &UserScreen::handleConsumableClicked});
    _pets = things->add<AvatarEquippedPets>();
}

/// One of them is seen.
void UserScreen::addTabs(toolkit::Group& row) {
    const auto tabs = row.add<SimpleGroup>();
    tabs->setWidth(TABS_WIDTH);
    tabs->fillHeight();
    _spells = tabs->add<AvatarSpellsList>();
    _spells->place(Anchor::TOP);
    _consumables = tabs->add<UserConsumablesList>();
    _consumables->addEventListener(UserConsumableClick::TYPE, {this, &UserScreen::handleConsumableClicked});
}

void UserScreen::addBottom(toolkit::Group& column) {
    const auto row = column.add<HorizontalGroup>(MARGIN, VerticalAlign::CENTER);
    row->fillWidth();
    _avatars = row->add<UserAvatarsList>();
    _avatars->fillWidth();
    _avatars->addEventListener(UserAvatarsList::AVATAR_SELECTED_EVENT,
        {this, [this](platform::Event& event) { setSelectedCultId(*event.data<int>()); }});
    _playButton = row->add<PlayButton>();
    _playButton->addEventListener(PlayButton::TRIGGERED, {this, &UserScreen::play});
    _tutorialButton = row->add<ui::TutorialButton>();
    _tutorialButton->addEventListener(PlayButton::TRIGGERED, {this, &UserScreen::train});
}

void UserScreen::initInstance() {
    BaseScreen::initInstance();
    openTab(UserScreenParams::TAB_SPELLS);
}

void UserScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    const auto* own = dynamic_cast<const UserScreenParams*>(params.get());
    openTab(own ? std::string_view(own->tab) : UserScreenParams::TAB_SPELLS);
}

void UserScreen::prepareForShow() {
    BaseScreen::prepareForShow();
    AvatarsManager::getInstance().addEventListener(AvatarsManager::AVATARS_DATA_CHANGED, {this, &UserScreen::update});
    update();
    updateBelt();
}

void UserScreen::completeHide() {
    AvatarsManager::getInstance().removeEventListener(
        AvatarsManager::AVATARS_DATA_CHANGED, {this, &UserScreen::update});
    BaseScreen::completeHide();
}

bool UserScreen::handleBackButton() {
    if (_tabName == UserScreenParams::TAB_SPELLS)
        return true;
    openTab(UserScreenParams::TAB_SPELLS);
    return false;
}

void UserScreen::openTab(std::string_view name) {
    _tabName = name;
    _spells->setVisible(name == UserScreenParams::TAB_SPELLS);
    _consumables->setVisible(name == UserScreenParams::TAB_CONSUMABLES);
}

// --- The avatar ---

void UserScreen::setSelectedCultId(int cultId) {
    _selectedCultId = cultId;
    _avatarView->setAvatar(SkinsManager::getInstance().getCurrentLook(cultId));
    _spells->setSelectedCultId(cultId);
    _stats->setSelectedCultId(cultId);
    _runes->setSelectedCultId(cultId);
    _pets->setSelectedCultId(cultId);
    if (const auto cult = dic().getCult(cultId))
        ScreenManager::getInstance().setTitleText(cult->title());
    const bool mayMeetOthers = AvatarsManager::getInstance().mayMeetOthers(cultId);
    _playButton->setVisible(mayMeetOthers);
    _tutorialButton->setVisible(!mayMeetOthers);
}

void UserScreen::play() {
    withSelectedAvatar([] { combat::PVPManager::getInstance().startArenaCombat(); });
}

/// Whom the player looks at is who fights, in the arena and on the map.
void UserScreen::withSelectedAvatar(std::function<void()> start) {
    if (_selectedCultId == UserManager::getInstance().cultId()) {
        start();
        return;
    }
    _waiting.begin();
    AvatarsManager::getInstance().equipAvatar(_selectedCultId, -1,
        {this,
            [this, start] {
                _waiting.end();
                start();
            }},
        {this, [this] { _waiting.end(); }});
}

void UserScreen::train() {
    withSelectedAvatar([this] { openMap(); });
}

void UserScreen::openMap() {
    const auto cult = dic().getCult(_selectedCultId);
    const bool isBeginner = !UserManager::getInstance().isTutorialCompleted();
    const auto params = std::make_shared<combat::PveMapScreenParams>(
        isBeginner || !cult ? combat::PveManager::getTutorialSegmentId() : cult->segment_id());
    params->openCallback = {this, &UserScreen::close};
    ScreenManager::getInstance().openScreenByName(ScreenNames::PVE_MAP, params);
}

void UserScreen::openSkins() {
    if (const auto look = SkinsManager::getInstance().getCurrentLook(_selectedCultId))
        ScreenManager::getInstance().openScreenByName(
            ScreenNames::SKINS, std::make_shared<navigation::SkinsScreenParams>(look));
}

// --- The belt ---

void UserScreen::updateBelt() {
    _belt.clear();
    for (int i = 0; i < ItemsConsts::COUNT_WAIST_SLOTS; ++i) {
        const int slotId = ItemsConsts::SLOT_IDS_WAIST_FROM + i;
        _belt[slotId] = ItemsManager::getInstance().getItemDataBySlot(slotId);
    }
    _consumables->updateItems();
    _beltView->updateItems();
}

void UserScreen::handleConsumableClicked(platform::Event& event) {
    const auto& click = *event.data<UserConsumableClick>();
    if (!click.itemData)
        openTab(UserScreenParams::TAB_CONSUMABLES);
    else if (click.slotId == 0)
        moveToBelt(click.itemData);
    else
        moveToBag(click.itemData, click.slotId);
}

// Moves are seen at once. If the server refuses one, all is shown as the server knows it.

void UserScreen::moveToBelt(const ItemPtr& item) {
    const auto free = std::ranges::find_if(_belt, [](const auto& place) { return !place.second; });
    if (free == _belt.end())
        return;
    auto& items = ItemsManager::getInstance();
    if (free->first > items.lastUnlockedWaistSlotId()) {
        platform::create<ui::WaistSlotBuyWindow>()->open();
        return;
    }
    items.moveToWaist(item->artifactId(), free->first, {this, &UserScreen::updateBelt});
    free->second = item;
    _beltView->setItemData(item, free->first);
    _consumables->setItemSlot(item, free->first);
}

void UserScreen::moveToBag(const ItemPtr& item, int slotId) {
    ItemsManager::getInstance().moveToBag(item, {this, &UserScreen::updateBelt});
    _belt[slotId] = nullptr;
    _beltView->setItemData(nullptr, slotId);
    _consumables->setItemSlot(item, 0);
}

} // namespace game::screens
