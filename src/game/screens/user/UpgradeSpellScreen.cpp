#include "game/screens/user/UpgradeSpellScreen.h"

#include "game/data/ItemsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/UserManager.h"
#include "game/screens/user/SpellTexts.h"
#include "game/screens/user/runes/NameRibbon.h"
#include "game/ui/RecordImage.h"
#include "game/ui/cards/CardsFactory.h"
#include "game/ui/cards/UpgradableSpellCard.h"
#include "game/ui/header/Header.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

using data::ItemsUtils;
using managers::ItemsManager;
using managers::UserManager;
using toolkit::HorizontalAlign;
using toolkit::HorizontalGroup;
using toolkit::SimpleGroup;
using toolkit::VerticalAlign;
using toolkit::VerticalGroup;
using ui::BitmapTextFormats;
using ui::HeaderCounterTypes;

namespace {

constexpr double MARGIN = 20;
constexpr double TIME_TO_READ = 1.5;
constexpr double CARD_SCALE = 1.3;
constexpr double STATS_GAP = 95;
constexpr double PANEL_WIDTH = 660;
constexpr double WORDS_WIDTH = 600;
constexpr double QUALITY_ICON_SIZE = 60;

} // namespace

UpgradeSpellScreen::UpgradeSpellScreen() {
    header.titleKey = "screen.upgrade_spell.title";
    header.counterTypes = {HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    setBackground("world.bg.blur");
}

/// The answer to an upgrade is the card that has changed. We wait for it also while another screen covers ours.
void UpgradeSpellScreen::initInstance() {
    BaseScreen::initInstance();
    ItemsManager::getInstance().addEventListener(
        ItemsManager::INVENTORY_CHANGED, {this, &UpgradeSpellScreen::handleInventoryChanged});
}

void UpgradeSpellScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    BaseScreen::applyParams(params);
    const auto* own = dynamic_cast<const Params*>(params.get());
    if (!own || !own->itemData->artikulDic())
        return;
    _itemData = own->itemData;
    _isUnexpected = own->reason == Params::COMES_BY_ITSELF;
    removeAllChildren(true);
    addRegions();
    showCard();
    showButtons();
}

void UpgradeSpellScreen::completeShow() {
    BaseScreen::completeShow();
    if (_isUnexpected) // The player has just tapped there, on his way through a chest.
        _upgradeButton->rest(TIME_TO_READ);
}

// --- What one sees ---

void UpgradeSpellScreen::addRegions() {
    const auto column = add<VerticalGroup>(MARGIN);
    column->fill();
    column->margin().setTo(MARGIN, MARGIN, ui::Header::HEIGHT, MARGIN);
    const auto upper = column->add<HorizontalGroup>(MARGIN, VerticalAlign::CENTER);
    upper->fill();
    addCard(*upper);
    addWords(*upper);
    addBottom(*column);
}

void UpgradeSpellScreen::addCard(toolkit::Group& row) {
    const auto place = row.add<SimpleGroup>();
    place->fill();
    const auto pair = place->add<HorizontalGroup>(STATS_GAP, VerticalAlign::CENTER);
    pair->center();
    const auto column = pair->add<VerticalGroup>(MARGIN, HorizontalAlign::CENTER);
    _level = addRibbon(*column)->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_46_WHITE);
    _card = ui::CardsFactory::createCard3DForItem(_itemData, 0);
    _card->showFrontSide();
    _card->setScale(CARD_SCALE);
    column->addChild(_card);

    _stats = pair->add<AvatarStatsList>();
    if (const auto cult = dic().getCultByArtikulId(_itemData->artikulId()))
        _stats->setSelectedCultId(cult->cult_id());
}

void UpgradeSpellScreen::addWords(toolkit::Group& row) {
    const auto panel = row.add<SimpleGroup>();
    panel->setWidth(PANEL_WIDTH);
    const auto background = panel->add<toolkit::ScaleImage>(ui::textureOf("daily_quests.bg"));
    background->fill();
    background->margin().setTo(-16, -16, -20, -20);
    const auto column = panel->add<VerticalGroup>(10);
    column->margin().setTo(20, 35, 20, 20);

    if (const auto spell = dic().getSpell(_itemData->artikulDic()->spell_id())) {
        column->add<ui::AutoFitTextField>(WORDS_WIDTH, BitmapTextFormats::MEDIUM_54_WHITE)
            ->setTextProvider(SpellTexts::title(spell->spell_id()));
        if (const auto quality = dic().getItemQuality(_itemData->qualityId())) {
            const auto line = column->add<HorizontalGroup>(10, VerticalAlign::CENTER);
            line->add<ui::RecordImage>(quality->card_icon(), QUALITY_ICON_SIZE);
            ui::TextFormat format = BitmapTextFormats::MEDIUM_36_WHITE;
            format.color = quality->color();
            line->add<ui::GameTextField>(format)->setTextProvider([id = quality->quality_id()] {
                const auto present = dic().getItemQuality(id);
                return present ? present->title() : std::string();
            });
        }
        const auto description = column->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE);
        description->setWidth(WORDS_WIDTH);
        description->setTextProvider(SpellTexts::description(spell->spell_id()));
    }
}

