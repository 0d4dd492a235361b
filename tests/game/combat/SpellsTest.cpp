#include "game/combat/model/CombatSkills.h"
#include "tests/game/combat/DuelStage.h"

namespace tests {

using game::combat::CombatSkills;
using game::combat::SpellModel;

class SpellsTest : public DuelStage {
protected:
    /// One spell in each state that it can have, with potions, a rune and a pet.
    GameInfo spellsInAllStates() const {
        auto info = gameInfo();
        auto& user = *info.mutable_players(0);
        for (const int spellId : {11, 12, 13, 14, 15})
            addSpell(user, spellId);
        const auto setSkill = [&](int index, int skillId, int value) {
            auto& spell = *user.mutable_spells(index);
            while (spell.spell_skills_size() < skillId)
                spell.add_spell_skills(0);
            spell.set_spell_skills(skillId - 1, value);
        };
        setSkill(1, proto::combat::SpellSkills::SS_CURR_COOLDOWN, 3);
        setSkill(2, proto::combat::SpellSkills::SS_SILENCE, 1);
        addSpell(user, 71, 201, 3);
        addSpell(user, 72, 202, 12);
        addSpell(user, 81, 301);
        info.set_current_user_id(user.user_id());
        info.set_current_phase(proto::combat::CombatPhase::CPH_USER_ACTION);
        info.set_turn_backtimer(30'000);
        return info;
    }

    game::combat::SpellsView& spells() const { return *view->spellsView(); }
    void tapSpell(int number) {
        const auto spell = spells().getSpellView(number);
        const auto place = spell->localToGlobal({spell->width() / 2, spell->height() / 2});
        tap(place.x, place.y);
        run(0.3);
    }
};

TEST_F(SpellsTest, aSpellSaysWhyItCannotBeCast) {
    start();
    ASSERT_TRUE(runToHome());
    showDuel(spellsInAllStates());
    run(3);
    takePicture("spells");
    for (int i = 1; i <= 5; i++) {
        tapSpell(i);
        takePicture("spells_hint_" + std::to_string(i));
    }
}

} // namespace tests
