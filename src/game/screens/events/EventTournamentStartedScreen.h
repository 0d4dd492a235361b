#pragma once

#include "game/screens/events/BaseEventScreen.h"

namespace game::screens {

/// A tournament has begun: the way in is right here.
class EventTournamentStartedScreen : public BaseEventScreen {
public:
    static constexpr const char* NAME = ScreenNames::EVENT_TOURNAMENT_STARTED;

protected:
    EventTournamentStartedScreen() = default;
    void addContent(toolkit::SimpleGroup& area) override;
};

} // namespace game::screens