void UpgradeSpellScreen::addBottom(toolkit::Group& column) {
    _bottomRow = column.add<HorizontalGroup>(MARGIN, VerticalAlign::CENTER);
    _bottomRow->fillWidth();
    _bottomPanel = _bottomRow->add<ui::BottomTextPanel>();
    _upgradeButton = _bottomRow->add<ui::GreenPriceButton>();
    _upgradeButton->setTextKey("upgrade_spell.button");
    _upgradeButton->addEventListener(ui::GreenPriceButton::TRIGGERED, {this, &UpgradeSpellScreen::upgrade});
    _backButton = _bottomRow->add<ui::BigGreenButton>();
    _backButton->addContentObject(
        platform::create<ui::GameTextField>(BitmapTextFormats::MEDIUM_60_DARK_GREEN, "button.back"));
    _backButton->addEventListener(ui::BigGreenButton::TRIGGERED, {this, &UpgradeSpellScreen::close});
}

// --- What there is to know of the card now ---

void UpgradeSpellScreen::showCard() {
    _stats->setAutoUpdate(true);
    _stats->clearDeltas();
    _level->setTextKey("level", std::to_string(_itemData->level()));
    const auto* next = ItemsUtils::getNextLevel(*_itemData);
    if (!next)
        return;
    const int power = UserManager::getInstance().getUserSkillValue(ItemsUtils::SKILL_POWER);
    const auto deltas = ItemsUtils::getSkillsDeltaForNextLevel(*next, power);
    for (int skillId = 1; skillId <= int(deltas.size()); ++skillId)
        if (const auto skill = dic().getUserSkill(skillId); skill && skill->is_visible())
            _stats->setDelta(skillId, deltas[size_t(skillId) - 1]);
}

void UpgradeSpellScreen::showButtons() {
    const auto& items = ItemsManager::getInstance();
    const bool canGrow = items.canBeUpgraded(*_itemData);
    _bottomPanel->setTextKey(canGrow                        ? "user.upgrade_item.subtitle"
                             : items.isMaxLevel(*_itemData) ? "user.items.maximum_desription"
                                                            : "user.upgrade_item.not_enough_items");
    _upgradeButton->setVisible(canGrow);
    _backButton->setVisible(!canGrow);
    if (canGrow)
        _upgradeButton->showPriceWithConversion(items.getUpgradePrice(*_itemData));
    else
        _upgradeButton->hidePrice();
}

// --- The upgrade ---

void UpgradeSpellScreen::upgrade() {
    const auto price = _upgradeButton->resourcePrice();
    if (!UserManager::getInstance().checkResourcesAndShowWindow(price))
        return;
    showCard();
    const platform::Callback<void()> letGo{this, [this] {
                                               _waiting.end();
                                               _stats->setAutoUpdate(true);
                                           }};
    _stats->setAutoUpdate(false); // The numbers change when the card has turned.
    _waiting.begin(letGo);
    ItemsManager::getInstance().upgradeItem(_itemData, letGo, price);
}

void UpgradeSpellScreen::handleInventoryChanged() {
    if (!_itemData)
        return;
    const auto item = ItemsManager::getInstance().getEquipmentByArtikul(_itemData->artikulId());
    if (!item || item == _itemData)
        return;
    _itemData = item;
    _waiting.end();
    showButtons();
    // Whoever taps once too often would leave before his card has grown, or pay for the next level too.
    _bottomRow->setTouchable(false);
    _card->playUpgradeAnimation({this, [this] {
                                     _bottomRow->setTouchable(true);
                                     showCard();
                                 }});
    if (const auto card = std::dynamic_pointer_cast<ui::UpgradableSpellCard>(_card->card()))
        card->setItemData(item);
}

} // namespace game::screens
