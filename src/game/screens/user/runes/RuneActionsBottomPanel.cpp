#include "game/screens/user/runes/RuneActionsBottomPanel.h"

#include "corelib/StringUtil.h"
#include "game/data/ItemsUtils.h"
#include "game/dictionary/Texts.h"
#include "game/managers/ItemsManager.h"
#include "game/screens/user/runes/DestroyRuneWindow.h"
#include "game/ui/windows/RuneTextInfoWindow.h"
#include "proto/dictionary/items.pb.h"

namespace game::screens {

using core::ResourcesData;
using data::ItemsUtils;
using managers::ItemsManager;
using ui::GreenPriceButton;
using ui::RuneTextInfoWindow;

namespace {

constexpr double GAP = 20;
constexpr double TIME_TO_READ = 1;

} // namespace

RuneActionsBottomPanel::RuneActionsBottomPanel() : HorizontalGroup(GAP, toolkit::VerticalAlign::CENTER) {}

void RuneActionsBottomPanel::createChildren() {
    HorizontalGroup::createChildren();
    _panel = add<ui::BottomTextPanel>();
    _reward = _panel->contentGroup().add<ui::ResourceRange>(
        ui::BitmapTextFormats::MEDIUM_36_WHITE, ui::ResourceRange::Icon::MEDIUM);
    _button = add<GreenPriceButton>();
    _button->addEventListener(GreenPriceButton::TRIGGERED, {this, &RuneActionsBottomPanel::apply});
}

void RuneActionsBottomPanel::initInstance() {
    HorizontalGroup::initInstance();
    fillWidth();
}

void RuneActionsBottomPanel::destroy() {
    unlock();
    HorizontalGroup::destroy();
}

void RuneActionsBottomPanel::show(const data::SelectedRuneData& rune, RuneAction action) {
    const auto& former = _rune.itemData;
    if (former && former->artifactId() == rune.itemData->artifactId() && former->level() != rune.itemData->level())
        letRead(); // The next level has another price, and another risk.
    _rune = rune;
    _action = action;
    _isUnequipping = false;
    const auto next = ItemsUtils::getNextRuneLevel(*rune.itemData);
    const std::string key = RuneActions::textKey(action);
    _panel->setTextProvider([key, chance = next ? next->chance() : 0] {
        return corelib::StringUtil::replacer(getText(key + ".description"), {{"chance", std::to_string(chance) + "%"}});
    });
    _button->setTextKey(key + ".button");
    showPrice();
    showBreakingReward();
}

void RuneActionsBottomPanel::letRead() {
    _button->rest(TIME_TO_READ);
}

void RuneActionsBottomPanel::showPrice() {
    const auto next = ItemsUtils::getNextRuneLevel(*_rune.itemData);
    switch (_action) {
    case RuneAction::UPGRADE:
        _button->showPriceWithConversion(ResourcesData(next->price()));
        break;
    case RuneAction::UPGRADE_GUARANTEED:
        _button->showResourcePrice(ResourcesData(next->ignore_chance_price()));
        break;
    case RuneAction::UNEQUIP:
        _button->showResourcePrice(ResourcesData(_rune.itemData->artikulDic()->rune_unequip_price()));
        break;
    case RuneAction::DESTROY:
        _button->hidePrice();
        break;
    }
}

void RuneActionsBottomPanel::showBreakingReward() {
    const ResourcesData reward = RuneActions::getBreakingReward(*_rune.itemData);
    const int resourceId = reward.getResourceId(), amount = reward.amount(resourceId);
    _reward->setVisible(_action == RuneAction::DESTROY && amount > 0);
    if (_reward->visible())
        _reward->setResource({resourceId, amount, amount});
}

void RuneActionsBottomPanel::apply() {
    switch (_action) {
    case RuneAction::UPGRADE:
        return upgrade(false);
    case RuneAction::UPGRADE_GUARANTEED:
        return upgrade(true);
    case RuneAction::UNEQUIP:
        return unequip();
    case RuneAction::DESTROY:
        return platform::create<DestroyRuneWindow>(_rune)->open();
    }
}

/// That it is off comes as an event: until then the button would take it off once more.
void RuneActionsBottomPanel::unequip() {
    _waiting.begin();
    _isUnequipping = true;
    ItemsManager::getInstance().unequipRune(_rune.itemData, {}, whileAlive([this] {
        _isUnequipping = false;
        unlock();
    }));
}

void RuneActionsBottomPanel::upgrade(bool isGuaranteed) {
    const auto next = ItemsUtils::getNextRuneLevel(*_rune.itemData);
    _waiting.begin();
    ItemsManager::getInstance().upgradeRune(_rune.itemData,
        ResourcesData(isGuaranteed ? next->ignore_chance_price() : next->price()), isGuaranteed,
        {this, &RuneActionsBottomPanel::handleUpgraded}, {this, &RuneActionsBottomPanel::unlock});
}

/// That the rune has grown, or is gone, comes as an event.
void RuneActionsBottomPanel::handleUpgraded(bool isUpgraded, bool isBroken) {
    if (isBroken) {
        platform::create<RuneTextInfoWindow>(RuneTextInfoWindow::RUNE_BROKEN)->open();
    } else if (!isUpgraded) {
        platform::create<RuneTextInfoWindow>(RuneTextInfoWindow::RUNE_UPGRADE_FAILED)->open();
        unlock();
    }
}

} // namespace game::screens
