#include "game/combat/animation/EffectAnimationSimple.h"

#include "display/Image.h"
#include "display/Tween.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "game/ui/text/GameTextField.h"
#include "proto/combat.pb.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

using display::FrameClock;
using EffectType = proto::combat::effectApplied::EffectType;
using ui::BitmapTextFormats;

namespace {

constexpr double HEIGHT_ABOVE_FEET = 250;
constexpr double TITLE_MARGIN = 10;

constexpr double APPEAR_DURATION = 0.2;
constexpr double HIDE_DELAY = 2;
constexpr double HIDE_DURATION = 0.2;

} // namespace

void EffectAnimationSimple::createChildren() {
    CombatAnimation::createChildren();
    std::string title = "- unknown effect -";
    std::string picture;
    const auto tellOf = [&](const auto& effect) {
        if (effect)
            title = effect->title(), picture = effect->combat_animation_picture();
    };
    if (_effectType == EffectType::MODIFYING_EFFECT)
        tellOf(dic().getModifyingEffect(_effectId));
    else if (_effectType == EffectType::FIELD_EFFECT)
        tellOf(dic().getFieldEffect(_effectId));
    if (picture.empty())
        addTitle(title);
    else
        _sign = add<toolkit::SmartImage>(ui::textureOfLink(picture));

    _sign->setPivotX(_sign->width() / 2);
    _sign->setPivotY(_sign->height() / 2);
    _sign->setPosition(0, -HEIGHT_ABOVE_FEET);
    _sign->setAlpha(0);
}

void EffectAnimationSimple::addTitle(const std::string& title) {
    const auto text = platform::create<ui::GameTextField>(BitmapTextFormats::MEDIUM_21_WHITE);
    text->setColor(0);
    text->setText(title);
    text->setPosition(TITLE_MARGIN, TITLE_MARGIN);
    const auto label = add<display::Sprite>();
    label->add<display::Quad>(text->width() + 2 * TITLE_MARGIN, text->height() + 2 * TITLE_MARGIN);
    label->addChild(text);
    _sign = label;
}

void EffectAnimationSimple::show() {
    auto& clock = FrameClock::game();
    clock.tween(_sign, APPEAR_DURATION, display::TransitionFunctions::easeIn).fadeTo(1);
    clock.tween(_sign, HIDE_DURATION).delay(HIDE_DELAY).fadeTo(0).onComplete({this, &EffectAnimationSimple::complete});
}

} // namespace game::combat
