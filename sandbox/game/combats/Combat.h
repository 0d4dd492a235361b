#pragma once

#include "platform/Loop.h"
#include "proto/combat.pb.h"
#include "sandbox/game/duel/Duel.h"
#include "sandbox/game/duel/Opponent.h"
#include "sandbox/game/duel/Toll.h"

#include <google/protobuf/message.h>

#include <functional>

namespace sandbox::game {

class GameServer;

/// One duel that is being played, from the moment at which both know of each other. It brings their moves under the
/// rules, tells both what came of them, lets the machine move that plays for one of them, and sees to it that the duel
/// never stands still.
class Combat {
public:
    using Kind = proto::combat::gameOverEvent::CombatType;

    struct Side {
        proto::common::UserInfo info{};
        duel::Duelist duelist{};
        int monsterId = 0; ///< Played by a machine; 0: a human.
        duel::Opponent::Strength strength = duel::Opponent::Strength::CAREFUL;
        bool isPlayedForHim = false; ///< A machine moves for a human too.
        bool isPetHungry = false;    ///< It has stayed at home.

        int id() const { return info.user_id(); }
        bool isHuman() const { return monsterId == 0; }
    };
    struct Setting {
        Kind::Value kind = Kind::PVP_ARENA_COMBAT;
        int campaignId = 0;
        std::array<Side, 2> sides{};
        uint64_t seed = 0;
        duel::Opening opening{};
        int preparationMilliseconds = 0;
    };
    /// What happened, for who wants to live through it again.
    struct Move {
        enum Kind { BEGINNING, SWAP, CAST, PASS, INVULNERABLE, VULNERABLE };
        int kind = BEGINNING;
        int userId = 0;
        duel::Position position{};
        duel::Position other{};
        duel::SpellKey spell{};
    };

    /// Calls back on a later turn of the loop when it is over.
    Combat(GameServer& server, std::shared_ptr<const duel::Rules> rules, Setting setting,
        std::function<void(Combat&)> ended);

    const Setting& setting() const { return _setting; }
    const std::vector<Move>& moves() const { return _moves; }
    const duel::Duel& duel() const { return _duel; }
    const Side& opponentOf(int userId) const { return _setting.sides[_setting.sides[0].id() == userId ? 1 : 0]; }
    bool has(int userId) const { return _setting.sides[0].id() == userId || _setting.sides[1].id() == userId; }
    bool isPreparing() const { return _stage == Stage::PREPARING; }
    /// He let so many turns pass that he lost.
    bool hasPassedTooOften(int userId) const;
    /// Until the duel begins, or the turn ends.
    int remainingMilliseconds() const;

    // --- What players ask for; the answers are codes of the protocol ---
    void tellState(int userId, proto::combat::GameInfo& info);
    int setReady(int userId);
    int swap(int userId, duel::Position moved, duel::Position other);
    int cast(int userId, const duel::SpellKey& key, duel::Position position);
    void expressEmotion(int userId, int emotionId);
    void surrender(int userId);

    // --- Cheats ---
    void skipTurn();
    void setInvulnerable(int userId, bool isInvulnerable);
    /// The machine is gone, like a human without a line.
    void abandonByMachine();

    /// Goes on where a duel of the same setting was after these moves. False when it can't have been so.
    bool resume(const std::vector<Move>& moves);

private:
    enum class Stage { PREPARING, GATHERING, FIGHTING, OVER };
    /// What only this duel knows of a side.
    struct Presence {
        bool isReady = false;
        int passedTurns = 0; ///< In a row.
        std::optional<duel::Opponent> machine{};
        int64_t goneSince = -1;                 ///< Of a machine.
        platform::Loop::Registration feeling{}; ///< A machine is about to show one.
    };

    void open();
    void begin();
    void beginTurn();
    void awaitAction();
    void endTurn();
    void pass();
    void letMachineThink();
    void letMachineMove();
    void letMachinesFeel();

    /// He can't swap: he casts or he doesn't, and both wait.
    bool isOwnerFrozen() const { return _duel.duelist(_duel.ownerId()).skills[duel::Skill::PARALYSIS] > 0; }
    Presence& presence(int userId) { return _presences[_setting.sides[0].id() == userId ? 0 : 1]; }
    /// The moment at which a side has been gone for too long.
    int64_t absenceEnd(size_t side) const;
    void say(int userId, const std::string& textKey);
    void tell(const google::protobuf::Message& event);
    /// With what it does to both, as numbers over them.
    void tell(const google::protobuf::Message& event, const std::vector<duel::Toll>& tolls);
    void tellPhase(proto::combat::CombatPhase::Value phase, const duel::PhaseChanges& changes);
    void awaitPlayback(int milliseconds);
    void schedule();
    void handleMoment();

    GameServer& _server;
    std::function<void(Combat&)> _ended;
    Setting _setting;
    duel::Duel _duel;
    std::array<Presence, 2> _presences;
    Stage _stage = Stage::PREPARING;
    int64_t _start = 0;
    int64_t _stageEnd = 0;   ///< Of the preparation, the gathering, the present turn.
    int64_t _shownUntil = 0; ///< Clients need so long to play what they were told.
    std::optional<duel::Opponent::Move> _machineMove;
    int64_t _machineMoment = 0;
    bool _hasOwnerActed = false;
    std::vector<Move> _moves;
    bool _isResuming = false; ///< Nobody is told what he knows.
    platform::Loop::Registration _alarm;
};

} // namespace sandbox::game
