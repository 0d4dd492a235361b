#pragma once

#include "corelib/ServerTime.h"
#include "game/core/GameManager.h"
#include "game/core/ResourcesData.h"
#include "game/core/ServerRequester.h"
#include "proto/tournaments.pb.h"

#include <memory>
#include <optional>

namespace proto::main::dictionaryData {
class Tournament;
}

namespace game::managers {

/// The tournament that runs or comes next, its leaders, and how the player does in it.
class TournamentManager : public GameManager {
public:
    static constexpr std::string_view INFO_CHANGED = "tournamentInfoChanged";
    static constexpr std::string_view USER_INFO_CHANGED = "userTournamentInfoChanged";

    using Countdown = std::optional<corelib::CountdownData>;
    using Record = std::shared_ptr<const proto::main::dictionaryData::Tournament>;
    using TopUsers = google::protobuf::RepeatedPtrField<proto::tournaments::UserInfo>;

    static TournamentManager& getInstance();

    bool isTournamentActive() const { return activeTournamentId() != 0; }
    int activeTournamentId() const { return _info.active_tournament_id(); }
    int lastTournamentId() const;
    /// Null when the dictionary does not know it.
    Record getActiveTournament() const;
    Record getActiveOrPreviousTournament() const;
    const Countdown& tournamentFinishCountdown() const { return _finish; }
    const Countdown& nextTournamentCountdown() const { return _next; }

    /// In the order of their places.
    const TopUsers& topUsers() const { return _info.top_users(); }
    /// Among them, from 1; -1 for who is not.
    int findPlayerPlace() const;

    int winsCounter() const { return _userInfo.user_info().wins_counter(); }
    /// Wins in the present series, by which it is paid.
    int winSeries() const { return _userInfo.current_rating(); }
    /// An attempt is under way: its combats cost nothing more.
    bool isParticipant() const { return _userInfo.is_participant(); }
    core::ResourcesData entryPrice() const { return core::ResourcesData(_userInfo.entry_price()); }
    int triesLeft() const { return _userInfo.tries_counter(); }

    void updateInfoFull();
    void updateTournamentInfo();
    void updateUserTournamentInfo();

    /// Looks for an opponent; calls with the seconds that this may take.
    void startCombat(platform::Callback<void(int seconds)> succeeded, ServerRequester::Refused refused);

    void activate() override { updateInfoFull(); }

protected:
    TournamentManager() = default;

private:
    void handleInfo(const proto::tournaments::getTournamentInfo::Response& answer);
    Countdown countDown(bool isRunning, int seconds);

    proto::tournaments::TournamentInfo _info;
    proto::tournaments::UserTournamentInfo _userInfo;
    Countdown _finish;
    Countdown _next;
};

} // namespace game::managers
