#include "game/combat/animation/AnimationsController.h"

#include "corelib/Logger.h"
#include "corelib/console/DebugCommand.h"
#include "display/FrameClock.h"
#include "display/Image.h"
#include "game/combat/animation/CombatActionManager.h"
#include "game/combat/animation/CombatAnimations.h"
#include "game/combat/animation/CombatSounds.h"
#include "game/combat/field/CellView.h"
#include "game/combat/model/CombatManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "platform/Guard.h"
#include "platform/Numbers.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

using corelib::Logger;
using display::FrameClock;
using display::Point;
using toolkit::SmartDisplayObjectContainer;

namespace {

constexpr double MIDDLE_OF_FIELD = 2.5; ///< In cells.

constexpr double LONG_EFFECT_ANIMATION_SECONDS = 0.4;
constexpr double UNSEEN_LONG_EFFECT_SECONDS = 0.1;
constexpr double LONGEST_ITEM_SECONDS = 8; ///< Whatever has become of its picture, the next one is shown then.

constexpr const char* DEBUG_TARGET = "anim";
constexpr const char* LOG_LINE = "----------------------------------";

std::string textOf(const std::string& action) {
    return action;
}
std::string textOf(const std::shared_ptr<AnimationSpellData>& data) {
    return data->toString();
}
std::string textOf(const std::shared_ptr<AnimationEffectData>& data) {
    return data->toString();
}

std::string effectSound(const proto::combat::EffectApplied& effect) {
    if (effect.effect_type() == proto::combat::effectApplied::EffectType::FIELD_EFFECT) {
        const auto record = dic().getFieldEffect(effect.effect_id());
        return record ? record->sound() : std::string();
    }
    const auto record = dic().getModifyingEffect(effect.effect_id());
    return record ? record->sound() : std::string();
}

} // namespace

void AnimationsController::init(std::shared_ptr<SmartDisplayObjectContainer> animationsContainer) {
    _animationsContainer = std::move(animationsContainer);
    corelib::DebugCommand::registerCallback(DEBUG_TARGET, {this, &AnimationsController::executeCommand});
}

void AnimationsController::destroy() {
    corelib::DebugCommand::unregisterTargetCallback(DEBUG_TARGET);
    if (const auto container = std::exchange(_animationsContainer, nullptr))
        container->removeAllChildren(true);
    for (auto* queue : {&_onField, &_onLeftPlayer, &_onRightPlayer})
        queue->waiting.clear(), queue->current.reset();
    EventDispatcher::destroy();
}

void AnimationsController::showSpell(std::shared_ptr<AnimationSpellData> spellData) {
    Logger::logInfo(this, "showSpell()", *spellData);
    Queue& queue = playerQueue(spellData->showOnLeftPlayer);
    add(queue, std::move(spellData));
}

void AnimationsController::showEffect(std::shared_ptr<AnimationEffectData> effectData) {
    Logger::logInfo(this, "showEffect()", *effectData);
    const bool isOnPlayer =
        effectData->effectApplied.effect_type() == proto::combat::effectApplied::EffectType::MODIFYING_EFFECT;
    Queue& queue = isOnPlayer ? playerQueue(effectData->showOnLeftPlayer) : _onField;
    add(queue, std::move(effectData));
}

void AnimationsController::showActionOnField(const std::string& action) {
    add(_onField, action);
}

void AnimationsController::showActionsOnPlayer(const std::string& action, bool onLeftPlayer) {
    add(playerQueue(onLeftPlayer), action);
}

void AnimationsController::hideActionOnField(const std::string& action) {
    hideAction(_onField, action);
}

void AnimationsController::hideActionOnPlayer(const std::string& action, bool onLeftPlayer) {
    hideAction(playerQueue(onLeftPlayer), action);
}

void AnimationsController::hideAction(Queue& queue, const std::string& action) {
    std::erase(queue.waiting, Item(action));
    CombatActionManager::hideActionView(action);
}

void AnimationsController::add(Queue& queue, Item item) {
    if (isDisposed())
        return;
    queue.waiting.push_back(std::move(item));
    checkQueues();
}

/// Items without an animation are over at once, and what they set off may add others: one loop plays them all.
void AnimationsController::checkQueues() {
    if (_isChecking)
        return;
    logQueues();
    debugPoints();
    _isChecking = true;
    for (bool hasPlayed = true; hasPlayed && !isDisposed();) {
        hasPlayed = false;
        for (auto* queue : {&_onField, &_onLeftPlayer, &_onRightPlayer})
            while (!queue->current && !queue->waiting.empty()) {
                queue->current = std::move(queue->waiting.front());
                queue->waiting.pop_front();
                const int number = ++queue->playedItems;
                queue->patience = FrameClock::game().delayCall(
                    {this, [this, queue, number] { complete(*queue, number); }}, LONGEST_ITEM_SECONDS);
                if (!platform::Guard::run([&] { play(*queue); }))
                    complete(*queue, number);
                hasPlayed = true;
            }
    }
    _isChecking = false;
}

