#include "game/screens/events/EventTournamentCompletitionScreen.h"

#include "game/data/EventsConsts.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/progress.pb.h"

namespace game::screens {

using data::EventsConsts;

void EventTournamentCompletitionScreen::applyParams(std::shared_ptr<navigation::BaseScreenParams> params) {
    EventWithRewardsScreen::applyParams(params);
    if (event())
        count("tournament finished",
            {{"place", tag(EventsConsts::META_TOURNAMENT_PLACE)}, {"score", tag(EventsConsts::META_TOURNAMENT_SCORE)}});
}

EventTournamentCompletitionScreen::Rewards EventTournamentCompletitionScreen::getRewards() const {
    const int place = tag(EventsConsts::META_TOURNAMENT_PLACE);
    if (const auto tournament = dic().getTournament(tag(EventsConsts::META_TOURNAMENT)))
        for (const auto& range : tournament->completition_rewards())
            if (int(range.min_position()) <= place && place <= int(range.max_position()))
                return {range.rewards().begin(), range.rewards().end()};
    return {};
}

} // namespace game::screens
