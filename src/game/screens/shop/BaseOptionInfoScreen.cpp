#include "game/screens/shop/BaseOptionInfoScreen.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/BillingManager.h"
#include "game/ui/background/Plate.h"
#include "game/ui/header/Header.h"
#include "game/ui/offers/OfferPrice.h"
#include "game/ui/rewards/RewardItemViewsProvider.h"
#include "game/ui/rewards/RewardSlot.h"
#include "game/ui/text/BottomTextPanel.h"
#include "proto/dictionary/offers.pb.h"
#include "toolkit/component/groups/VerticalGroup.h"
#include "toolkit/component/groups/scrollable/HorizontalScrollableGroup.h"

#include <algorithm>

namespace game::screens {

using managers::BillingManager;
using toolkit::Anchor;
using toolkit::HorizontalAlign;
using toolkit::HorizontalGroup;
using toolkit::SimpleGroup;
using toolkit::VerticalAlign;
using toolkit::VerticalGroup;
using ui::BitmapTextFormats;
using ui::GameTextField;
using ui::HeaderCounterTypes;

namespace {

constexpr double GAP = 20;
constexpr double SLOTS_GAP = 15;
constexpr double VIEW_MARGIN = 60;
constexpr double LIGHT = 0.4;
constexpr double PLATE_ACROSS = 20, PLATE_DOWN = 16;

constexpr int MAX_SLOTS_IN_ROW = 4; // One above the other.
constexpr int MIN_SLOTS_IN_LINE = 5;
constexpr double MAX_SLOTS_SCALE = 1.6;
constexpr double SLOTS_HEIGHT = 500; // As much as there is below the title.

constexpr double TIME_TO_READ = 1.5;

} // namespace

BaseOptionInfoScreen::BaseOptionInfoScreen() {
    setBackground("world.bg.blur");
    setShaded();
    setPlaylist("shop");
    header.counterTypes = {HeaderCounterTypes::COINS, HeaderCounterTypes::DIAMONDS};
    header.titleKey = "screen.option_info.title";
}

void BaseOptionInfoScreen::destroy() {
    _waiting.end();
    BaseScreen::destroy();
}

void BaseOptionInfoScreen::completeShow() {
    BaseScreen::completeShow();
    if (std::exchange(_offer.comesByItself, false)) // The player may be tapping there: it is where PLAY was.
        _buyButton->rest(TIME_TO_READ);
}

void BaseOptionInfoScreen::showOffer(Offer offer) {
    _offer = std::move(offer);
    removeAllChildren(true);
    const auto column = add<VerticalGroup>();
    column->fill();
    const auto upper = column->add<HorizontalGroup>(GAP, VerticalAlign::CENTER);
    upper->fill();
    upper->margin().setTo(VIEW_MARGIN, VIEW_MARGIN, ui::Header::HEIGHT, 0);
    if (_offer.view)
        addView(*upper);
    addContents(*upper);
    addBottom(*column);
    if (_isPrepared) // The player sees the screen already, with another offer.
        requestRewards();
}

void BaseOptionInfoScreen::addView(toolkit::Group& row) {
    _offer.view->setTouchable(false);
    _offer.view->setScale(_offer.viewScale);
    row.addChild(_offer.view);
}

void BaseOptionInfoScreen::addContents(toolkit::Group& row) {
    const auto area = row.add<SimpleGroup>();
    area->fillWidth();
    ui::addLight(*area, LIGHT);
    const auto column = area->add<VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->fillWidth();

    const auto block = column->add<SimpleGroup>();
    block->fillWidth();
    ui::addPlate(*block);
    const auto words = block->add<VerticalGroup>(0, HorizontalAlign::CENTER);
    words->place(Anchor::CENTER, {PLATE_ACROSS, PLATE_ACROSS, PLATE_DOWN, PLATE_DOWN});
    words->add<GameTextField>(BitmapTextFormats::MEDIUM_50_WHITE)->setTextProvider([id = _offer.option->option_id()] {
        return ui::titleOfOption(id);
    });
    _timerText = words->add<GameTextField>(BitmapTextFormats::MEDIUM_36_WHITE);
    _timerText->setVisible(false);
    _rewardsTitle = words->add<GameTextField>(BitmapTextFormats::MEDIUM_40_WHITE, "option_info.rewards.title");

    const auto strip = column->add<toolkit::HorizontalScrollableGroup>();
    strip->fillWidth();
    strip->setHAlign(HorizontalAlign::CENTER);
    strip->contentPadding().setTo(GAP);
    _rewardsRow = platform::create<HorizontalGroup>(SLOTS_GAP);
    _rewardsRow->setRenderByLayersEnabled(true);
    strip->addContentObject(_rewardsRow);
}

void BaseOptionInfoScreen::addBottom(toolkit::Group& column) {
    const auto lower = column.add<HorizontalGroup>(GAP, VerticalAlign::CENTER);
    lower->fillWidth();
    lower->margin().setTo(GAP, GAP, 0, GAP);
    lower->add<ui::BottomTextPanel>(_offer.descriptionKey);
    _buyButton = lower->add<ui::GreenPriceButton>();
    _buyButton->setTextKey("option_info.buy_button");
    _buyButton->showPrice(_offer.price);
    _buyButton->addEventListener(ui::GreenPriceButton::TRIGGERED, {this, &BaseOptionInfoScreen::buy});
}

// --- What it gives ---

void BaseOptionInfoScreen::prepareForShow() {
    BaseScreen::prepareForShow();
    _isPrepared = true;
    if (_offer.option)
        requestRewards();
}

void BaseOptionInfoScreen::requestRewards() {
    setContentReady(false);
    BillingManager::getInstance().requestGetPaymentOptionRewards(_offer.option->option_id(),
        whileAlive([this, offer = _offer.option](const std::vector<proto::common::Reward>& rewards) {
            if (offer != _offer.option)
                return; // The answer to the next question is on its way.
            showRewards(rewards);
            setContentReady(true);
        }));
}

/// Up to five in a line, then two lines, at most four: what is more goes on to the right.
void BaseOptionInfoScreen::showRewards(const data::RewardList& rewards) {
    _rewardsRow->removeAllChildren(true);
    ui::RewardItemViewsProvider views(rewards);
    _rewardsTitle->setVisible(views.length() > 0);
    const int lines = std::clamp((views.length() + MIN_SLOTS_IN_LINE - 1) / MIN_SLOTS_IN_LINE, 1, MAX_SLOTS_IN_ROW);
    _rewardsRow->setScale(std::min(MAX_SLOTS_SCALE, SLOTS_HEIGHT / (lines * (ui::RewardSlot::SIZE + SLOTS_GAP))));
    std::shared_ptr<VerticalGroup> stack;
    while (views.length() > 0) {
        if (!stack || stack->childCount() == lines)
            stack = _rewardsRow->add<VerticalGroup>(SLOTS_GAP);
        stack->add<ui::RewardSlot>(views.createNextView());
    }
}

// --- Buying it ---

void BaseOptionInfoScreen::buy() {
    auto& billing = BillingManager::getInstance();
    if (_offer.price.storePrice.empty()) {
        _waiting.begin();
        billing.requestBuyRewardOption(_offer.option->option_id(), {this, &BaseOptionInfoScreen::close});
    } else {
        billing.drawMoneyReal(*_offer.option);
        closeOffer();
    }
}

void BaseOptionInfoScreen::closeOffer() {
    if (_waiting)
        return;
    _buyButton->setEnabled(false); // The screen takes a moment to go.
    close();
}

void BaseOptionInfoScreen::close() {
    _waiting.end();
    BaseScreen::close();
}

} // namespace game::screens