void AnimationsController::play(Queue& queue) {
    const Item item = *queue.current;
    if (const auto* action = std::get_if<std::string>(&item))
        playAction(queue, *action);
    else if (const auto* spell = std::get_if<std::shared_ptr<AnimationSpellData>>(&item))
        playSpell(queue, **spell);
    else
        playEffect(queue, *std::get<std::shared_ptr<AnimationEffectData>>(item));
}

void AnimationsController::playAction(Queue& queue, const std::string& action) {
    Logger::logInfo(this, "playActionAnimation()", "action:" + action);
    if (action == CombatActionManager::FIELD_MATCH5)
        CombatSounds::play(action);
    const auto view = CombatActionManager::getActionView(action);
    const int number = queue.playedItems;
    if (!view) {
        complete(queue, number);
        return;
    }
    // There is one view for both players: whoever still waits for it has his answer now.
    view->dispatchEventWith(CombatActionView::COMPLETE);
    view->removeEventListeners(CombatActionView::COMPLETE);
    view->addEventListener(CombatActionView::COMPLETE, {this, [this, &queue, number] { complete(queue, number); }});
    const Point place = CombatPoints::getPointByName(queue.actionPoint);
    view->setPosition(place.x, place.y);
    _animationsContainer->addChild(view);
    view->show();
}

void AnimationsController::playSpell(Queue& queue, AnimationSpellData& data) {
    data.addSourceStep("playSpellAnimation");
    Logger::logInfo(this, "playSpellAnimation()", data);
    if (const auto spell = dic().getSpell(data.spellKey.spell_id())) {
        // What is not shown on the caster stands on the other side already.
        dispatchEventWith(EVENT_SPELL_ANIMATION_BEGIN, false, queue.isAlignedLeft == spell->show_on_caster());
        CombatSounds::play(spell->sound_key());
    }
    showAndWait(queue, CombatAnimations::createSpellAnimation(data.spellKey, queue.isAlignedLeft),
        CombatPoints::getPointByName(queue.figurePoint));
}

void AnimationsController::playEffect(Queue& queue, AnimationEffectData& data) {
    data.addSourceStep("playEffectAnimation");
    Logger::logInfo(this, "playEffectAnimation()", data);
    const auto& effect = data.effectApplied;
    const bool isOnField = &queue == &_onField;
    const bool alignLeft = isOnField ? data.showOnLeftPlayer : queue.isAlignedLeft;
    if (effect.long_effect_id() != 0) {
        const LongEffectAnimation about{alignLeft, effect.long_effect_id()};
        dispatchEventWith(LONG_EFFECT_ANIMATION_BEGIN, false, about);
        FrameClock::game().delayCall(
            {this, [this, about] { dispatchEventWith(LONG_EFFECT_ANIMATION_END, false, about); }},
            LONG_EFFECT_ANIMATION_SECONDS);
    }
    CombatSounds::play(effectSound(effect));

    const auto animation = CombatAnimations::createEffectAnimation(effect.effect_type(), effect.effect_id(), alignLeft);
    if (data.bySpellCast && dynamic_cast<ArtAnimation*>(animation.get()))
        dispatchEventWith(EVENT_SPELL_ANIMATION_BEGIN, false, alignLeft);
    Point place = CombatPoints::getPointByName(queue.figurePoint);
    if (isOnField && data.position) {
        place.x += (data.position->x - MIDDLE_OF_FIELD) * CellView::SIZE;
        place.y += (MIDDLE_OF_FIELD - data.position->y) * CellView::SIZE;
    }
    if (!animation && effect.long_effect_id() != 0) {
        FrameClock::game().delayCall({this, [this, &queue, number = queue.playedItems] { complete(queue, number); }},
            UNSEEN_LONG_EFFECT_SECONDS);
        return;
    }
    showAndWait(queue, animation, place);
}

void AnimationsController::showAndWait(Queue& queue, const std::shared_ptr<CombatAnimation>& animation, Point place) {
    const int number = queue.playedItems;
    if (!animation || isDisposed()) {
        complete(queue, number);
        return;
    }
    animation->addEventListener(CombatAnimation::COMPLETE, {this, [this, &queue, number] { complete(queue, number); }});
    animation->setPosition(place.x, place.y);
    _animationsContainer->addChild(animation);
    animation->show();
}

void AnimationsController::complete(Queue& queue, int itemNumber) {
    if (isDisposed() || !queue.current || queue.playedItems != itemNumber)
        return;
    // The item stays the current one until all have heard of its end, and an error there doesn't hold the queue up.
    const Item item = *queue.current;
    queue.playedItems++;
    Logger::logInfo(
        this, std::string("complete() ") + queue.name, std::visit([](auto& it) { return textOf(it); }, item));
    platform::Guard::run([&] {
        if (const auto* spell = std::get_if<std::shared_ptr<AnimationSpellData>>(&item)) {
            (*spell)->addSourceStep("finalizeAnimationSpell");
            (*spell)->completeCallback(**spell);
        } else if (const auto* effect = std::get_if<std::shared_ptr<AnimationEffectData>>(&item)) {
            (*effect)->addSourceStep("finalizeAnimationEffect");
            (*effect)->completeCallback(**effect, CombatPoints::getPointByName(queue.actionPoint));
        }
    });
    queue.current.reset();
    if (isDisposed())
        return;
    if (_onField.waiting.empty() && _onLeftPlayer.waiting.empty() && _onRightPlayer.waiting.empty())
        dispatchEventWith(COMPLETE);
    else
        checkQueues();
}

