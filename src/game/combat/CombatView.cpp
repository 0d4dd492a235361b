#include "game/combat/CombatView.h"

#include "corelib/Logger.h"
#include "game/audio/SoundsManager.h"
#include "game/combat/CombatResources.h"
#include "game/combat/animation/CombatActionManager.h"
#include "game/combat/animation/CombatCoin3D.h"
#include "game/combat/animation/ManaTeaserController.h"
#include "game/combat/field/CombatProjectilesHelper.h"
#include "game/combat/model/Combat.h"
#include "game/combat/speech/CombatEmotionsOpponent.h"
#include "game/combat/speech/CombatEmotionsPlayer.h"
#include "game/combat/tutorial/CombatPveTutorialView.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/main.pb.h"

#include <algorithm>
#include <cmath>

namespace game::combat {

using corelib::Logger;
using display::FrameClock;
using display::Point;
using EffectType = proto::combat::effectApplied::EffectType;
using toolkit::Anchor;

namespace {

constexpr double COIN_DELAY = 1.5;
constexpr double COIN_SECONDS = 2.5;
constexpr double LONG_EFFECT_PROJECTILES_SECONDS = 1;
constexpr double CHANGES_DELAY = 0.1;
constexpr int SPELL_SLOTS = 5;

} // namespace

// --- What one sees ---

void CombatView::createChildren() {
    SimpleGroup::createChildren();
    setOriginalSize(WIDTH, HEIGHT);
    setHAlign(toolkit::HorizontalAlign::CENTER);

    _playersView = add<PlayersView>();
    _stateTimer = add<CombatStateTimer>();
    _stateIndicator = add<CombatStateIndicator>();

    // Touches go through all that happens above the field.
    const auto addLayer = [this](const auto& layer) {
        layer->fill();
        layer->setTouchable(false);
        addChild(layer);
        return layer;
    };
    _animationsContainer = addLayer(platform::create<SmartDisplayObjectContainer>());
    _speechBubbleContainer = addLayer(platform::create<SpeechBubbleContainer>());
    _scriptTextContainer = addLayer(platform::create<ScriptTextContainer>());
    _emotionsContainer = addLayer(platform::create<EmotionsContainer>());
    PointMessagesLayer::shareRoom(_speechBubbleContainer, _emotionsContainer);
}

void CombatView::addGameViews() {
    const auto addBelowIndicator = [this](const auto& view) {
        addChildAt(view, childIndex(*_stateIndicator));
        return view;
    };
    _fieldView = addBelowIndicator(platform::create<CombatField>());
    _fieldView->place(Anchor::CENTER);
    _spellsView = addBelowIndicator(platform::create<SpellsView>());
    _spellsView->place(Anchor::BOTTOM);
    _spellsView->setPets(_playersView->leftPlayer()->petView(), _playersView->rightPlayer()->petView());

    if (!_model->isPveCombat()) {
        _emotionsButtonsContainer = add<toolkit::SimpleGroup>();
        _emotionsButtonsContainer->fillWidth().place(Anchor::BOTTOM);
        const auto emotions = _emotionsButtonsContainer->add<CombatEmotionsPlayer>(
            CombatEmotionsList::Sent{this, &CombatView::expressEmotion});
        emotions->place(Anchor::BOTTOM_LEFT);
        emotions->addEventListener(
            CombatEmotionsPlayer::LIST_OPENED, {this, &CombatView::deselectSpell}); // Its window lies above them.
        _emotionsButtonsContainer
            ->add<CombatEmotionsOpponent>(platform::Callback<void(bool)>{this, &CombatView::setOpponentMuted})
            ->place(Anchor::BOTTOM_RIGHT);
    }
    _hintPointer = add<HintPointerSwipe>();
    _hintPointer->place(Anchor::TOP_LEFT);
    _combatHintContainer = add<CombatHintContainer>();
    _combatHintContainer->place(Anchor::CENTER);
    setChildIndex(*_scriptTextContainer, childCount() - 1); // What a blow has done is seen over a spell's window too.
    if (_model->isPveCombat()) {
        _combatPveTutorial =
            add<CombatPveTutorialView>(std::static_pointer_cast<CombatView>(shared_from_this()), _model->pveCombatId());
        _combatPveTutorial->center();
    }
}

void CombatView::initInstance() {
    SimpleGroup::initInstance();
    _animationsController = platform::create<AnimationsController>();
    _animationsController->init(_animationsContainer);
    _stateTimer->addEventListener(CombatStateTimer::LITTLE_TIME_LEFT, {this, &CombatView::showHint});

    const auto combat = Combat::getCurrent();
    _controller = combat->controller();
    combat->setView(std::static_pointer_cast<CombatView>(shared_from_this()));
    Combat::getState().addEventListener(CombatState::CHANGE, {this, &CombatView::handleCombatState});
    handleCombatState();
}

void CombatView::destroy() {
    if (_combatPveTutorial)
        _combatPveTutorial->closeHints();
    destroyAnimations();
    if (_spellSelection)
        _spellSelection->dispose();
    if (_fieldTemplates)
        _fieldTemplates->dispose();
    SimpleGroup::destroy();
    CombatActionManager::destroyViews();
    ManaTeaserController::destroyInstance();
}

// --- The way into the game ---

void CombatView::handleCombatState() {
    if (Combat::isInGame() && !_model)
        enterGame();
}

void CombatView::enterGame() {
    _model = Combat::getCurrent()->model();
    _stateIndicator->hide();
    _stateTimer->hide();
    if (!_model->arePlayersReady()) // The opponent may be long in coming.
        _stateTimer->setInactiveState();
    addGameViews();
    _fieldTemplates = platform::create<FieldTemplatesManager>(_fieldView);
    _spellSelection = platform::create<SpellSelection>(
        _controller->requester(), _spellsView, _combatHintContainer, _fieldTemplates, _fieldView);
    _fieldView->addEventListener(CombatField::EVENT_TOUCHED_ON_ENEMY_TURN, {this, &CombatView::highlightTurn});
    _spellsView->addEventListener(display::TouchEvent::TOUCH, whileAlive([this](display::TouchEvent& event) {
        if (event.touch().phase == display::TouchPhase::BEGAN)
            highlightTurn();
    }));
    _spellsView->startGame(_model);
    _playersView->startGame(_model, _animationsController);

    updateSize();
    setPoints();
    if (!isReadyToShow()) // Pictures still to come may change the layout.
        addEventListener(EVENT_READY, {this, &CombatView::setPoints});

    if (_model->arePlayersReady())
        showField();
    _controller->handleViewEntered();
}

/// Each in the place that its view has now.
void CombatView::setPoints() {
    if (!_animationsController)
        return;
    updateSize();
    const auto set = [this](const std::string& name, const DisplayObject& view, Point point) {
        const Point place = view.matrixTo(this).apply(point);
        CombatPoints::setPointByName(name, {std::trunc(place.x), std::trunc(place.y)});
    };
    const auto setTop = [&](const std::string& name, const DisplayObject& view) {
        set(name, view, {std::trunc(view.width() / 2), 0});
    };
    setTop(CombatPoints::SPELLS, *_spellsView->spellsGroup());
    for (int i = 1; i <= SPELL_SLOTS; ++i)
        if (const auto view = _spellsView->getSpellView(i))
            setTop("spell" + std::to_string(i), *view);
    set(CombatPoints::FIELD, *_fieldView, {CombatField::SIZE / 2.0, CombatField::SIZE / 2.0});

    const auto setPlayer = [&](const PlayerView& player, const char* bottom, const char* center, const char* top,
                               const char* shieldName) {
        set(bottom, player, player.avatarPoint());
        set(center, player, player.centerPoint());
        set(top, player, player.topPoint());
        const auto& shield = *player.header()->shieldView();
        set(shieldName, shield, {std::trunc(shield.width() / 2), shield.height()});
    };
    setPlayer(*_playersView->leftPlayer(), CombatPoints::LEFT_PLAYER_BOTTOM, CombatPoints::LEFT_PLAYER_CENTER,
        CombatPoints::LEFT_PLAYER_TOP, CombatPoints::LEFT_PLAYER_SHIELD);
    setPlayer(*_playersView->rightPlayer(), CombatPoints::RIGHT_PLAYER_BOTTOM, CombatPoints::RIGHT_PLAYER_CENTER,
        CombatPoints::RIGHT_PLAYER_TOP, CombatPoints::RIGHT_PLAYER_SHIELD);
    _animationsController->debugPoints();
}

void CombatView::showField() {
    if (_fieldView->started())
        return;
    _fieldView->startGame(_model->field(), _model->lazyPlayers().leftPlayer(), _animationsController, _hintPointer,
        {this, &CombatView::handleSwap});
    audio::SoundsManager::getInstance().playSoundEffect("battle_starthong");
}

void CombatView::handleSwap(Position moved, Position other) {
    _controller->requester()->swap(moved, other, {_fieldView.get(), &CombatField::returnSwap});
}

void CombatView::expressEmotion(int emotionId) {
    _controller->requester()->expressEmotion(emotionId);
    showEmotion(true, emotionId);
}

void CombatView::showHint() {
    if (_fieldView && !(_combatPveTutorial && _combatPveTutorial->isShowingHint()))
        _fieldView->showHint();
}

/// The player touches what isn't his now.
void CombatView::highlightTurn() {
    if (!_controller->isLeftPlayerTurn())
        _stateIndicator->highlightCurrentState();
}

void CombatView::deselectSpell() {
    if (_spellSelection)
        _spellSelection->deselect();
}

// --- As soon as the server says so ---

void CombatView::reactToPhase(bool isLeftPlayerTurn, int phaseId) {
    _stateTimer->setInactiveState();
    if (!isLeftPlayerTurn || phaseId != proto::combat::CombatPhase::CPH_USER_ACTION)
        setActionsAllowed(false);
}

void CombatView::clearExcitation() {
    if (_fieldView)
        _fieldView->cells().clearExcitation();
}

void CombatView::showEmotion(bool isLeftPlayer, int emotionId) {
    if (isLeftPlayer || !_isOpponentMuted)
        _emotionsContainer->add(isLeftPlayer, emotionId);
}

// --- What the player may do ---

void CombatView::applyPhase(const PhaseData& phase) {
    if (!_model || !_model->arePlayersReady())
        return;
    showField(); // It may be the first thing that we hear of the duel's beginning.
    if (phase.isActivePhase())
        _stateTimer->setActiveState(phase.isLeftPlayerTurn, phase.timeData);
    else
        _stateTimer->setInactiveState();
    _stateIndicator->changeState(
        phase.isLeftPlayerTurn ? CombatStateIndicator::LEFT_PLAYER_TURN : CombatStateIndicator::RIGHT_PLAYER_TURN);
    setActionsAllowed(phase.isUserActionPhase());
    if (_combatPveTutorial && phase.isUserActionPhase())
        _combatPveTutorial->processTurn(phase.turnNumber);
    else if (_combatPveTutorial && !phase.isLeftPlayerTurn)
        _combatPveTutorial->closeHints(); // He let his turn pass, and wants to see what the opponent does.
}

void CombatView::setActionsAllowed(bool areAllowed) {
    if (!_fieldView)
        return;
    _fieldView->setActive(areAllowed);
    _spellsView->setActive(areAllowed);
    _combatHintContainer->setActionsAllowed(areAllowed);
    _spellSelection->setActionsAllowed(areAllowed && _model->arePlayersReady());
}

// --- One after another ---

void CombatView::showCombatStart(int turnOwnerUserId, PlaybackStep step) {
    Logger::logInfo(this, "showCombatStart()", "turnOwnerUserId:" + std::to_string(turnOwnerUserId));
    if (!_fieldView)
        return;
    showField();
    const auto tossCoin = [this, isFirstSide = isLeftPlayer(turnOwnerUserId)] {
        const auto coin = platform::create<CombatCoin3D>();
        _coin = coin;
        coin->open();
        coin->playRotateToSide(isFirstSide, {coin.get(), [coin = coin.get()] { coin->close(); }});
    };
    _startSteps = {FrameClock::game().delayCall({this, tossCoin}, COIN_DELAY),
        FrameClock::game().delayCall({this, [step] { step.complete(); }}, COIN_DELAY + COIN_SECONDS)};
}

void CombatView::showOpponentSwap(Position moved, Position other) {
    if (_fieldView)
        _fieldView->addFieldAction(FieldSwap{moved, other, false});
}

void CombatView::showFieldChanges(int, std::shared_ptr<const proto::combat::FieldChanges> changes,
    std::vector<PlaybackStep> popSteps, PlaybackStep step) {
    if (_fieldView)
        _fieldView->showFieldChanges(std::move(changes), popSteps, std::move(step));
}

void CombatView::showSpell(int actorUserId, const proto::combat::SpellKey& spellKey, PlaybackStep step) {
    const auto spell = dic().getSpell(spellKey.spell_id());
    if (!_animationsController || !spell || spell->type_id() == proto::main::SpellType::ST_PASSIVE ||
        (spell->animation().empty() && CombatResources::getInstance().areEffectAnimationsInSpell(spellKey)))
        return; // Nothing to be seen, or its effects tell of it.
    const auto data = std::make_shared<AnimationSpellData>(step.source(),
        AnimationSpellData::CompleteCallback{this, [step](const AnimationSpellData&) { step.complete(); }});
    data->addSourceStep("showSpell");
    data->spellKey = spellKey;
    data->showOnLeftPlayer = isLeftPlayer(actorUserId) == spell->show_on_caster();
    _animationsController->showSpell(data);
}

void CombatView::showEffectApplied(int actorUserId, std::shared_ptr<const proto::combat::EffectApplied> effect,
    bool bySpellCast, std::optional<Position> position, PlaybackStep step) {
    if (!_animationsController)
        return;
    const auto addsLongEffects = [](const auto& changes) { return !changes.added_long_effects().empty(); };
    if (effect->effect_type() == EffectType::MODIFYING_EFFECT &&
        (std::ranges::any_of(effect->user_changes(), addsLongEffects) ||
            !CombatProjectilesHelper::hasSystemForPlayerChanges(effect->user_changes())))
        return; // Its sign appears, or nothing is to be seen of it.

    const auto data = std::make_shared<AnimationEffectData>(
        step.source(), AnimationEffectData::CompleteCallback{
                           this, [this, step](const AnimationEffectData& shown, Point) { finishEffect(shown, step); }});
    data->addSourceStep("showEffectApplied");
    data->showOnLeftPlayer = isLeftPlayer(actorUserId);
    data->effectApplied = *effect;
    data->bySpellCast = bySpellCast;
    if (const auto field = dic().getFieldEffect(effect->effect_id()); field && !field->field_template().empty())
        data->position = position;
    _animationsController->showEffect(data);
}

void CombatView::showTriggeredEffect(std::shared_ptr<const proto::combat::TriggeredEffect> effect) {
    if (!_animationsController)
        return;
    const auto data = std::make_shared<AnimationEffectData>(
        "showTriggeredEffect", AnimationEffectData::CompleteCallback{
                                   this, [this](const AnimationEffectData& shown, Point) { releaseMessages(shown); }});
    data->showOnLeftPlayer = isLeftPlayer(int(effect->user_id()));
    data->effectApplied.set_effect_type(EffectType::MODIFYING_EFFECT);
    data->effectApplied.set_effect_id(int(effect->effect_id()));
    _animationsController->showEffect(data);
}

/// What an effect has changed comes to the players when it has been seen, and has flown there if it came from a sign.
void CombatView::finishEffect(const AnimationEffectData& data, const PlaybackStep& step) {
    releaseMessages(data);
    const auto& effect = data.effectApplied;
    const auto& player = *(data.showOnLeftPlayer ? _playersView->leftPlayer() : _playersView->rightPlayer());
    double delay = CHANGES_DELAY;
    if (effect.long_effect_id() != 0) {
        std::optional<Point> from;
        if (const auto rune = player.runesList()->getRuneForEffect(effect.effect_id()))
            from = rune->emittingGlobalPosition();
        else if (const auto sign = player.longEffectsList()->getLongEffectView(effect.long_effect_id()))
            from = sign->emittingGlobalPosition();
        if (from) {
            CombatProjectilesHelper::processLongEffect(*from, effect.user_changes());
            delay += LONG_EFFECT_PROJECTILES_SECONDS;
        }
    }
    FrameClock::game().delayCall({this, [step] { step.complete(); }}, delay);
}

void CombatView::showDelayedSpell(int actorUserId, int spellId, int delayedSpellId) {
    if (_animationsController)
        _animationsController->addDelayedSpell(spellId, delayedSpellId, isLeftPlayer(actorUserId));
}

void CombatView::hideDelayedSpell(int actorUserId, int delayedSpellId) {
    if (_animationsController)
        _animationsController->removeDelayedSpell(delayedSpellId, isLeftPlayer(actorUserId));
}

void CombatView::showCombatMessage(std::shared_ptr<const CombatMessageData> message) {
    if (!message)
        return;
    Logger::logInfo(this, "showCombatMessage()", "waitEffectId: " + std::to_string(message->waitEffectId));
    if (message->waitEffectId)
        _messagesWaitingForCompletedEffects[message->waitEffectId].push_back(message);
    else
        addMessage(message);
}

void CombatView::releaseMessages(const AnimationEffectData& shown) {
    const auto waiting = _messagesWaitingForCompletedEffects.extract(shown.effectApplied.effect_id());
    if (!waiting.empty())
        for (const auto& message : waiting.mapped())
            addMessage(message);
}

void CombatView::addMessage(const std::shared_ptr<const CombatMessageData>& message) {
    if (!_animationsController)
        return;
    if (message->view == CombatMessageData::View::DELTA)
        _scriptTextContainer->add(message);
    else
        _speechBubbleContainer->add(message);
}

// --- The end ---

void CombatView::endGame(bool isOpponentDead, PlaybackStep step) {
    if (!_fieldView)
        return;
    if (_combatPveTutorial)
        _combatPveTutorial->closeHints();
    destroyAnimations();
    deselectSpell();
    ManaTeaserController::getInstance().finish();
    _stateIndicator->hide();
    _stateTimer->hide();
    _fieldView->endGame();
    _spellsView->endGame();
    _emotionsContainer->clear(!isOpponentDead);
    _playersView->endGame(isOpponentDead, {this, [step] { step.complete(); }});
    if (_emotionsButtonsContainer)
        _emotionsButtonsContainer->removeFromParent(true);
}

void CombatView::destroyAnimations() {
    if (const auto animations = std::exchange(_animationsController, nullptr)) {
        animations->dispose();
        _speechBubbleContainer->removeFromParent(true);
        _scriptTextContainer->removeFromParent(true);
    }
}

// --- When the picture has fallen behind ---

void CombatView::skipPlayback() {
    _messagesWaitingForCompletedEffects.clear(); // Nobody will see those effects.
    for (auto& step : std::exchange(_startSteps, {}))
        step.stop();
    if (const auto coin = _coin.lock())
        coin->close();
    if (_fieldView)
        _fieldView->skipPlayback();
}

void CombatView::settleField(const FieldModel& field) {
    if (_fieldView)
        _fieldView->settle(field);
}

} // namespace game::combat
