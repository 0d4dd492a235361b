#include "game/screens/combat/CombatScreen.h"

#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatController.h"
#include "game/screens/combat/CombatHelp.h"

namespace game::screens {

using combat::Combat;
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
    _helpButton->addEventListener(
        toolkit::ButtonComponent::TRIGGERED, {this, [] { platform::create<CombatHelp>()->open(); }});
    Combat::getState().addEventListener(CombatState::CHANGE, {this, &CombatScreen::updateHelpButton});
    updateHelpButton();
}

void CombatScreen::hide(platform::Callback<void()> callback) {
    BaseScreen::hide(std::move(callback));
    _wasLeft = true;
}

/// Pictures stand still while another screen lies above them: who comes back sees the duel as it is now.
void CombatScreen::prepareForShow() {
    BaseScreen::prepareForShow();
    if (std::exchange(_wasLeft, false) && Combat::hasCurrent())
        Combat::getCurrent()->controller()->catchUp();
}

void CombatScreen::updateHelpButton() {
    _helpButton->setVisible(Combat::getState().currentStateId() == CombatState::GAME);
}

} // namespace game::screens
