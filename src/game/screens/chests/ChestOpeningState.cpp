#include "game/screens/chests/ChestOpeningState.h"

#include "game/core/Core.h"
#include "game/screens/Margins.h"
#include "game/screens/chests/ChestItemInfo.h"
#include "game/screens/chests/ChestOpeningBottomPanel.h"
#include "game/ui/background/Plate.h"
#include "game/ui/cards/UpgradableSpellCard.h"

namespace game::screens {

using display::FrameClock;
using display::TransitionFunctions;
using toolkit::Borders;
using toolkit::ButtonComponent;
using toolkit::SimpleGroup;

namespace {

constexpr double CARD_BUTTON_SIZE = 500;
constexpr double LIGHT = 0.5;

constexpr double ENTRANCE_SECONDS = 0.3;
constexpr double ENTRANCE_WAY = 40;
constexpr double INFO_SHOW_SECONDS = 0.25;
constexpr double INFO_HIDE_SECONDS = 0.15;
constexpr double INFO_WAY = 100;

} // namespace

void ChestOpeningState::createChildren() {
    IChestOpeningState::createChildren();
    ui::addLight(*body(), LIGHT);
    _nextHolder = body()->add<SimpleGroup>();
    _nextHolder->center();
    _currentHolder = body()->add<SimpleGroup>();
    _currentHolder->center();
    const auto cardButton = body()->add<ButtonComponent>();
    cardButton->setSize(CARD_BUTTON_SIZE, CARD_BUTTON_SIZE);
    cardButton->center();
    side()->setWidth(ChestItemInfo::WIDTH); // Also while the panel slides in and out.
    _info = side()->add<ChestItemInfo>();
    _info->setAlpha(0);

    _bottomPanel = addFoot<ChestOpeningBottomPanel>(_chest);
    for (const auto& button : {std::static_pointer_cast<toolkit::SmartDisplayObjectContainer>(cardButton),
             std::static_pointer_cast<toolkit::SmartDisplayObjectContainer>(_bottomPanel)})
        button->addEventListener(ButtonComponent::TRIGGERED, {this, &ChestOpeningState::handleTap});
}

bool ChestOpeningState::parseRewards(
    const std::vector<proto::common::RefundedReward>& rewards, std::map<int, int> quantitiesByArtikulId) {
    _queue.emplace(rewards, &quantitiesByArtikulId);
    if (_queue->length() == 0)
        return false;
    _bottomPanel->setRewardsLeft(_queue->length() - 1);
    prepareNext();
    return true;
}

void ChestOpeningState::startShowingRewards() {
    _inputLock = core::Core::game().inputLocks().lock();
    _nextHolder->setAlpha(0);
    FrameClock::game().tween(_nextHolder, ENTRANCE_SECONDS).fadeTo(1).onComplete({this, &ChestOpeningState::showNext});
    moveMargin(*_nextHolder, &Borders::setTop, ENTRANCE_WAY, 0, ENTRANCE_SECONDS, TransitionFunctions::easeOut);
    _bottomPanel->appear();
}

/// The next card waits behind the present one, face down.
void ChestOpeningState::prepareNext() {
    if (const auto* next = _queue->currentItem())
        _nextHolder->addChild(next->cardView);
}

void ChestOpeningState::showNext() {
    _inputLock.release();
    _isCardDisappearing = false;
    _currentHolder->removeAllChildren(true);
    _current = *_queue->currentItem();
    _queue->goToNextCard();
    if (!_current.refundCardView)
        _current.heldAmount.reset();

    _currentHolder->addChild(_current.cardView);
    _current.cardView->playRotateAnimation({this, &ChestOpeningState::handleFlipped});
    showInfo();
    prepareNext();
    _bottomPanel->setRewardsLeft(_queue->length());
}

void ChestOpeningState::showInfo() {
    _info->showReward(*_current.reward);
    FrameClock::game().removeTweens(_info.get());
    _info->setAlpha(0);
    _info->margin().setTop(0);
    moveMargin(*_info, &Borders::setLeft, INFO_WAY, 0, INFO_SHOW_SECONDS, TransitionFunctions::easeOut).fadeTo(1);
}

void ChestOpeningState::hideInfo() {
    FrameClock::game().removeTweens(_info.get());
    moveMargin(*_info, &Borders::setTop, 0, INFO_WAY, INFO_HIDE_SECONDS, TransitionFunctions::easeIn).fadeTo(0);
}

void ChestOpeningState::handleFlipped() {
    // The progress of a card ends with the card: what comes after it never reaches the next one.
    if (const auto spellCard = std::dynamic_pointer_cast<ui::UpgradableSpellCard>(_current.cardView->card()))
        spellCard->showDelta(whileAlive([this, card = std::weak_ptr(_current.cardView)] {
            if (card.lock() == _current.cardView && !_isCardDisappearing)
                showRefund();
        }));
    else
        showRefund();
}

/// The player has no use for it and gets something else.
void ChestOpeningState::showRefund() {
    if (!_current.refundCardView)
        return;
    _current.cardView->playUpgradeAnimation();
    _current.cardView->setCard(std::exchange(_current.refundCardView, nullptr));
    _current.heldAmount.reset();
}

void ChestOpeningState::handleTap() {
    if (!_current.cardView)
        return; // The first one is still coming, though an answer that failed has freed the player's hands.
    if (_isCardDisappearing)
        showNext(); // It need not fall to the ground.
    if (_queue->length() == 0) {
        _close();
        return;
    }
    _isCardDisappearing = true;
    _current.cardView->playTakeAnimation({this, &ChestOpeningState::showNext});
    hideInfo();
}

} // namespace game::screens
