#include "game/screens/events/EventTournamentParticipanceScreen.h"

#include "game/data/EventsConsts.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/progress.pb.h"

namespace game::screens {

using data::EventsConsts;

void EventTournamentParticipanceScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    EventWithRewardsScreen::applyParams(params);
    if (event())
        count("tournament attempt completed",
            {{"score", tag(EventsConsts::META_TOURNAMENT_SCORE)},
                {"time_expired", tag(EventsConsts::META_TOURNAMENT_TIME_EXPIRED) != 0}});
}

EventTournamentParticipanceScreen::Rewards EventTournamentParticipanceScreen::getRewards() const {
    const int score = tag(EventsConsts::META_TOURNAMENT_SCORE);
    if (const auto tournament = dic().getTournament(tag(EventsConsts::META_TOURNAMENT)))
        for (const auto& range : tournament->range_rewards())
            if (int(range.min_score()) <= score && score <= int(range.max_score()))
                return {range.rewards().begin(), range.rewards().end()};
    return {};
}

} // namespace game::screens
