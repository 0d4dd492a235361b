#pragma once

#include "game/combat/model/Position.h"
#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "proto/combat.pb.h"

#include <optional>

namespace game::combat {

/// Leads the player into duels and out of them again, and speaks to the server for them. What others may want to know
/// of a duel it tells through `core::CombatManagerEvent`.
class CombatManager : public GameManager {
public:
    using Handler = platform::Callback<void()>;
    using Hints = google::protobuf::RepeatedPtrField<proto::combat::getMatchmakingHints::response::MatchmakingHint>;

    static CombatManager& getInstance();

    /// Goes on with what the player was in the middle of when the last session ended.
    void handleStartGame();

    void requestGetGameInfo();
    void requestReadyToCombat();
    /// The handler takes the shown swap back.
    void requestDoTurn(std::optional<Position> moved, std::optional<Position> other, Handler refused);
    void requestCastSpell(const proto::combat::SpellKey& spellKey, Position position, Handler succeeded,
                          Handler failed);
    void requestExpressEmotion(int emotionId);
    void requestGetMatchmakingHints(platform::Callback<void(const Hints& hints)> callback);

    /// The end has been shown: on to the result.
    void finishGame();
    bool isCombatOver() const { return _gameOver.has_value(); }
    bool isOpponentDead() const { return _gameOver && _gameOver->won(); }

    // Switched on in the console.
    bool debugEffects() const { return _debugEffects; }
    bool debugPoints() const { return _debugPoints; }
    bool debugFieldMatrix() const { return _debugFieldMatrix; }
    bool debugShowBot() const { return _debugShowBot; }

protected:
    CombatManager() = default;

private:
    std::optional<proto::combat::GameOverEvent> _gameOver;
    bool _debugEffects = false;
    bool _debugPoints = false;
    bool _debugFieldMatrix = false;
    bool _debugShowBot = false;
};

} // namespace game::combat
