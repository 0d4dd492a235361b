#include "game/screens/tournament/TournamentPanel.h"

#include "game/ui/GameImage.h"
#include "toolkit/component/ScaleImage.h"

namespace game::screens {

namespace {

constexpr double WIDTH = 830, HEIGHT = 780;

} // namespace

void TournamentPanel::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.small"))->fill();
}

void TournamentPanel::initInstance() {
    SimpleGroup::initInstance();
    setSize(WIDTH, HEIGHT);
}

} // namespace game::screens
