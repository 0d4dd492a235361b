#include "game/screens/user/runes/WearScreen.h"

#include "display/FrameClock.h"
#include "game/core/Core.h"
#include "game/ui/header/Header.h"
#include "toolkit/component/groups/HorizontalGroup.h"
#include "toolkit/component/groups/VerticalGroup.h"

namespace game::screens {

using toolkit::SimpleGroup;

WearScreen::WearScreen() {
    setBackground("world.bg.blur");
}

void WearScreen::createChildren() {
    BaseScreen::createChildren();
    const auto column = add<toolkit::VerticalGroup>(GAP);
    column->fill();
    column->margin().setTo(GAP, GAP, ui::Header::HEIGHT + GAP, GAP);

    const auto upper = column->add<toolkit::HorizontalGroup>(GAP);
    upper->fill();
    stage = upper->add<SimpleGroup>();
    stage->fill();
    side = upper->add<SimpleGroup>();
    side->fillHeight();

    foot = column->add<SimpleGroup>();
    foot->fillWidth();
}

void WearScreen::completeHide() {
    inputLock.release();
    waiting.end();
    BaseScreen::completeHide();
}

void WearScreen::closeSoon() {
    inputLock = core::Core::game().inputLocks().lock();
    display::FrameClock::game().delayCall({this, &WearScreen::close});
}

} // namespace game::screens
