#pragma once

#include "game/combat/model/CombatGameModel.h"
#include "proto/combat.pb.h"
#include "tests/game/main/ClientTest.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace tests {

/// A place for the views of a duel, with all of the game's art and a duel that the test invents.
class DuelStage : public ClientTest {
protected:
    using GameInfo = proto::combat::GameInfo;
    using PlayerInfo = proto::combat::PlayerInfo;

    /// Runs to the home screen, hides it, and puts an empty duel there.
    void startDuel(int width = 1720, int height = 1080);

    /// The user on the left, an opponent on the right, both of them well.
    GameInfo gameInfo() const;
    static void setSkill(PlayerInfo& player, int skillId, int value);
    static void addSpell(PlayerInfo& player, int spellId, int artikulId = 0, int castCount = 0);
    static void addLongEffect(PlayerInfo& player, int longEffectId, int effectId, int turnsLeft);
    /// Changes one skill of both kinds of players, as if it had been played.
    void change(bool isLeft, int skillId, int delta);

    std::shared_ptr<game::combat::CombatGameModel> model;
    /// As large as the view of a duel, and drawn as large.
    std::shared_ptr<toolkit::SimpleGroup> scene;
};

} // namespace tests
