#include "game/combat/players/SplashesBar.h"

#include "game/combat/players/CombatSkillTooltip.h"

namespace game::combat {

namespace {

constexpr double GAP = 4;
constexpr const char* CHARGE = "combat.player.charge_filled_icon";
constexpr double FREE_ALPHA = 0.25;

} // namespace

SplashesBar::SplashesBar(bool fromLeftToRight) : HorizontalGroup(GAP), _isFromLeft(fromLeftToRight) {}

void SplashesBar::initInstance() {
    HorizontalGroup::initInstance();
    setTooltip<CombatSkillTooltip>(CombatSkillTooltip::SPLASHES);
}

void SplashesBar::showValue(int value, int maximum) {
    _value = value;
    addOrRemoveItems([] { return platform::create<ui::GameImage>(CHARGE); }, std::max(maximum, 0));
    for (int i = 0; i < childCount(); i++)
        childAt(_isFromLeft ? i : childCount() - 1 - i)->setAlpha(i < value ? 1 : FREE_ALPHA);
}

display::Point SplashesBar::collectingGlobalPosition() const {
    if (childCount() == 0)
        return localToGlobal({0, height() / 2});
    const auto& next = slot(std::clamp(_value, 0, childCount() - 1));
    return localToGlobal({next.x() + next.width() / 2, height() / 2});
}

} // namespace game::combat
