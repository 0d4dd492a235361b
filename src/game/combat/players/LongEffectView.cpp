#include "game/combat/players/LongEffectView.h"

#include "display/Tween.h"
#include "game/combat/players/LongEffectTooltip.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "proto/combat.pb.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

using display::FrameClock;
using display::TransitionFunctions;
using toolkit::TexturesManager;
using toolkit::TintImage;
using ui::BitmapTextFormats;

namespace {

/// Effects of runes have so many turns or more.
constexpr int ENDLESS_TURNS = 50;

constexpr double COUNTER_OFFSET = 10; // Beside the icon, upon its edge.

constexpr double HIDDEN_SCALE = 0.01;
constexpr double APPEAR_SECONDS = 0.2;
constexpr double COUNTER_SCALE = 2;
constexpr double COUNTER_DELAY_SECONDS = 0.1;
constexpr double COUNTER_SECONDS = 0.2;
constexpr double HIGHLIGHT_SECONDS = 0.5;
constexpr double HIGHLIGHT_AMOUNT = 0.9;

constexpr int ICON_LAYER = 3;
constexpr int COUNTER_LAYER = 4;

} // namespace

int LongEffectView::longEffectId() const {
    return _effect->long_effect_id();
}

int LongEffectView::effectId() const {
    return _effect->effect_info().effect_id();
}

void LongEffectView::initInstance() {
    _isEndless = _effect->turns_left() >= ENDLESS_TURNS;
    SmartDisplayObjectContainer::initInstance();
    setSize(SIZE, SIZE);
    TexturesManager::getInstance().addReadyCallback(_icon->texture(), {this, &LongEffectView::appear});
}

void LongEffectView::createChildren() {
    SmartDisplayObjectContainer::createChildren();
    const auto record = dic().getModifyingEffect(effectId());
    _icon = add<TintImage>(record && !record->icon().empty() ? ui::textureOfLink(record->icon()) : nullptr);
    _icon->setSize(SIZE, SIZE);
    _icon->setPivotX(SIZE / 2);
    _icon->setPivotY(SIZE / 2);
    _icon->setPosition(SIZE / 2, SIZE / 2);
    _icon->setScale(HIDDEN_SCALE);
    _icon->onLayer(ICON_LAYER);

    _counterPlate = add<ui::GameImage>("combat.count_bg");
    _counterPlate->setPosition((_isLeft ? -COUNTER_OFFSET : SIZE + COUNTER_OFFSET) - _counterPlate->width() / 2,
        (SIZE - _counterPlate->height()) / 2);
    _counterPlate->setVisible(false);
    _counterPlate->onLayer(ICON_LAYER);
    _counter = add<ui::GameTextField>(BitmapTextFormats::MEDIUM_21_GRADIENT);
    _counter->setPosition(_isLeft ? -COUNTER_OFFSET : SIZE + COUNTER_OFFSET, SIZE / 2);
    _counter->onLayer(COUNTER_LAYER);
    setTooltip<LongEffectTooltip>(LongEffectTooltipData{effectId(), _effect->turns_left(), _isEndless});
}

void LongEffectView::appear() {
    FrameClock::game().tween(_icon, APPEAR_SECONDS).scaleTo(1).onComplete({this, &LongEffectView::update});
}

void LongEffectView::update() {
    if (_isEndless)
        return;
    // One that is being read tells the new number at once.
    setTooltip<LongEffectTooltip>(LongEffectTooltipData{effectId(), _effect->turns_left(), _isEndless});
    auto& clock = FrameClock::game();
    _counterPlate->setVisible(true);
    _counter->setText(std::to_string(_effect->turns_left()));
    _counter->setScale(1);
    _counter->setPivotX(_counter->width() / 2);
    _counter->setPivotY(_counter->height() / 2);
    _counter->setScale(COUNTER_SCALE);
    clock.removeTweens(_counter.get());
    clock.tween(_counter, COUNTER_SECONDS).delay(COUNTER_DELAY_SECONDS).scaleTo(1);

    _icon->setTintAmount(HIGHLIGHT_AMOUNT);
    clock.tween(_icon, HIGHLIGHT_SECONDS, TransitionFunctions::easeIn)
        .animate([] { return HIGHLIGHT_AMOUNT; }, [this](double amount) { _icon->setTintAmount(amount); }, 0);
}

void LongEffectView::disappear() {
    FrameClock::game().removeTweens(_icon.get());
    FrameClock::game().tween(_icon, APPEAR_SECONDS).scaleTo(HIDDEN_SCALE).onComplete(whileAlive([this] {
        removeFromParent(true);
    }));
}

} // namespace game::combat
