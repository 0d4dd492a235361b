#include "game/screens/events/EventTournamentStartedScreen.h"

#include "game/screens/tournament/TournamentInfoView.h"

namespace game::screens {

void EventTournamentStartedScreen::addContent(toolkit::SimpleGroup& area) {
    area.add<TournamentInfoView>()->center();
}

} // namespace game::screens
