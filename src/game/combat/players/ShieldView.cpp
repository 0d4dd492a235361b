#include "game/combat/players/ShieldView.h"

#include "display/FrameClock.h"
#include "game/combat/animation/CombatSounds.h"
#include "game/combat/players/CombatSkillTooltip.h"
#include "game/dictionary/DictionariesManager.h"

namespace game::combat {

using animation::AnimationManager;
using animation::AnimationPtr;

namespace {

// In the order in which they come.
constexpr std::array PIECES{"combat.shield_broken_4", "combat.shield_broken_2", "combat.shield_broken_3"};
constexpr const char* WHOLE_SHIELD = "combat.shield_full";
constexpr const char* ANIMATION = "combat.shield";

/// How far into the animation the picture below it changes.
constexpr double CHANGE_SECONDS = 0.5;

} // namespace

void ShieldView::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setSize(_wholeShield->width(), _wholeShield->height());
    if (const auto link = dic().getAnimation(ANIMATION); !link.empty())
        AnimationManager::getInstance().getAnimation(link, {this, &ShieldView::applyAnimation});
    setTooltip<CombatSkillTooltip>(CombatSkillTooltip::SHIELD);
}

void ShieldView::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    for (size_t i = 0; i < _pieces.size(); i++) {
        _pieces[i] = add<ui::GameImage>(PIECES[i]);
        _pieces[i]->setVisible(false);
    }
    _wholeShield = add<ui::GameImage>(WHOLE_SHIELD);
    _wholeShield->setVisible(false);
}

void ShieldView::destroy() {
    _animation.reset();
    SmartDisplayObjectContainer::destroy();
}

void ShieldView::applyAnimation(const AnimationPtr& animation) {
    _animation = animation;
}

void ShieldView::showValue(int value, int maximum) {
    const bool isWhole = value >= maximum;
    const bool hasChanged = std::exchange(_isWhole, isWhole) != isWhole;
    if (std::exchange(_value, value) == value && !hasChanged)
        return;
    if (!hasChanged) {
        showPieces(value);
        return;
    }
    CombatSounds::play(isWhole ? "battle_shieldrepair" : "battle_shieldbroken");
    if (_animation)
        playChange();
    else
        showState();
}

void ShieldView::playChange() {
    const auto view = _animation->getView();
    view->setPosition(0, 0);
    addChild(view);
    _animation->start();
    _animation->playState(_isWhole ? "collect" : "break", {this, &ShieldView::handleAnimationEnd});
    if (!_isWhole) { // All its pieces lie below the bursting one for a moment.
        _wholeShield->setVisible(false);
        showPieces(int(_pieces.size()));
    }
    display::FrameClock::game().delayCall({this, &ShieldView::showState}, CHANGE_SECONDS);
}

void ShieldView::handleAnimationEnd() {
    _animation->stop();
    _animation->getView()->removeFromParent();
}

void ShieldView::showState() {
    _wholeShield->setVisible(_isWhole);
    showPieces(_value);
}

void ShieldView::showPieces(int count) {
    for (size_t i = 0; i < _pieces.size(); i++)
        _pieces[i]->setVisible(count > int(i));
}

} // namespace game::combat
