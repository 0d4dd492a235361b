#include "game/combat/players/PlayerView.h"

namespace game::combat {

using toolkit::Anchor;

namespace {

constexpr double AVATAR_Y = 654;
constexpr double CENTER_ABOVE_FEET = 270;
constexpr double TOP_ABOVE_FEET = 430;

} // namespace

display::Point PlayerView::avatarPoint() const {
    return {0, AVATAR_Y};
}
display::Point PlayerView::centerPoint() const {
    return {0, AVATAR_Y - CENTER_ABOVE_FEET};
}
display::Point PlayerView::topPoint() const {
    return {0, AVATAR_Y - TOP_ABOVE_FEET};
}

void PlayerView::createChildren() {
    SimpleGroup::createChildren();
    setWidth(0);
    fillHeight();
    setHAlign(toolkit::HorizontalAlign::CENTER);
    _avatar = add<PlayerAvatar>();
    _avatar->place(Anchor::TOP, {.top = AVATAR_Y}).onLayer(-2);
    _avatar->setScaleX(_isLeft ? 1 : -1);
    _petView = add<PetView>();
    _petView->place(Anchor::TOP, {.top = AVATAR_Y}).onLayer(-2);
    _petView->setScaleX(_isLeft ? 1 : -1);
    _petView->setVisible(false);
}

void PlayerView::startGame(const std::shared_ptr<CombatGameModel>&, const std::shared_ptr<AnimationsController>&) {
    _header = add<PlayerHeaderView>(_isLeft);
    _runesList = add<PlayerRunesList>();
    _longEffectsList = add<LongEffectsList>(_isLeft);
}

void PlayerView::endGame(bool disappearAvatar, platform::Callback<void()> disappearCompleteHandler) {
    if (disappearAvatar)
        _avatar->disappearAvatar(std::move(disappearCompleteHandler));
}

std::shared_ptr<toolkit::SmartDisplayObjectContainer> PlayerView::getViewByUserSkill(int skillId) const {
    return _header ? _header->getViewByUserSkill(skillId) : nullptr;
}

} // namespace game::combat
