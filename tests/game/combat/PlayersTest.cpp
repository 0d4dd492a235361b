#include "game/combat/animation/AnimationsController.h"
#include "game/combat/model/CombatSkills.h"
#include "game/combat/players/PlayersView.h"
#include "game/combat/players/SpellsView.h"
#include "tests/game/combat/DuelStage.h"

namespace tests {

using game::combat::AnimationsController;
using game::combat::CombatGameModel;
using game::combat::CombatSkills;
using game::combat::PlayersView;
using game::combat::SpellsView;
using toolkit::Anchor;

class PlayersTest : public DuelStage {
protected:
    void show(const GameInfo& info) {
        model = CombatGameModel::createIfSound(info);
        ASSERT_TRUE(model);
        animations = platform::create<AnimationsController>();
        players = scene->add<PlayersView>();
        animations->init(scene->add<toolkit::SmartDisplayObjectContainer>());
        spells = scene->add<SpellsView>();
        spells->place(Anchor::BOTTOM);
        spells->setPets(players->leftPlayer()->petView(), players->rightPlayer()->petView());
        spells->startGame(model);
        players->startGame(model, animations);
    }

    std::shared_ptr<AnimationsController> animations;
    std::shared_ptr<PlayersView> players;
    std::shared_ptr<SpellsView> spells;
};

TEST_F(PlayersTest, changesAreToldWhereTheyHappen) {
    startDuel();
    auto info = gameInfo();
    for (const int spellId : {11, 12, 13, 14, 15, 16})
        addSpell(*info.mutable_players(0), spellId);
    addSpell(*info.mutable_players(0), 71, 201, 3);
    show(info);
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
