#include "game/combat/players/PetView.h"

#include "display/FrameClock.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

using display::FrameClock;

namespace {

constexpr double FOLLOW_SECONDS = 0.5;
constexpr double HIT_MARGIN = 5;

} // namespace

void PetView::initInstance() {
    BaseSpellView::initInstance();
    setSize(0, 0);
    setHitArea({});
}

void PetView::showView() {
    const auto& link = spellModel()->spellDic()->combat_animation_picture();
    if (link.empty())
        return;
    _animation = add<PetAnimation>(link, true);
    _animation->setActive(isActiveState());
    _animation->show();
    FrameClock::game().repeatCall({this, &PetView::updateHitArea}, FOLLOW_SECONDS);
}

void PetView::handleSpellChanged() {
    BaseSpellView::handleSpellChanged();
    if (_animation)
        _animation->setActive(isActiveState());
}

void PetView::updateHitArea() {
    const auto bounds = _animation->getAnimationBounds();
    if (!bounds.isEmpty())
        setHitArea({bounds.x - HIT_MARGIN, bounds.y - HIT_MARGIN, bounds.width + 2 * HIT_MARGIN,
            bounds.height + 2 * HIT_MARGIN});
}

} // namespace game::combat
