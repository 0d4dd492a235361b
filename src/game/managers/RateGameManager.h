#pragma once

#include "corelib/Properties.h"
#include "game/core/GameManager.h"
#include "game/navigation/Turn.h"

#include <string>

namespace game::managers {

/// What the player has answered, as the device remembers it and analytics knows it.
struct RateGameStatus {
    static constexpr const char* STATUS_UNKNOWN = "unknown";
    static constexpr const char* STATUS_UNKNOWN_WITH_LATER_ASK = "unknown_with_later_ask";
    static constexpr const char* STATUS_UNKNOWN_WITH_NEVER_ASK = "unknown_with_never_ask";
    static constexpr const char* STATUS_LIKE_WITH_LATER_RATE = "like_with_later_rate";
    static constexpr const char* STATUS_LIKE_WITH_NEVER_RATE = "like_with_never_rate";
    static constexpr const char* STATUS_LIKE_WITH_RATE_IN_STORE = "like_with_rate_in_store";
    static constexpr const char* STATUS_DISLIKE_WITHOUT_FEEDBACK = "dislike_without_feedback";
    static constexpr const char* STATUS_DISLIKE_WITH_FEEDBACK = "dislike_with_feedback";
};

/// Asks a player who wins how he likes the game: who does is led to the store, who does not may tell us why. At most
/// once a run of the program, and never again after an answer that settles it.
class RateGameManager : public GameManager {
public:
    static constexpr std::string_view CHANGE_STATUS = "changeStatus"; ///< With the status, a string.
    static constexpr std::string_view RATING_SELECTED = "ratingSelected";

    static RateGameManager& getInstance();

    /// Where there is a store to rate the game in. Counts from the next session on.
    void setEnabled(bool isEnabled) { _isEnabled = isEnabled; }

    const std::string& status() const { return _status; }
    bool isGoodRating() const { return _rating >= 4; }

    void pushStatus(const std::string& status);
    void askLater() { pushStatus(RateGameStatus::STATUS_UNKNOWN_WITH_LATER_ASK); }
    void askNever() { pushStatus(RateGameStatus::STATUS_UNKNOWN_WITH_NEVER_ASK); }
    /// From 1 to 5 stars.
    void confirmRating(int rating);
    void rateInStore();
    void rateLater() { pushStatus(RateGameStatus::STATUS_LIKE_WITH_LATER_RATE); }
    void rateNever() { pushStatus(RateGameStatus::STATUS_LIKE_WITH_NEVER_RATE); }
    void sendFeedback(const std::string& text);

    corelib::Properties getPropertiesForLogging() const;

protected:
    RateGameManager() = default;
    void initInstance() override;
    void handleInit() override;

private:
    static constexpr int LEVEL_TO_ASK = 4;
    static constexpr int WINS_TO_ASK = 3;

    void countWins();
    void stopCountingWins();
    void handleGameOver(const platform::Event& event);
    void showRateGameWindow(const navigation::Turn& turn);
    bool executeDebugCommand(const std::vector<std::string>& words);

    bool _isEnabled = false;
    std::string _status = RateGameStatus::STATUS_UNKNOWN;
    int _rating = 0;
    int _wins = 0;
};

} // namespace game::managers
