#include "game/combat/players/LongEffectsList.h"

#include "corelib/Logger.h"
#include "display/Tween.h"
#include "game/combat/animation/AnimationsController.h"
#include "game/combat/model/CombatGameModel.h"
#include "proto/Codec.h"

namespace game::combat {

using corelib::Logger;
using display::FrameClock;

namespace {

constexpr double GAP = 6;
constexpr double TIME_FOR_UPDATE_POSITION = 0.2;
constexpr double FIRST_EFFECTS_DELAY = 0.1;

} // namespace

void LongEffectsList::initInstance() {
    SmartDisplayObjectContainer::initInstance();
    setWidth(LongEffectView::SIZE);
}

void LongEffectsList::startGame(
    const std::shared_ptr<CombatGameModel>& gameModel, const std::shared_ptr<AnimationsController>& animations) {
    _model = gameModel;
    _animations = animations;
    auto& effects = _model->lazyPlayers().player(_isLeft).longEffects();
    effects.addEventListener(LongEffectsModel::EFFECTS_ADDED, {this, &LongEffectsList::handleAdded});
    effects.addEventListener(LongEffectsModel::EFFECTS_REMOVED, {this, &LongEffectsList::handleRemoved});
    effects.addEventListener(LongEffectsModel::EFFECT_CHANGED, {this, &LongEffectsList::handleChanged});
    FrameClock::game().delayCall({this, &LongEffectsList::showFirstEffects}, FIRST_EFFECTS_DELAY);
}

void LongEffectsList::showFirstEffects() {
    for (const auto& effect : _model->lazyPlayers().player(_isLeft).longEffects().effects())
        if (!getLongEffectView(effect->long_effect_id())) // Some may have come meanwhile.
            add(effect, false);
    updatePositions();
}

void LongEffectsList::handleAdded(const platform::Event& event) {
    for (const auto& effect : *event.data<LongEffectsModel::Effects>()) {
        remove(effect->long_effect_id());
        add(effect, true);
    }
    updatePositions();
}

void LongEffectsList::handleRemoved(const platform::Event& event) {
    for (const int id : *event.data<std::vector<int>>())
        remove(id);
    updatePositions();
}

void LongEffectsList::handleChanged(const platform::Event& event) {
    const auto& effect = *event.data<Effect>();
    Logger::logInfo(this, "updateEffect()", "effect: " + proto::Codec::toText(*effect));
    if (const auto view = getLongEffectView(effect->long_effect_id()))
        view->update();
    else
        Logger::logError(this, "Not exist longEffect with id: " + std::to_string(effect->long_effect_id()));
}

void LongEffectsList::add(const Effect& effect, bool isOnTop) {
    const auto view = SmartDisplayObjectContainer::add<LongEffectView>(effect, _isLeft);
    _views.insert(isOnTop ? _views.begin() : _views.end(), view);
    _animations->addLongEffect(view->effectId(), _isLeft);
}

void LongEffectsList::remove(int longEffectId) {
    const auto view = getLongEffectView(longEffectId);
    if (!view)
        return;
    std::erase(_views, view);
    _animations->removeLongEffect(view->effectId(), _isLeft);
    view->disappear();
}

void LongEffectsList::updatePositions() {
    double y = 0;
    for (const auto& view : _views) {
        FrameClock::game().removeTweens(view.get());
        FrameClock::game().tween(view, TIME_FOR_UPDATE_POSITION).moveTo(0, y);
        y += LongEffectView::SIZE + GAP;
    }
}

std::shared_ptr<LongEffectView> LongEffectsList::getLongEffectView(int longEffectId) const {
    for (const auto& view : _views)
        if (view->longEffectId() == longEffectId)
            return view;
    return nullptr;
}

std::shared_ptr<LongEffectView> LongEffectsList::getLongEffectByPosition(int position) const {
    return position >= 1 && position <= int(_views.size()) ? _views[size_t(position - 1)] : nullptr;
}

} // namespace game::combat