void AnimationsController::addLongEffect(int effectId, bool onLeftPlayer) {
    Logger::logInfo(this, "addLongEffect()", effectId, onLeftPlayer);
    auto& animations = onLeftPlayer ? _longEffectsOnLeft : _longEffectsOnRight;
    if (isDisposed() || animations.contains(effectId))
        return;
    const auto animation = CombatAnimations::createLongEffectAnimation(effectId, onLeftPlayer);
    if (!animation)
        return;
    showLooped(animations, effectId, animation, onLeftPlayer);
    CombatSounds::play(dic().getModifyingEffect(effectId)->sound());
}

void AnimationsController::removeLongEffect(int effectId, bool onLeftPlayer) {
    Logger::logInfo(this, "removeLongEffect()", effectId, onLeftPlayer);
    endLooped(onLeftPlayer ? _longEffectsOnLeft : _longEffectsOnRight, effectId);
}

void AnimationsController::addDelayedSpell(int spellId, int delayedSpellId, bool onLeftPlayer) {
    Logger::logInfo(this, "addDelayedSpell()", spellId, delayedSpellId, onLeftPlayer);
    auto& animations = onLeftPlayer ? _delayedSpellsOnLeft : _delayedSpellsOnRight;
    const auto spell = dic().getSpell(spellId);
    if (isDisposed() || !spell || animations.contains(delayedSpellId))
        return;
    dispatchEventWith(EVENT_SPELL_ANIMATION_BEGIN, false, onLeftPlayer);
    // Like a spell that works at once, it stands where it will strike.
    const bool isAtLeftPlayer = onLeftPlayer == spell->show_on_caster();
    CombatSounds::play(spell->sound_key());
    if (const auto animation = CombatAnimations::createDelayedSpellAnimation(spellId, isAtLeftPlayer))
        showLooped(animations, delayedSpellId, animation, isAtLeftPlayer);
}

void AnimationsController::removeDelayedSpell(int delayedSpellId, bool onLeftPlayer) {
    Logger::logInfo(this, "removeDelayedSpell()", delayedSpellId, onLeftPlayer);
    endLooped(onLeftPlayer ? _delayedSpellsOnLeft : _delayedSpellsOnRight, delayedSpellId);
}

void AnimationsController::showLooped(
    LoopedAnimations& animations, int id, std::shared_ptr<LoopedEffectAnimation> animation, bool onLeftPlayer) {
    animations[id] = animation;
    const Point place = CombatPoints::getPointByName(playerQueue(onLeftPlayer).figurePoint);
    animation->setPosition(place.x, place.y);
    _animationsContainer->addChild(animation);
    animation->show();
}

void AnimationsController::endLooped(LoopedAnimations& animations, int id) {
    if (const auto ended = animations.extract(id))
        ended.mapped()->endAndDestroy();
}

void AnimationsController::debugPoints() {
    if (isDisposed() || _areDebugPointsShown || !CombatManager::getInstance().debugPoints())
        return;
    _areDebugPointsShown = true;
    for (const auto& [name, point] : CombatPoints::getAllPoints())
        for (const auto& [size, color] :
            {std::pair(9.0, 0x00FF00u), std::pair(5.0, 0xFF0000u), std::pair(1.0, 0xFFFFFFu)})
            _animationsContainer->add<display::Quad>(size, size, color)
                ->setPosition(point.x - size / 2, point.y - size / 2);
}

void AnimationsController::logQueues() const {
    const auto current = [](const Queue& queue) {
        return std::string(queue.name) + ":" +
               (queue.current ? std::visit([](auto& item) { return textOf(item); }, *queue.current) : "none");
    };
    Logger::logInfo(this, "checkQueues()", current(_onField), current(_onLeftPlayer), current(_onRightPlayer));
    Logger::logInfo(this, LOG_LINE);
    for (const auto* queue : {&_onField, &_onLeftPlayer, &_onRightPlayer}) {
        if (queue->waiting.empty())
            continue;
        Logger::logInfo(this, std::string("--- ") + queue->name + ":");
        for (size_t i = 0; i < queue->waiting.size(); i++)
            Logger::logInfo(this,
                std::to_string(i) + ": " + std::visit([](auto& item) { return textOf(item); }, queue->waiting[i]));
    }
    Logger::logInfo(this, LOG_LINE);
}

bool AnimationsController::executeCommand(const std::vector<std::string>& words) {
    if (words.size() < 2)
        return false;
    const int effectId = std::atoi(words[1].c_str());
    const bool onLeftPlayer = words.size() > 2 && words[2] == "left";
    if (words[0] == "addLongEffect")
        addLongEffect(effectId, onLeftPlayer);
    else if (words[0] == "removeLongEffect")
        removeLongEffect(effectId, onLeftPlayer);
    else
        return false;
    return true;
}

} // namespace game::combat
