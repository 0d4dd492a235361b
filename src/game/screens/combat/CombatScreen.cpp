#include "game/screens/combat/CombatScreen.h"

#include "display/FrameClock.h"
#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatController.h"
#include "game/screens/combat/CombatHelp.h"

namespace game::screens {

using combat::Combat;
using combat::CombatController;
using combat::CombatState;
using combat::CombatView;
using toolkit::Anchor;

namespace {

constexpr double COMBAT_SCALE = 1.4;

} // namespace

CombatScreen::CombatScreen() {
    header.needBackButton = false;
    header.needHeaderBg = false;
    setBackground("combat.bg", false);
}

void CombatScreen::createChildren() {
    BaseScreen::createChildren();

    const auto scaled = add<toolkit::SimpleGroup>();
    scaled->center();
    scaled->setScale(COMBAT_SCALE);
    scaled->add<CombatView>()->setSize(CombatView::WIDTH, CombatView::HEIGHT);

    _helpButton = add<ui::GreenButton>();
    _helpButton->setSmall(true);
    _helpButton->setIconTextureKey("combat.help.button");
    _helpButton->place(Anchor::TOP_LEFT, {.left = 10});
    _helpButton->addEventListener(toolkit::ButtonComponent::TRIGGERED, {this, &CombatScreen::openHelp});
    Combat::getState().addEventListener(CombatState::CHANGE, {this, &CombatScreen::updateHelp});
    updateHelp();
}

void CombatScreen::hide(platform::Callback<void()> callback) {
    BaseScreen::hide(std::move(callback));
    _wasLeft = true;
}

/// Pictures stand still while another screen lies above them: who comes back sees the duel as it is now. With the next
/// step, since it may be over, and its result can't open while we are still on our way.
void CombatScreen::prepareForShow() {
    BaseScreen::prepareForShow();
    if (std::exchange(_wasLeft, false) && Combat::hasCurrent())
        display::FrameClock::game().delayCall({Combat::getCurrent()->controller().get(), &CombatController::catchUp});
}

void CombatScreen::openHelp() {
    const auto help = platform::create<CombatHelp>();
    _help = help;
    help->open();
}

/// What is still being read when the duel ends would cover its result.
void CombatScreen::updateHelp() {
    const bool isPlaying = Combat::isInGame();
    _helpButton->setVisible(isPlaying);
    if (const auto help = _help.lock(); help && !isPlaying)
        help->close();
}

} // namespace game::screens
