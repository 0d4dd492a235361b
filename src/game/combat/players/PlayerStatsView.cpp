#include "game/combat/players/PlayerStatsView.h"

#include "game/combat/field/CombatProjectilesHelper.h"
#include "game/combat/model/CombatGameModel.h"
#include "game/combat/model/LockableCombatContent.h"

namespace game::combat {

using toolkit::HorizontalAlign;

namespace {

constexpr double GAP = 8;
constexpr double WIDTH = 310;

struct Stat {
    CombatSkillTooltipData about;
    int lockableContent;
};

constexpr Stat STATS[] = {
    {CombatSkillTooltip::ATTACK, LockableCombatContent::SKILL_ATTACK},
    {CombatSkillTooltip::HEALING, LockableCombatContent::SKILL_HEALING},
    {CombatSkillTooltip::WILL, LockableCombatContent::SKILL_WILL},
};

} // namespace

PlayerStatsView::PlayerStatsView(bool leftPlayerAlign) : HorizontalGroup(GAP), _isLeft(leftPlayerAlign) {}

void PlayerStatsView::initInstance() {
    HorizontalGroup::initInstance();
    setWidth(WIDTH);
}

void PlayerStatsView::createChildren() {
    HorizontalGroup::createChildren();
    setHAlign(_isLeft ? HorizontalAlign::RIGHT : HorizontalAlign::LEFT);
    for (const auto& stat : STATS)
        _statViews.push_back(add<PlayerStatValueView>(stat.about));
}

void PlayerStatsView::destroy() {
    for (const auto& view : _statViews)
        CombatProjectilesHelper::unregisterCollector(_isLeft, view->skillId());
    HorizontalGroup::destroy();
}

void PlayerStatsView::startGame(const std::shared_ptr<CombatGameModel>& gameModel) {
    _model = gameModel;
    for (size_t i = 0; i < _statViews.size(); i++) {
        const auto& view = _statViews[i];
        view->setVisible(!_model->isContentLocked(STATS[i].lockableContent));
        if (view->visible())
            CombatProjectilesHelper::registerCollector(_isLeft, view->skillId(), view.get());
    }
    _model->lazyPlayers().player(_isLeft).addEventListener(
        BasePlayerModel::USER_SKILLS_CHANGED, {this, &PlayerStatsView::showValues});
    showValues();
}

void PlayerStatsView::showValues() {
    const auto& player = _model->lazyPlayers().player(_isLeft);
    for (const auto& view : _statViews)
        view->showValue(player.getUserSkillValue(view->skillId()));
}

std::shared_ptr<PlayerStatValueView> PlayerStatsView::getViewByUserSkill(int skillId) const {
    for (const auto& view : _statViews)
        if (view->skillId() == skillId)
            return view;
    return nullptr;
}

} // namespace game::combat
