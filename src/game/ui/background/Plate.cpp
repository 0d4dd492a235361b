#include "game/ui/background/Plate.h"

#include "game/animation/AnimationContainer.h"
#include "game/ui/GameImage.h"
#include "toolkit/component/ScaleImage.h"

namespace game::ui {

namespace {

constexpr double RIM = 14;

} // namespace

void addPlate(toolkit::Group& group) {
    group.add<toolkit::ScaleImage>(textureOf("round_bg.big"))->fill().center().margin().setTo(-RIM);
}

void addBar(toolkit::Group& group) {
    group.add<toolkit::ScaleImage>(textureOf("round_bg.big"))->fill().center().margin().setTo(-RIM, -RIM, 0, 0);
}

void addShade(toolkit::Group& group) {
    group.add<toolkit::ScaleImage>(textureOf("rating.shade"))->fill();
}

void addDusk(toolkit::Group& group) {
    const auto dusk = group.add<GameImage>("avatar_info.dusk");
    dusk->setFlipVertically(true);
    dusk->fillWidth().place(toolkit::Anchor::TOP);
}

toolkit::SmartDisplayObjectContainer& addLight(toolkit::Group& group, double strength) {
    const auto light = group.add<animation::AnimationContainer>("avatar_info.light");
    light->setTouchable(false);
    light->setAlpha(strength);
    light->center();
    light->play({.isLooped = true});
    return *light;
}

} // namespace game::ui
