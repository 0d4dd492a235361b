#include "game/combat/model/CombatSkills.h"
#include "tests/game/combat/DuelStage.h"

namespace tests {

using game::combat::CombatSkills;

using PlayersTest = DuelStage;

TEST_F(PlayersTest, changesAreToldWhereTheyHappen) {
    start();
    ASSERT_TRUE(runToHome());
    auto info = gameInfo();
    for (const int spellId : {11, 12, 13, 14, 15, 16})
        addSpell(*info.mutable_players(0), spellId);
    addSpell(*info.mutable_players(0), 71, 201, 3);
    addSpell(*info.mutable_players(0), 72, 202, 1);
    showDuel(info);
    run(2);
    takePicture("players");
    EXPECT_TRUE(isShown("82/100"));

    change(true, CombatSkills::MANA, 30);
    change(false, CombatSkills::HEALTH, -24);
    run(0.4);
    takePicture("players_change");
    EXPECT_TRUE(isShown("+30"));
    EXPECT_TRUE(isShown("-24"));
    EXPECT_TRUE(isShown("58/100"));
    run(2);
    EXPECT_FALSE(isShown("+30"));
}

} // namespace tests
