#pragma once

#include "corelib/Properties.h"
#include "corelib/ServerTime.h"
#include "game/core/GameManager.h"
#include "game/core/ServerRequester.h"
#include "game/navigation/Turn.h"
#include "proto/rating.pb.h"

#include <map>
#include <optional>
#include <vector>

namespace proto::main::dictionaryData {
class RatingRank;
}

namespace game::managers {

/// A league: a span of ratings with a name and a prize.
struct RankData {
    static constexpr int NO_BOUND = -1;

    std::shared_ptr<const proto::main::dictionaryData::RatingRank> ratingRank{};
    int upperBound = NO_BOUND; ///< The highest rating in it.

    int rankId() const;
    int lowerBound() const;
    bool isContainsRating(int rating) const {
        return rating >= lowerBound() && (rating <= upperBound || upperBound == NO_BOUND);
    }
    /// What who gets here is given.
    std::vector<proto::common::Reward> rewards() const;
    bool isChaosRank() const;
    bool isSarvethRank() const; ///< The top league.
    std::string toString() const;
};

/// The player's standing among all others: rating, league, place, and the short competitions beside.
class RatingManager : public GameManager {
public:
    static constexpr std::string_view USER_RATING_VALUE_CHANGED = "userRatingValueChanged"; ///< With it, an int.
    static constexpr std::string_view USER_RATING_RANK_CHANGED = "userRatingRankChanged";   ///< With the league's id.
    static constexpr std::string_view MINI_RATINGS_UPDATED = "miniRatingsUpdated";
    static constexpr std::string_view UNLOCKED_ACHIEVEMENTS_CHANGED = "unlockedAchievementsChanged";

    using Rank = std::shared_ptr<const RankData>;
    using Top = google::protobuf::RepeatedPtrField<proto::rating::UserRating>;
    using Rewards = google::protobuf::RepeatedPtrField<proto::common::Reward>;

    static RatingManager& getInstance();

    int userRating() const { return _userRating; }
    /// 0 below the lowest league.
    int userRankId() const { return _userRankId; }
    std::shared_ptr<const proto::main::dictionaryData::RatingRank> userRank() const;
    /// In the top list; 0 outside of it.
    int userTopPlace() const { return _userTopPlace; }
    /// Before the latest list; below everybody for who was not in it.
    int lastUserTopPlace() const;
    const Top& top() const { return _top; }
    /// Null before the first answer.
    const corelib::CountdownData* ratingResetBacktimer() const { return _ratingReset ? &*_ratingReset : nullptr; }
    void getOwnerRating();
    void refresh() override { getOwnerRating(); }
    void getAnyUserRating(
        int userId, platform::Callback<void(int userId, const proto::rating::getUserRating::Response&)> callback);

    /// The highest first.
    const std::vector<Rank>& rankDataList() const { return _rankDataList; }
    Rank getRankDataByRatingValue(int rating) const;
    int getRankIdByRatingValue(int rating) const;
    Rank getRankDataByRankId(int rankId) const;
    /// The league above; null for the highest.
    Rank getNextRankData(const RankData& rank) const;
    int getBottomRankId() const;

    /// Null before the first answer.
    const proto::rating::MiniRatingInfo* miniRatingInfo() const {
        return _miniRatingInfo ? &*_miniRatingInfo : nullptr;
    }
    const corelib::CountdownData* miniRatingResetBacktimer() const {
        return _miniRatingReset ? &*_miniRatingReset : nullptr;
    }
    /// One runs, and the player takes no part in it.
    ManagerChangesIndicator& miniRatingsIndicator() { return *_miniRatingsIndicator; }
    void updateMiniRatings();
    void takeMiniRatingRewards(
        platform::Callback<void(int position, int points, const Rewards& rewards)> succeeded, Handler failed);
    /// Among those who take part; -1 for who does not.
    int findPlayerMiniRatingPlace() const;

    bool allRewardsTaken() const { return _areAllRewardsTaken; }
    void updateUnlockedRatingAchievements();
    void takeRatingAchievementRewards(int achievementId, Handler succeeded, Handler failed);
    /// Null for one that the player has not reached.
    const proto::rating::UnlockedRatingAchievement* getUnlockedRatingAchievement(int achievementId) const;

    corelib::Properties getPropertiesForLogging() const;

protected:
    RatingManager() = default;
    void initInstance() override;
    void handleInit() override;

private:
    void buildRanks();
    void handleOwnRating(const proto::rating::getUserRating::Response& answer);
    void handleRatingChanged(const proto::rating::UserRatingChangedEvent& event);
    void setUserRating(int rating);
    void updateUserRank();
    void setTop(const Top& top);
    void handleMiniRatings(const proto::rating::getMiniRatingInfo::Response& answer);
    void showMiniRatingRewards(const navigation::Turn& turn);

    int _userRating = 0;
    int _userRankId = 0;
    int _userTopPlace = 0;
    int _lastUserTopPlace = 0;
    Top _top;
    std::optional<corelib::CountdownData> _ratingReset;
    std::vector<Rank> _rankDataList;

    std::optional<proto::rating::MiniRatingInfo> _miniRatingInfo;
    std::optional<corelib::CountdownData> _miniRatingReset;
    std::shared_ptr<ManagerChangesIndicator> _miniRatingsIndicator = platform::create<ManagerChangesIndicator>();
    corelib::CountdownData _rewardPause; ///< After a refusal: where races are shown, it would come again at once.

    bool _areAllRewardsTaken = false;
    std::map<int, proto::rating::UnlockedRatingAchievement> _unlockedAchievements;
};

} // namespace game::managers
