#include "game/combat/animation/SpellAnimationSimple.h"

#include "display/Tween.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/ui/GameImage.h"
#include "platform/Numbers.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"

namespace game::combat {

using display::FrameClock;
using display::TransitionFunctions;
using platform::toInt;

namespace {

constexpr double HEIGHT_ABOVE_FEET = 250;
constexpr double FADE_SECONDS = 0.2;
constexpr double SHOW_SECONDS = 1.2;

} // namespace

std::string SpellAnimationSimple::pictureLink() const {
    const auto spell = dic().getSpell(_spellKey.spell_id());
    if (spell && !spell->combat_animation_picture().empty())
        return spell->combat_animation_picture();
    if (const auto item = dic().getItemArtikul(_spellKey.artikul_id()))
        return item->picture();
    return spell ? spell->small_icon() : std::string();
}

void SpellAnimationSimple::createChildren() {
    CombatAnimation::createChildren();
    _image = add<toolkit::SmartImage>(ui::textureOfLink(pictureLink()));
    _image->setPivotX(toInt(_image->width() / 2));
    _image->setPivotY(toInt(_image->height() / 2));
    _image->setPosition(0, -HEIGHT_ABOVE_FEET);
    _image->setAlpha(0);
}

void SpellAnimationSimple::show() {
    auto& clock = FrameClock::game();
    clock.tween(_image, FADE_SECONDS, TransitionFunctions::easeIn).fadeTo(1);
    clock.tween(_image, FADE_SECONDS).delay(SHOW_SECONDS).fadeTo(0).onComplete({this, &SpellAnimationSimple::complete});
}

} // namespace game::combat
