#include "game/screens/user/AvatarSpellView.h"

#include "game/data/ItemsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ItemsManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/ui/buttons/PlainButton.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using data::ItemsUtils;
using managers::ItemsManager;
using toolkit::Anchor;
using toolkit::HorizontalAlign;
using toolkit::VerticalGroup;
using ui::BitmapTextFormats;

namespace {

constexpr double WIDTH = 820;
constexpr double HEIGHT = 130;
constexpr double ICON_SIZE = 96;
constexpr double ICON_PLACE = 118;
constexpr double WORDS_LEFT = 146;
constexpr double BAR_WIDTH = 510;
constexpr double LEVEL_WIDTH = 150;

} // namespace

std::shared_ptr<data::ItemData> cardOfSpell(const data::AvatarSpellData& spellData) {
    const auto owned = ItemsManager::getInstance().getEquipmentByArtikul(spellData.artikulId);
    return owned ? owned : ItemsUtils::generateItemDataWithLevel(spellData.artikulId, 1);
}

void AvatarSpellView::createChildren() {
    SimpleGroup::createChildren();
    const auto button = add<ui::PlainButton>();
    const auto box = button->add<SimpleGroup>();
    box->setSize(WIDTH, HEIGHT);
    box->add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill().onLayer(1);

    const auto iconPlace = box->add<SimpleGroup>();
    iconPlace->setSize(ICON_PLACE, ICON_PLACE);
    iconPlace->place(Anchor::LEFT, {.left = 14});
    iconPlace->add<ui::GameImage>("spell.icon_bg")->center().onLayer(2);
    _icon = iconPlace->add<ui::RecordImage>("", ICON_SIZE);
    _icon->center().onLayer(3);

    const auto words = box->add<VerticalGroup>(8);
    words->place(Anchor::LEFT, {.left = WORDS_LEFT});
    _title = words->add<ui::AutoFitTextField>(BAR_WIDTH, BitmapTextFormats::MEDIUM_36_WHITE);
    _title->onLayer(5);
    _progressBar = words->add<ui::GreenProgressBarWithText>("daily_quests.progressbar");
    _progressBar->setWidth(BAR_WIDTH);

    _level = box->add<SimpleGroup>();
    _level->setSize(LEVEL_WIDTH, HEIGHT);
    _level->place(Anchor::RIGHT, {.right = 10});
    _level->setAlpha(0.75);
    const auto column = _level->add<VerticalGroup>(0, HorizontalAlign::CENTER);
    column->center();
    column->add<ui::AutoFitTextField>(LEVEL_WIDTH, BitmapTextFormats::MEDIUM_30_WHITE, "user.items.level")->onLayer(5);
    _levelText = column->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_46_WHITE);
    _levelText->onLayer(5);

    _upgradeButton = add<ui::GreenButton>();
    _upgradeButton->setIconTextureKey("icon.upgrade");
    _upgradeButton->place(Anchor::RIGHT, {.right = 35});
    addEventListener(ui::GreenButton::TRIGGERED, {this, &AvatarSpellView::openCard});
}

void AvatarSpellView::initInstance() {
    SimpleGroup::initInstance();
    setSize(WIDTH, HEIGHT);
}

void AvatarSpellView::setSpellData(const data::AvatarSpellData& spellData) {
    _spellData = spellData;
    if (const auto spell = dic().getSpell(spellData.spellId)) {
        _icon->setLink(spell->small_icon());
        _title->setText(spell->title());
    }
    const auto card = cardOfSpell(spellData);
    showProgress(*card);
    const bool canGrow = ItemsManager::getInstance().canBeUpgraded(*card);
    _upgradeButton->setVisible(canGrow);
    _level->setVisible(!canGrow);
    _levelText->setText(std::to_string(card->level()));
}

void AvatarSpellView::showProgress(const data::ItemData& card) {
    const auto* next = ItemsUtils::getNextLevel(card);
    _progressBar->setMaximumTextKey(next ? "" : "user.items.maximum_level");
    _progressBar->showValue(
        next ? card.currentDurab() : card.currentDurab() != 0, next ? next->requirement_count() : 1);
}

void AvatarSpellView::openCard(platform::Event& event) {
    event.stopPropagation();
    navigation::ScreenManager::getInstance().openScreenByName(
        ScreenNames::UPGRADE_SPELL, std::make_shared<navigation::UpgradeSpellScreenParams>(cardOfSpell(_spellData)));
}

} // namespace game::screens
