#include "game/screens/combat/PvpMatcherScreen.h"

#include "game/combat/model/Combat.h"
#include "game/combat/model/PVPManager.h"
#include "game/dictionary/Texts.h"
#include "game/managers/ScreenManager.h"
#include "proto/combat.pb.h"
#include "toolkit/utils/TimeController.h"

namespace game::screens {

using combat::Combat;
using combat::CombatState;
using combat::PVPManager;
using managers::ScreenManager;
using toolkit::Anchor;
using toolkit::TimeController;
using ui::BitmapTextFormats;

PvpMatcherScreen::PvpMatcherScreen() {
    setBackground("leagues.bg_image");
    setPlaylist("rating");
}

void PvpMatcherScreen::createChildren() {
    BaseScreen::createChildren();
    _message = add<ui::GameTextField>(BitmapTextFormats::MEDIUM_50_WHITE);
    _message->center();
    _timer = add<ui::GameTextField>(BitmapTextFormats::TURN_COUNTER);
    _timer->place(Anchor::BOTTOM, {.bottom = 100});
    Combat::getState().addEventListener(CombatState::CHANGE, {this, &PvpMatcherScreen::showState});
}

void PvpMatcherScreen::destroy() {
    TimeController::removeSecondsHandler({this, &PvpMatcherScreen::updateTimer});
    BaseScreen::destroy();
}

void PvpMatcherScreen::prepareForShow() {
    BaseScreen::prepareForShow();
    showState();
}

void PvpMatcherScreen::showState() {
    TimeController::removeSecondsHandler({this, &PvpMatcherScreen::updateTimer});
    _timer->setVisible(false);
    _message->setText("");
    auto& screens = ScreenManager::getInstance();
    const auto* waiting = Combat::getState().waiting();
    switch (Combat::getState().currentStateId()) {
    case CombatState::IDLE:
        screens.setBackButtonVisible(true);
        _message->setTextKey("matcher.no_opponent");
        break;
    case CombatState::MATCHING:
        screens.setTitleText(getText("matcher.matching"));
        screens.setBackButtonVisible(true);
        _timer->setVisible(true);
        updateTimer();
        TimeController::addSecondsHandler({this, &PvpMatcherScreen::updateTimer});
        break;
    case CombatState::PREPARING:
        screens.setTitleText(getText("matcher.preparing"));
        screens.setBackButtonVisible(false);
        _message->setText(waiting->opponent->user_info().nick());
        break;
    case CombatState::OUT:
    case CombatState::REQUEST:
    case CombatState::GAME:
    case CombatState::RESULT:
        break;
    }
}

void PvpMatcherScreen::updateTimer() {
    if (const auto* waiting = Combat::getState().waiting())
        _timer->setText(std::to_string(waiting->countdown.countdown()));
}

bool PvpMatcherScreen::handleBackButton() {
    switch (Combat::getState().currentStateId()) {
    case CombatState::IDLE:
        Combat::destroyCurrent(); // Which closes this screen.
        return false;
    case CombatState::REQUEST: // It goes out after the search that it ends.
    case CombatState::MATCHING:
        PVPManager::getInstance().requestDiscardPvpRequest();
        return true;
    case CombatState::OUT:
        return true;
    case CombatState::PREPARING:
    case CombatState::GAME:
    case CombatState::RESULT:
        return false;
    }
    return true;
}

} // namespace game::screens
