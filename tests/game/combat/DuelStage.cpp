/*
 * Puts an invented duel on the stage from hand-made protobuf state, without a message from a
 * server. A test takes gameInfo(), may alter it through the static helpers, and hands it to
 * showDuel(), which loads it into the current Combat before the view is created. From then on
 * change() alters the running models. endDuel() removes the view and the Combat, and the
 * destructor calls it too, so a test need not.
 */
#include "tests/game/combat/DuelStage.h"

#include "game/combat/model/CombatSkills.h"
#include "game/managers/UserManager.h"
#include "game/ui/GameImage.h"

namespace tests {

using game::combat::Combat;
using game::combat::CombatSkills;
using game::combat::CombatView;
using game::ui::GameImage;

namespace {

constexpr double SCALE = 1.4;
constexpr int OPPONENT_ID = 7;

void fill(proto::combat::PlayerInfo& player, int userId, const std::string& nick, int avatarId) {
    player.set_user_id(userId);
    player.set_state(proto::combat::playerInfo::State::ALIVE);
    player.mutable_user_info()->set_nick(nick);
    player.mutable_user_info()->set_avatar_id(avatarId);
}

} // namespace

DuelStage::~DuelStage() {
    endDuel();
}

void DuelStage::endDuel() {
    if (!view)
        return;
    // The member is emptied before the view is taken off, so a second call, such as the
    // destructor's after the test's own, returns at the check above. The view goes before the
    // combat it shows.
    std::exchange(view, nullptr)->removeFromParent(true);
    Combat::destroyCurrent();
}

void DuelStage::showDuel(const GameInfo& info) {
    // Windows and tooltips stay above it.
    auto& game = dynamic_cast<display::Container&>(*display->stage().childAt(0));
    // A second duel in the same test finds the screens hidden already and skips this block. The
    // picture from the first one is still there, since endDuel() takes off nothing but the view.
    if (const auto& screens = game.childAt(0); screens->visible()) {
        screens->setVisible(false);
        const auto ground = platform::create<GameImage>("combat.bg");
        // The larger ratio covers the stage both ways and lets the rest hang over: a picture of
        // 1000 by 500 on a stage of 2000 by 1500 gives 2 and 3, so it is drawn at 3000 by 1500.
        ground->setScale(
            std::max(display->stage().width() / ground->width(), display->stage().height() / ground->height()));
        game.addChildAt(ground, 1);
    }
    // A failed assertion leaves this function but not the test that called it, and no view has
    // been made by then.
    ASSERT_TRUE(Combat::getCurrent()->moveToGameState(info));
    view = platform::create<CombatView>();
    view->setSize(CombatView::WIDTH, CombatView::HEIGHT);
    view->setScale(SCALE);
    view->setPosition((display->stage().width() - CombatView::WIDTH * SCALE) / 2, 0);
    game.addChildAt(view, 2);
}

DuelStage::GameInfo DuelStage::gameInfo() const {
    GameInfo info;
    fill(*info.add_players(), game::managers::UserManager::getInstance().userId(), "Wanderer", 1);
    fill(*info.add_players(), OPPONENT_ID, "Grim Aldous", 4);
    // Both players get the same values. Naming the type of the first pair is what lets the others
    // be plain braces.
    for (auto& player : *info.mutable_players())
        for (const auto& [skill, value] : {std::pair{CombatSkills::HEALTH, 82}, {CombatSkills::MAX_HEALTH, 100},
                 {CombatSkills::MANA, 46}, {CombatSkills::MAX_MANA, 100}, {CombatSkills::SHIELD, 2},
                 {CombatSkills::MAX_SHIELD, 4}, {CombatSkills::SPLASHES, 2}, {CombatSkills::MAX_SPLASHES, 4},
                 {CombatSkills::ATTACK, 3}, {CombatSkills::HEALING, 1}, {CombatSkills::WILL, 0}})
            setSkill(player, skill, value);
    // A row is added when its first cell comes, at the moment y equals the number of rows so far;
    // later cells join it. The kinds run 1 2 3 4 5 1, then 2 3 4 5 1 2, so no two neighbours are
    // alike.
    for (int y = 0; y < 6; y++)
        for (int x = 0; x < 6; x++)
            (y == int(info.field().rows_size()) ? info.mutable_field()->add_rows()
                                                : info.mutable_field()->mutable_rows(y))
                ->add_cells()
                ->set_cell_id(1 + (x + y) % 5);
    return info;
}

// Skill ids count from 1 and stand at index id - 1. Gaps are filled with zeros: skill 5 in a list
// of two adds three zeros, then writes index 4.
void DuelStage::setSkill(PlayerInfo& player, int skillId, int value) {
    while (player.user_skills_size() < skillId)
        player.add_user_skills(0);
    player.set_user_skills(skillId - 1, value);
}

proto::combat::playerInfo::Spell& DuelStage::addSpell(PlayerInfo& player, int spellId, int artikulId, int castCount) {
    auto& spell = *player.add_spells();
    spell.mutable_spell_key()->set_spell_id(spellId);
    // Zero stands for no artikul and leaves the field unset.
    if (artikulId != 0)
        spell.mutable_spell_key()->set_artikul_id(artikulId);
    spell.set_level(1);
    spell.set_cast_count(castCount);
    return spell;
}

void DuelStage::addRunes(PlayerInfo& player) {
    for (const int artikulId : {301, 302}) {
        auto& rune = *player.add_runes();
        rune.set_artikul_id(artikulId);
        rune.set_level(3);
        rune.add_spells(artikulId - 220);
    }
}

void DuelStage::addLongEffect(PlayerInfo& player, int longEffectId, int effectId, int turnsLeft) {
    auto& effect = *player.add_long_effects();
    effect.set_long_effect_id(longEffectId);
    effect.set_turns_left(turnsLeft);
    effect.mutable_effect_info()->set_effect_id(effectId);
}

void DuelStage::change(bool isLeft, int skillId, int delta) {
    game::combat::PlayersChanges changes;
    auto& change = *changes.Add();
    change.set_user_id(model().lazyPlayers().player(isLeft).userId());
    // Deltas are told by position too: -5 for skill 3 becomes 0, 0, -5.
    for (int id = 1; id <= skillId; id++)
        change.add_delta_skills(id == skillId ? delta : 0);
    // Both models get the change at once, so neither is left behind the other.
    model().instantPlayers().applyPlayersChanges("test", changes);
    model().lazyPlayers().applyPlayersChanges("test", changes);
}

} // namespace tests
