#pragma once

#include "platform/Loop.h"
#include "proto/combat.pb.h"
#include "sandbox/game/duel/Duel.h"

#include <google/protobuf/message.h>

#include <functional>

namespace sandbox::game {

class GameServer;

/// One duel that is being played, from the moment at which both know of each other. It brings their moves under the
/// rules, tells both what came of them, moves for who is no human, and sees to it that the duel never stands still.
class Combat {
public:
    using Kind = proto::combat::gameOverEvent::CombatType;

    struct Side {
        proto::common::UserInfo info{};
        duel::Duelist duelist{};

        bool isHuman() const { return info.user_id() >= FIRST_HUMAN_ID; }
        bool isReady = false;
        int passedTurns = 0; ///< In a row.
    };
    struct Setting {
        Kind::Value kind = Kind::PVP_ARENA_COMBAT;
        int campaignId = 0;
        std::array<Side, 2> sides{};
        uint64_t seed = 0;
        int preparationMilliseconds = 0;
    };
    static constexpr int FIRST_HUMAN_ID = 100'000;

    /// Calls back on a later turn of the loop when it is over.
    Combat(GameServer& server, std::shared_ptr<const duel::Rules> rules, Setting setting,
           std::function<void(Combat&)> ended);

    Kind::Value kind() const { return _setting.kind; }
    int campaignId() const { return _setting.campaignId; }
    const duel::Duel& duel() const { return _duel; }
    const std::array<Side, 2>& sides() const { return _setting.sides; }
    const Side& opponentOf(int userId) const;
    bool has(int userId) const;
    bool isPreparing() const { return _stage == Stage::PREPARING; }
    /// Until the duel begins, or the turn ends.
    int remainingMilliseconds() const;

    // --- What players ask for; the answers are codes of the protocol ---
    void tellState(int userId, proto::combat::GameInfo& info);
    int setReady(int userId);
    int swap(int userId, duel::Position moved, duel::Position other);
    int cast(int userId, const duel::SpellKey& key, duel::Position position);
    void expressEmotion(int userId, int emotionId);
    void surrender(int userId);
    void skipTurn();

private:
    enum class Stage { PREPARING, GATHERING, FIGHTING, OVER };

    void open();
    void begin();
    void beginTurn();
    void endTurn();
    void pass();
    void actForMachine();
    bool isAnybodyGone();

    Side& side(int userId);
    void tell(int eventId, const google::protobuf::Message& event);
    void tellPhase(proto::combat::CombatPhase::Value phase, const duel::PhaseChanges& changes);
    void awaitPlayback(int milliseconds);
    void schedule();
    void handleMoment();

    GameServer& _server;
    std::function<void(Combat&)> _ended;
    Setting _setting;
    duel::Duel _duel;
    Stage _stage = Stage::PREPARING;
    int64_t _stageEnd = 0;   ///< Of the preparation, the gathering, the present turn.
    int64_t _shownUntil = 0; ///< Clients need so long to play what they were told.
    int64_t _machineMoment = 0;
    int64_t _start = 0;
    bool _hasOwnerActed = false;
    platform::Loop::Registration _alarm;
};

} // namespace sandbox::game
