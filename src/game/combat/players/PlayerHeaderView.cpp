#include "game/combat/players/PlayerHeaderView.h"

#include "game/combat/animation/CombatSounds.h"
#include "game/combat/animation/ManaTeaserController.h"
#include "game/combat/field/CombatProjectilesHelper.h"
#include "game/combat/model/CombatGameModel.h"
#include "game/combat/model/CombatManager.h"
#include "game/combat/model/LockableCombatContent.h"
#include "game/combat/players/CombatSkillTooltip.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "proto/dictionary/duel.pb.h"

namespace game::combat {

using managers::UserManager;
using toolkit::Anchor;
using toolkit::HorizontalAlign;
using ui::BitmapTextFormats;

namespace {

constexpr CombatProgressBar::Keys HEALTH_BAR{"combat.progressbar_health",
    {"combat.progressbar_health_green.arrow", "combat.progressbar_health_green.highlight"},
    {"combat.progressbar_health.arrow", "combat.progressbar_health.highlight"}};
constexpr CombatProgressBar::HintKeys MANA_HINT{"combat.progressbar_mana.arrow", "combat.progressbar_mana.highlight"};
constexpr CombatProgressBar::Keys MANA_BAR{"combat.progressbar_mana", MANA_HINT, MANA_HINT};

constexpr double PADDING = 18;
constexpr double NICK_WIDTH = 195;
constexpr double NICK_HEIGHT = 26;
constexpr double SPLASHES_MARGIN = 10;
constexpr double CHANGE_SECONDS = 0.6;

constexpr int BG_LAYER = -1;
constexpr int SHIELD_LAYER = 5;
constexpr int SPLASHES_LAYER = 6;

} // namespace

void PlayerHeaderView::createChildren() {
    SimpleGroup::createChildren();
    _bg = add<ui::GameImage>();
    _bg->onLayer(BG_LAYER).center();
    _bg->setFlipHorizontally(!_isLeft);

    _shieldView = add<ShieldView>();
    _shieldView->onLayer(SHIELD_LAYER)
        .place(_isLeft ? Anchor::RIGHT : Anchor::LEFT, {.left = PADDING, .right = PADDING});

    _bars = add<toolkit::VerticalGroup>(0, _isLeft ? HorizontalAlign::RIGHT : HorizontalAlign::LEFT);
    _bars->place(_isLeft ? Anchor::LEFT : Anchor::RIGHT, {.left = PADDING, .right = PADDING});
    _bars->setIgnoreInvisible(false); // What a combat hides leaves its place free.

    const auto nickBox = _bars->add<toolkit::SimpleGroup>();
    nickBox->setSize(NICK_WIDTH, NICK_HEIGHT);
    _nick = nickBox->add<ui::AutoFitTextField>(NICK_WIDTH, BitmapTextFormats::MEDIUM_21_GRADIENT);
    _nick->place(_isLeft ? Anchor::RIGHT : Anchor::LEFT);

    _healthBar = _bars->add<CombatProgressBar>(HEALTH_BAR, !_isLeft);
    _healthBar->setTooltip<CombatSkillTooltip>(CombatSkillTooltip::HEALTH);
    _manaBar = _bars->add<CombatProgressBar>(MANA_BAR, !_isLeft);
    _manaBar->setTooltip<CombatSkillTooltip>(CombatSkillTooltip::MANA);
    if (_isLeft)
        _manaBar->addTeaser(ManaTeaserController::LEFT_PLAYER_MANA_VALUE_TEASER);

    _splashesBar = _bars->add<SplashesBar>(!_isLeft);
    _splashesBar->margin().setTo(SPLASHES_MARGIN, SPLASHES_MARGIN, 0, 0);
    _splashesBar->onLayer(SPLASHES_LAYER);
}

void PlayerHeaderView::destroy() {
    for (const int skillId : {CombatSkills::SHIELD, CombatSkills::MANA, CombatSkills::SPLASHES, CombatSkills::HEALTH})
        CombatProjectilesHelper::unregisterCollector(_isLeft, skillId);
    SimpleGroup::destroy();
}

void PlayerHeaderView::startGame(const std::shared_ptr<CombatGameModel>& gameModel) {
    _model = gameModel;
    auto& player = _model->lazyPlayers().player(_isLeft);
    const platform::EventHandler handler{this, &PlayerHeaderView::handlePlayerChanged};
    player.addEventListener(BasePlayerModel::USER_SKILLS_CHANGED, handler);
    player.addEventListener(BasePlayerModel::IS_PAYING_USER_CHANGED, handler);
    showNick();
    lockElements();
    showSkills(0);
    updateBg();
}

void PlayerHeaderView::showNick() {
    const auto& player = _model->lazyPlayers().player(_isLeft);
    const bool isHuman = UserManager::isUserHuman(player.userId());
    const auto bot = isHuman ? nullptr : dic().getBotUser(player.userId());
    _nick->setText(bot && !bot->nick().empty() ? bot->nick() : player.userInfo().nick());

    if (!_isLeft && CombatManager::getInstance().debugShowBot()) {
        const auto kind = platform::create<ui::GameTextField>(BitmapTextFormats::MEDIUM_21_WHITE_LEFT);
        kind->setColor(0xFF0000);
        kind->setText(isHuman ? "human" : "bot");
        _bars->addChildAt(kind, 0);
    }
}

/// Nothing flies to what isn't there.
void PlayerHeaderView::lockElements() {
    const auto showUnless = [this](int lockableContent, int skillId, auto& view) {
        view.setVisible(!_model->isContentLocked(lockableContent));
        if (view.visible())
            CombatProjectilesHelper::registerCollector(_isLeft, skillId, &view);
    };
    showUnless(LockableCombatContent::SHIELD, CombatSkills::SHIELD, *_shieldView);
    showUnless(LockableCombatContent::MANA_BAR, CombatSkills::MANA, *_manaBar);
    showUnless(LockableCombatContent::SPLASHES_BAR, CombatSkills::SPLASHES, *_splashesBar);
    CombatProjectilesHelper::registerCollector(_isLeft, CombatSkills::HEALTH, _healthBar.get());
}

void PlayerHeaderView::handlePlayerChanged() {
    showSkills(CHANGE_SECONDS);
    updateBg();
}

void PlayerHeaderView::showSkills(double seconds) {
    const auto& player = _model->lazyPlayers().player(_isLeft);
    const auto skill = [&player](int id) { return player.getUserSkillValue(id); };
    showBar(*_healthBar, skill(CombatSkills::HEALTH), skill(CombatSkills::MAX_HEALTH), seconds,
        _isLeft ? "increase_health_player_from_field" : "increase_health_enemy_from_field");
    showBar(*_manaBar, skill(CombatSkills::MANA), skill(CombatSkills::MAX_MANA), seconds,
        _isLeft ? "increase_mana_player_from_field" : "increase_mana_enemy_from_field");
    _splashesBar->showValue(skill(CombatSkills::SPLASHES), skill(CombatSkills::MAX_SPLASHES));
    _shieldView->showValue(skill(CombatSkills::SHIELD), skill(CombatSkills::MAX_SHIELD));
}

void PlayerHeaderView::showBar(
    CombatProgressBar& bar, int value, int maximum, double seconds, const char* increaseSound) {
    if (bar.currentValue() > 0 && value > bar.currentValue())
        CombatSounds::play(increaseSound);
    bar.showValue(value, maximum, seconds);
}

void PlayerHeaderView::updateBg() {
    const char* key =
        _model->lazyPlayers().player(_isLeft).isPayingUser() ? "combat.user_info_bg.vip" : "combat.user_info_bg";
    if (_bg->textureKey() != key)
        _bg->setTextureKey(key);
}

std::shared_ptr<toolkit::SmartDisplayObjectContainer> PlayerHeaderView::getViewByUserSkill(int skillId) const {
    switch (skillId) {
    case CombatSkills::SHIELD:
        return _shieldView;
    case CombatSkills::SPLASHES:
        return _splashesBar;
    case CombatSkills::MANA:
        return _manaBar;
    case CombatSkills::HEALTH:
        return _healthBar;
    default:
        return nullptr;
    }
}

} // namespace game::combat
