#include "game/combat/players/PlayerView.h"

#include "display/Tween.h"
#include "game/combat/animation/AnimationsController.h"
#include "game/combat/animation/CombatActionManager.h"
#include "game/combat/model/CombatGameModel.h"

namespace game::combat {

using display::FrameClock;
using toolkit::Anchor;

namespace {

constexpr double AVATAR_Y = 654;
constexpr double CENTER_ABOVE_FEET = 270;
constexpr double TOP_ABOVE_FEET = 430;
constexpr double STATS_Y = 670;
constexpr double RUNES_Y = 150;
constexpr double EFFECTS_Y = 196;
/// From the line on which he stands to the field.
constexpr double ROOM_BESIDE = 165;
constexpr double HEADER_INWARD = 20; ///< Twice its way: on narrow screens there are buttons beside it.

constexpr int AVATAR_LAYER = -2;

constexpr double APPEAR_SECONDS = 0.8;
constexpr double DISAPPEAR_SECONDS = 0.6;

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

void PlayerView::initInstance() {
    SimpleGroup::initInstance();
    setWidth(0);
}

void PlayerView::createChildren() {
    SimpleGroup::createChildren();
    fillHeight();

    _avatar = add<PlayerAvatar>();
    _avatar->place(Anchor::TOP, {.top = AVATAR_Y}).onLayer(AVATAR_LAYER);
    _petView = add<PetView>(); // In front of its master, who is so much larger.
    _petView->place(Anchor::TOP, {.top = AVATAR_Y}).onLayer(AVATAR_LAYER);
    _petView->setVisible(false);
    for (display::DisplayObject* figure :
        {static_cast<display::DisplayObject*>(_avatar.get()), static_cast<display::DisplayObject*>(_petView.get())})
        figure->setScaleX(_isLeft ? 1 : -1);
}

template <class T, class... Args>
std::shared_ptr<T> PlayerView::addFading(Args&&... args) {
    const auto view = add<T>(std::forward<Args>(args)...);
    view->setAlpha(0);
    FrameClock::game().tween(view, APPEAR_SECONDS).fadeTo(1);
    return view;
}

void PlayerView::startGame(
    const std::shared_ptr<CombatGameModel>& gameModel, const std::shared_ptr<AnimationsController>& animations) {
    _model = gameModel;
    _animations = animations;
    auto& player = _model->lazyPlayers().player(_isLeft);
    player.addEventListener(BasePlayerModel::USER_SKILLS_CHANGED, {this, &PlayerView::reactToSkills});
    _animations->addEventListener(
        AnimationsController::EVENT_SPELL_ANIMATION_BEGIN, {this, &PlayerView::handleSpellBegin});
    _lastHealth = player.getUserSkillValue(CombatSkills::HEALTH);

    const auto besideField = [this](double y) {
        return _isLeft ? toolkit::Gaps{.right = -ROOM_BESIDE, .top = y} : toolkit::Gaps{.left = -ROOM_BESIDE, .top = y};
    };
    _header = addFading<PlayerHeaderView>(_isLeft);
    _header->place(Anchor::TOP, _isLeft ? toolkit::Gaps{.left = HEADER_INWARD} : toolkit::Gaps{.right = HEADER_INWARD});
    _runesList = addFading<PlayerRunesList>();
    _runesList->place(_isLeft ? Anchor::TOP_RIGHT : Anchor::TOP_LEFT, besideField(RUNES_Y));
    _longEffectsList = addFading<LongEffectsList>(_isLeft);
    _longEffectsList->place(_isLeft ? Anchor::TOP_RIGHT : Anchor::TOP_LEFT, besideField(EFFECTS_Y));
    _statsView = addFading<PlayerStatsView>(_isLeft);
    _statsView->place(Anchor::TOP, {.top = STATS_Y});

    _header->startGame(_model);
    _statsView->startGame(_model);
    _runesList->startGame(player.runes());
    _runesList->setVisible(_runesList->hasRunes());
    _longEffectsList->startGame(_model, _animations);
    _avatar->setAvatar(player.userInfo().avatar_id());
    reactToSkills();
}

void PlayerView::reactToSkills() {
    const auto& player = _model->lazyPlayers().player(_isLeft);
    const int health = player.getUserSkillValue(CombatSkills::HEALTH);
    if (health < std::exchange(_lastHealth, health))
        _avatar->playDamageAnimation();
    showCondition(
        player.getUserSkillValue(CombatSkills::PARALYSIS) > 0, _isParalyzed, CombatActionManager::PLAYER_PARALYSIS);
    showCondition(player.getUserSkillValue(CombatSkills::STUN) > 0, _isStunned, CombatActionManager::PLAYER_STUN);
}

void PlayerView::showCondition(bool isOn, bool& isShown, const char* action) {
    if (std::exchange(isShown, isOn) == isOn)
        return;
    if (isOn)
        _animations->showActionsOnPlayer(action, _isLeft);
    else
        _animations->hideActionOnPlayer(action, _isLeft);
}

void PlayerView::handleSpellBegin(const platform::Event& event) {
    if (*event.data<bool>() == _isLeft)
        _avatar->playCastAnimation();
}

void PlayerView::endGame(bool disappearAvatar, platform::Callback<void()> disappearCompleteHandler) {
    setTouchable(false);
    for (const std::shared_ptr<toolkit::SmartDisplayObjectContainer>& view :
        {std::static_pointer_cast<toolkit::SmartDisplayObjectContainer>(_header),
            std::static_pointer_cast<toolkit::SmartDisplayObjectContainer>(_runesList),
            std::static_pointer_cast<toolkit::SmartDisplayObjectContainer>(_longEffectsList),
            std::static_pointer_cast<toolkit::SmartDisplayObjectContainer>(_statsView)})
        if (view) {
            FrameClock::game().removeTweens(view.get());
            FrameClock::game()
                .tween(view, DISAPPEAR_SECONDS)
                .fadeTo(0)
                .onComplete(view->whileAlive([object = view.get()] { object->removeFromParent(true); }));
        }
    if (disappearAvatar)
        _avatar->disappearAvatar(std::move(disappearCompleteHandler));
}

std::shared_ptr<toolkit::SmartDisplayObjectContainer> PlayerView::getViewByUserSkill(int skillId) const {
    if (!_header)
        return nullptr;
    const auto view = _header->getViewByUserSkill(skillId);
    return view ? view : _statsView->getViewByUserSkill(skillId);
}

} // namespace game::combat
