#pragma once

#include "game/combat/CombatView.h"
#include "game/combat/model/Combat.h"
#include "proto/combat.pb.h"
#include "tests/game/main/ClientTest.h"

namespace tests {

/// A duel that the test invents, in its true view and with all of the game's art. No server knows of it.
class DuelStage : public ClientTest {
protected:
    using GameInfo = proto::combat::GameInfo;
    using PlayerInfo = proto::combat::PlayerInfo;

    ~DuelStage() override;

    /// The user on the left, an opponent on the right, both of them well. Needs the home screen.
    GameInfo gameInfo() const;
    static void setSkill(PlayerInfo& player, int skillId, int value);
    static proto::combat::playerInfo::Spell& addSpell(
        PlayerInfo& player, int spellId, int artikulId = 0, int castCount = 0);
    static void addRunes(PlayerInfo& player);
    static void addLongEffect(PlayerInfo& player, int longEffectId, int effectId, int turnsLeft);

    /// In place of the home screen.
    void showDuel(const GameInfo& info);
    void endDuel();
    /// Changes one skill as if it had been played.
    void change(bool isLeft, int skillId, int delta);
    game::combat::CombatGameModel& model() const { return *game::combat::Combat::getCurrent()->model(); }

    std::shared_ptr<game::combat::CombatView> view;
};

} // namespace tests
