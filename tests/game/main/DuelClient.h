#pragma once

#include "game/combat/field/CombatField.h"
#include "game/combat/model/Combat.h"
#include "tests/game/main/ClientTest.h"
#include "tests/game/main/FindViews.h"

#include <optional>
#include <random>

namespace tests {

/// A client whose player duels by touches alone.
class DuelClient : public ClientTest {
protected:
    static bool isInGame() { return game::combat::Combat::isInGame(); }
    /// His turn is being shown, or shown already.
    static bool isOwnTurn();

    void tapView(const display::DisplayObject& view);
    /// Until nothing more comes before the player by itself.
    void attendToNews();
    /// From the home screen, until the duel is there.
    void enterArena();
    /// What somebody does who has never seen the game, and only does what the tutorial tells him. False when it tells
    /// him nothing.
    bool followHint();
    /// What a player does within a second: casts, aims, drags a stone to where it makes a line, shows an emotion, looks
    /// up what a spell does.
    void act();
    /// One second after another. True on the result screen, or at home when the duel ended while the program was gone;
    /// false when it never ends.
    bool playToTheEnd(const std::function<void()>& eachSecond = {});
    void leaveResult();
    /// Nobody can be reached for so long, and what is told of duels meanwhile is never told again: servers of others
    /// tell everything once.
    void missNews(double seconds);

    /// A number that whoever runs the test has set.
    static int wished(const char* name, int otherwise);

    /// Who plays well takes the longest line and aims at the middle; else he does whatever comes to his mind.
    bool isPlayingWell = true;
    std::mt19937 dice; ///< What he does, the same for each seed.
    int below(int end) { return int(dice() % unsigned(end)); }

private:
    using Move = std::pair<game::combat::Position, game::combat::Position>;
    std::optional<Move> findMove(const game::combat::FieldModel& field);
    void makeMove(const game::combat::CombatField& field);
    bool castSpell(const game::combat::CombatField& field);
    void lookAround();
    void expressEmotion();
};

} // namespace tests
