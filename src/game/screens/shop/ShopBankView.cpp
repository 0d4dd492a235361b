#include "game/screens/shop/ShopBankView.h"

#include "game/data/PaymentOptionsConsts.h"
#include "game/data/RewardsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/BillingManager.h"
#include "game/navigation/ScreenParams.h"
#include "proto/dictionary/offers.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"

#include <algorithm>

namespace game::screens {

using data::PaymentOptionsConsts;
using managers::BillingManager;
using navigation::ShopBankTabs;
using ui::BankOption;

namespace {

constexpr double TABS_GAP = 15;
constexpr double TABS_MARGIN = 20;
constexpr double STRIP_LEFT = 20, STRIP_RIGHT = 40;

} // namespace

void ShopBankView::createChildren() {
    SimpleGroup::createChildren();
    fill();
    const auto row = add<toolkit::HorizontalGroup>(0, toolkit::VerticalAlign::CENTER);
    row->fill();

    _tabsColumn = row->add<toolkit::VerticalGroup>(TABS_GAP);
    _tabsColumn->margin().setLeft(TABS_MARGIN);
    auto& billing = BillingManager::getInstance();
    addTab(ShopBankTabs::MISC, "shop.bank.misc", PaymentOptionsConsts::TYPE_BANK_MISC,
        billing.newBankMiscOptionIndicator());
    addTab(ShopBankTabs::CHESTS, "shop.bank.chests", PaymentOptionsConsts::TYPE_BANK_CHESTS,
        billing.newBankChestsOptionIndicator());
    addTab(ShopBankTabs::RUBIES, "shop.bank.rubies", PaymentOptionsConsts::TYPE_BANK_RUBIES,
        billing.newBankRubiesOptionIndicator());

    _strip = row->add<ui::TilesStrip>(STRIP_LEFT, STRIP_RIGHT);
    _strip->addEmptyText("shop.no_offers");
    _strip->addEventListener(BankOption::TRIGGERED, {this, &ShopBankView::handleOptionTriggered});
}

void ShopBankView::initInstance() {
    SimpleGroup::initInstance();
    setTabByName(ShopBankTabs::MISC);
}

void ShopBankView::destroy() {
    _waiting.end();
    SimpleGroup::destroy();
}

void ShopBankView::addTab(const char* name, const char* textKey, int optionType, ManagerChangesIndicator& news) {
    const auto button = _tabsColumn->add<ScreenTabButton>();
    button->setTitleKey(textKey);
    button->marks().addChangesIndicator(news);
    button->addEventListener(ScreenTabButton::TRIGGERED, whileAlive([this, name](platform::Event& event) {
        event.stopPropagation();
        setTabByName(name);
    }));
    _tabs.push_back({name, optionType, button});
}

void ShopBankView::setTabByName(const std::string& tabName, int wantedResourceId) {
    _wantedResourceId = wantedResourceId;
    const auto tab = std::ranges::find(_tabs, tabName, &Tab::name);
    selectTab(tab == _tabs.end() ? _tabs.front() : *tab);
}

void ShopBankView::selectTab(const Tab& tab) {
    for (const auto& other : _tabs)
        other.button->setActive(&other == &tab);
    if (std::exchange(_awaitedType, tab.optionType) == tab.optionType)
        return;
    setContentReady(false);
    _strip->setVisible(false);
    _waiting.begin();
    BillingManager::getInstance().getActiveOptions(
        tab.optionType, whileAlive([this, type = tab.optionType](const std::vector<int>& optionIds) {
            if (type == _awaitedType) // Else the player is elsewhere by now.
                showOptions(optionIds);
        }));
}

void ShopBankView::showOptions(const std::vector<int>& optionIds) {
    _awaitedType = 0;
    std::vector<BankOption::OptionPtr> options;
    for (const int id : optionIds)
        if (const auto option = dic().getPaymentOption(id))
            options.push_back(option);
    std::ranges::stable_sort(options, {}, [this](const auto& option) {
        const bool isWanted = data::RewardsUtils::getResourcesData(option->rewards()).amount(_wantedResourceId) > 0;
        return std::pair(!isWanted, option->billing_option().sort_order());
    });

    _strip->offsetChangedCallback = nullptr; // Those that were there are no answer to what is new.
    _strip->show(options, &BankOption::setPaymentOption);
    _strip->setScrollProgress(0); // Also when the one before is still running from the player's finger.
    _strip->offsetChangedCallback = {this, &ShopBankView::markSeenOptions};
    setContentReady(true);
    if (!isReadyToShow())
        _waiting.beginForFiles({this, &ShopBankView::revealOptions});
}

void ShopBankView::handleReadyToShow() {
    revealOptions();
    SimpleGroup::handleReadyToShow();
}

void ShopBankView::revealOptions() {
    _waiting.end();
    _strip->setVisible(true);
}

/// The player has seen those whose middle is in the window.
void ShopBankView::markSeenOptions() {
    for (const auto& child : _strip->row()->children()) {
        const double middle =
            _strip->scrollOffset() + _strip->contentPadding().left() + child->x() + child->width() / 2;
        if (_strip->visible() && middle > 0 && middle < _strip->width())
            BillingManager::getInstance().setOptionSeen(
                dynamic_cast<const BankOption&>(*child).paymentOption()->billing_option().option_id());
    }
}

void ShopBankView::handleOptionTriggered(platform::Event& event) {
    event.stopPropagation();
    BillingManager::getInstance().buyPaymentOption(
        dynamic_cast<const BankOption&>(*event.target()).paymentOption(), true);
}

} // namespace game::screens
