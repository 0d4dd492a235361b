#pragma once

#include "display/FrameClock.h"
#include "game/combat/model/Position.h"
#include "game/core/GameManager.h"
#include "game/core/InputLock.h"
#include "game/core/ServerRequester.h"
#include "proto/combat.pb.h"

#include <optional>

namespace game::combat {

class IntroductionManager;

/// Leads the player into duels and out of them again. What others may want to know of a duel it tells through
/// `core::CombatManagerEvent`.
class CombatManager : public GameManager {
public:
    using Hints = google::protobuf::RepeatedPtrField<proto::combat::getMatchmakingHints::response::MatchmakingHint>;

    static CombatManager& getInstance();

    /// Goes on with what the player was in the middle of when the last session ended.
    void handleStartGame();
    /// The server says that the player is in a combat already: goes on with it, or ends ours if there is none.
    void resumeUnknownCombat();
    void requestGetGameInfo();
    void refresh() override;
    void requestGetMatchmakingHints(platform::Callback<void(const Hints& hints)> callback);

    // Switched on in the console, for good.
    bool debugEffects() const { return _debugEffects; }
    bool debugPoints() const { return _debugPoints; }
    bool debugFieldMatrix() const { return _debugFieldMatrix; }
    bool debugShowBot() const { return _debugShowBot; }

protected:
    CombatManager() = default;
    void handleInit() override;
    void handleDeinit() override;

private:
    bool executeDebugCommand(const std::vector<std::string>& words);
    void checkStartActivity();
    void uncoverCombat();
    void checkUnknownCombat();
    /// False when the player was in no combat.
    bool resumeActivity();
    void openCombatScreen();

    void handleServerEvent(int eventId, google::protobuf::Message* message);
    void handleGameInfo(const proto::combat::getGameInfo::Response& answer);
    void handleNoGame(int errorCode);
    /// While the player is still on his way into it.
    void handleNoGameYet(bool isServerAboutToStop);
    void handleGameOver(const proto::combat::GameOverEvent& event);
    void handleCombatState();

    /// After so many seconds without any we ask the server what the player is in.
    void awaitNews(double seconds);

    void showEnd();
    /// The end has been shown: on to the result.
    void finishGame();
    void leaveCombat();
    void exitFromResult();
    void returnFromCombat();

    std::optional<proto::combat::GameOverEvent> _gameOver; ///< Until the player has come to the result.
    std::shared_ptr<IntroductionManager> _introduction;    ///< While it lasts.
    core::InputLock _awaitedGame;                          ///< While the server is asked for it.
    display::Scheduled _silence;                           ///< From what the server has promised to the next news.
    bool _debugEffects = false;
    bool _debugPoints = false;
    bool _debugFieldMatrix = false;
    bool _debugShowBot = false;
};

} // namespace game::combat
