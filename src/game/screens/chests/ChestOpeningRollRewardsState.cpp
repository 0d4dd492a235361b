#include "game/screens/chests/ChestOpeningRollRewardsState.h"

#include "game/audio/SoundsManager.h"
#include "game/core/Core.h"
#include "game/screens/Margins.h"
#include "game/screens/chests/ChestItemInfo.h"
#include "game/screens/chests/ChestOpeningBottomPanel.h"
#include "game/screens/chests/RollRewardsCardsView.h"
#include "game/ui/cards/UpgradableSpellCard.h"
#include "platform/Numbers.h"
#include "platform/Random.h"
#include "proto/dictionary/items.pb.h"

namespace game::screens {

using display::FrameClock;
using display::TransitionFunctions;
using platform::Random;
using toolkit::Borders;
using toolkit::SimpleGroup;

namespace {

constexpr const char* CLICK = "chest_roll_click";

constexpr double ARROW_OVERHANG = 55;
constexpr double SIDE_HIDDEN = -ChestItemInfo::WIDTH - ChestFrame::GAP; // Beyond the right edge.

constexpr int FAKE_CARDS_TO_ADD_MIN = 40;
constexpr int FAKE_CARDS_TO_ADD_MAX = 55;
constexpr double ROLL_ANIMATION_TIME_MIN = 8;
constexpr double ROLL_ANIMATION_TIME_MAX = 11;
constexpr double CARD_OFFSET_MAX = 110;
constexpr double HIDE_ANIMATION_TIME = 0.5;
constexpr double INFO_SHOW_TIME = 0.5;
constexpr double SINK_WAY = 40;

} // namespace

void ChestOpeningRollRewardsState::createChildren() {
    IChestOpeningState::createChildren();
    const auto reel = body()->add<toolkit::SmartDisplayObjectContainer>(); // No layout: the strip moves by itself.
    reel->setSize(0, ui::Card3D::CARD_HEIGHT);
    reel->setTouchable(false);
    reel->center();
    _strip = reel->add<RollRewardsCardsView>();
    _arrow = reel->add<ui::GameImage>("index.chest_arrow");
    _arrow->setPosition(-_arrow->width() / 2, -ARROW_OVERHANG);
    _wonCardHolder = body()->add<SimpleGroup>();
    _wonCardHolder->center();
    _info = side()->add<ChestItemInfo>();

    _bottomPanel = addFoot<ChestOpeningBottomPanel>(_chest);
    _bottomPanel->addEventListener(toolkit::ButtonComponent::TRIGGERED, {this, &ChestOpeningRollRewardsState::goOn});
}

void ChestOpeningRollRewardsState::initInstance() {
    IChestOpeningState::initInstance();
    audio::SoundsManager::getInstance().preload(CLICK);
}

bool ChestOpeningRollRewardsState::parseRewards(
    const std::vector<proto::common::RefundedReward>& rewards, std::map<int, int> quantitiesByArtikulId) {
    _queue.emplace(rewards, &quantitiesByArtikulId);
    if (_queue->length() == 0)
        return false;
    prepareRoll();
    return true;
}

void ChestOpeningRollRewardsState::startShowingRewards() {
    _bottomPanel->appear();
    roll();
}

void ChestOpeningRollRewardsState::prepareRoll() {
    _passedCards = 0;
    _strip->setPosition(0, 0);
    _strip->setAlpha(1);
    _arrow->setAlpha(1);
    _info->setAlpha(0);
    side()->margin().setRight(SIDE_HIDDEN);
    _wonCardHolder->removeAllChildren(true);

    const auto* next = _queue->currentItem();
    _info->showReward(*next->reward);
    _wonCard = next->cardView->takeCard();
    next->cardView->dispose();
    _cardsToTarget = FAKE_CARDS_TO_ADD_MIN + Random::below(FAKE_CARDS_TO_ADD_MAX - FAKE_CARDS_TO_ADD_MIN);
    _strip->prepare(_chest->artikulDic()->container(), _cardsToTarget, _wonCard);
    _heldAmount = next->heldAmount;
    _queue->goToNextCard();
    _bottomPanel->setRewardsLeft(_queue->length());
}

void ChestOpeningRollRewardsState::roll() {
    _inputLock = core::Core::game().inputLocks().lock();
    const double offset = platform::toInt((Random::real() * 2 - 1) * CARD_OFFSET_MAX);
    const double seconds =
        ROLL_ANIMATION_TIME_MIN + Random::real() * (ROLL_ANIMATION_TIME_MAX - ROLL_ANIMATION_TIME_MIN);
    FrameClock::game()
        .tween(_strip, seconds, TransitionFunctions::easeOut)
        .moveTo(-_cardsToTarget * RollRewardsCardsView::CARD_WIDTH - offset, 0)
        .onUpdate({this, &ChestOpeningRollRewardsState::handleRolled})
        .onComplete({this, [this, offset] { settle(offset); }});
}

void ChestOpeningRollRewardsState::handleRolled() {
    const double way = -_strip->x();
    const int passed = platform::toInt(way / RollRewardsCardsView::CARD_WIDTH - 0.5);
    if (std::exchange(_passedCards, passed) != passed)
        audio::SoundsManager::getInstance().playSoundEffect(CLICK);
    _strip->updateCardsVisibility(way);
}

/// The won card stays where it stopped while the others sink; then it takes the middle and tells what it is.
void ChestOpeningRollRewardsState::settle(double offset) {
    _heldAmount.reset();
    _wonCardHolder->addChild(_wonCard);
    _wonCard->center();
    _wonCardHolder->margin().setRight(2 * offset);

    auto& clock = FrameClock::game();
    clock.tween(_strip, HIDE_ANIMATION_TIME, TransitionFunctions::easeIn).fadeTo(0).moveTo(_strip->x(), SINK_WAY);
    clock.tween(_arrow, HIDE_ANIMATION_TIME, TransitionFunctions::easeIn).fadeTo(0);
    moveMargin(*_wonCardHolder, &Borders::setRight, 2 * offset, 0, INFO_SHOW_TIME, TransitionFunctions::easeInOut)
        .delay(HIDE_ANIMATION_TIME);
    clock.tween(_info, INFO_SHOW_TIME, TransitionFunctions::easeOut).delay(HIDE_ANIMATION_TIME).fadeTo(1);
    moveMargin(*side(), &Borders::setRight, SIDE_HIDDEN, GAP, INFO_SHOW_TIME, TransitionFunctions::easeOut)
        .delay(HIDE_ANIMATION_TIME)
        .onComplete({this, &ChestOpeningRollRewardsState::complete});
}

void ChestOpeningRollRewardsState::complete() {
    _inputLock.release();
    if (const auto spellCard = std::dynamic_pointer_cast<ui::UpgradableSpellCard>(_wonCard))
        spellCard->showDelta(); // It is his now.
}

void ChestOpeningRollRewardsState::goOn() {
    if (_queue->length() == 0) {
        _close();
        return;
    }
    prepareRoll();
    roll();
}

} // namespace game::screens
