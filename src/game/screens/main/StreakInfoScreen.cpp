#include "game/screens/main/StreakInfoScreen.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/RatingManager.h"
#include "game/managers/TriggersManager.h"
#include "game/screens/main/StreakReward.h"
#include "game/ui/background/Plate.h"
#include "game/ui/text/BottomTextPanel.h"
#include "proto/dictionary/progress.pb.h"
#include "toolkit/component/groups/HorizontalGroup.h"

#include <algorithm>

namespace game::screens {

using toolkit::HorizontalAlign;

namespace {

constexpr double HEADER_HEIGHT = 110;
constexpr double MARGIN = 20;
constexpr double STEPS_GAP = 15;

} // namespace

StreakInfoScreen::StreakInfoScreen() {
    setBackground("leagues.bg_image");
    header.titleKey = "screen.streak_info.title";
    header.needHeaderBg = false;
}

void StreakInfoScreen::createChildren() {
    BaseScreen::createChildren();
    ui::addDusk(*this);
    const auto column = add<toolkit::VerticalGroup>(0, HorizontalAlign::CENTER);
    column->fill();
    column->margin().setTo(MARGIN, MARGIN, HEADER_HEIGHT, MARGIN);

    const auto steps = column->add<toolkit::HorizontalGroup>(STEPS_GAP, toolkit::VerticalAlign::CENTER);
    steps->fillHeight();
    addSteps(*steps);
    column->add<ui::BottomTextPanel>("screen.streak_info.description");
}

void StreakInfoScreen::addSteps(toolkit::Group& row) {
    const auto league = managers::RatingManager::getInstance().userRank();
    if (!league)
        return;
    const int wins =
        managers::TriggersManager::getInstance().getTriggerValue(dic().getParameterInt("combat.win_streak_trigger_id"));
    const int next = std::min(wins, league->resources_hints_size() - 1);
    for (int i = 0; i < league->resources_hints_size(); ++i)
        row.add<StreakReward>(StreakReward::Step{
            .streak = i + 1, .coins = league->resources_hints(i), .isReached = wins > i, .isNext = i == next});
}

} // namespace game::screens
