#include "game/dictionary/DictionariesManager.h"
#include "game/managers/RatingManager.h"
#include "game/managers/UserManager.h"
#include "proto/dictionary/progress.pb.h"
#include "tests/game/managers/GameSession.h"

namespace {

using game::managers::RatingManager;

class RatingTest : public tests::GameSession {
protected:
    RatingManager& ratings = RatingManager::getInstance();

    void tellRating(int rating) {
        proto::rating::UserRatingChangedEvent event;
        event.set_rating(unsigned(rating));
        server.tell(game::managers::UserManager::getInstance().userId(), event);
        EXPECT_TRUE(until([&] { return ratings.userRating() == rating; }));
    }

    /// Leagues by threshold, the highest first; a hidden one is negative.
    static void setLeagues(const std::vector<int>& thresholds) {
        auto dictionary = std::make_shared<proto::Dictionary>(*game::dic().dictionary());
        dictionary->ratingRanksList.clear();
        for (const int threshold : thresholds) {
            auto rank = std::make_shared<proto::main::dictionaryData::RatingRank>();
            rank->set_rank(unsigned(std::abs(threshold)));
            rank->set_threshold(unsigned(std::abs(threshold)));
            rank->set_is_hidden(threshold < 0);
            dictionary->ratingRanksList.push_back(rank);
        }
        game::dic().setDictionary(dictionary, "en");
    }
};

TEST_F(RatingTest, LeaguesReachUpToTheNextThatIsShown) {
    ASSERT_TRUE(start());
    setLeagues({-3500, 3000, -2500, 2000, 1000});
    const std::map<int, int> leagues{
        {9999, 3000}, {3000, 3000}, {2999, 2000}, {2500, 2000}, {2000, 2000}, {1000, 1000}, {999, 0}};
    for (const auto& [rating, league] : leagues) {
        tellRating(rating);
        EXPECT_EQ(ratings.userRankId(), league) << rating;
    }
    const auto middle = ratings.getRankDataByRankId(2000);
    EXPECT_EQ(ratings.getNextRankData(*middle)->rankId(), 3000);
    EXPECT_EQ(ratings.getNextRankData(*ratings.getRankDataByRankId(3000)), nullptr);
    EXPECT_EQ(ratings.getBottomRankId(), 1000);

    setLeagues({2001, 2000, 1999}); // One that holds a single rating.
    EXPECT_EQ(ratings.getNextRankData(*ratings.getRankDataByRatingValue(2000))->lowerBound(), 2001);
}

} // namespace
