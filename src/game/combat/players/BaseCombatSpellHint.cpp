#include "game/combat/players/BaseCombatSpellHint.h"

#include "display/Display.h"
#include "display/FrameClock.h"
#include "game/ui/GameImage.h"
#include "game/ui/text/BoxedTextField.h"
#include "toolkit/component/ScaleImage.h"
#include "toolkit/popup/PopupOrganizer.h"

namespace game::combat {

using display::FrameClock;
using display::TouchEvent;
using display::TouchPhase;
using toolkit::Anchor;
using toolkit::HorizontalAlign;
using ui::BitmapTextFormats;

namespace {

constexpr double WIDTH = 410;
constexpr double HEIGHT = 590;
constexpr double FRAME_OVERHANG = 14;
constexpr double TEXT_WIDTH = 370;
constexpr double DESCRIPTION_HEIGHT = 140; // At most: the picture needs the rest.
constexpr double GAP = 15;

display::Stage& gameStage() {
    return display::Display::current()->stage();
}

} // namespace

void BaseCombatSpellHint::initInstance() {
    SimpleGroup::initInstance();
    setSize(WIDTH, HEIGHT);
}

void BaseCombatSpellHint::createChildren() {
    SimpleGroup::createChildren();
    add<toolkit::ScaleImage>(ui::textureOf("round_bg.big_dark"))->fill().center().margin().setTo(-FRAME_OVERHANG);

    const auto column = add<toolkit::VerticalGroup>(GAP, HorizontalAlign::CENTER);
    column->fill().center().margin().setTo(20, 20, 60, 35);
    title = column->add<ui::GameTextField>(BitmapTextFormats::MEDIUM_30_WHITE_CENTER);
    title->setWidth(TEXT_WIDTH);
    description = column->add<ui::BoxedTextField>(
        TEXT_WIDTH, DESCRIPTION_HEIGHT, ui::TextFormat{BitmapTextFormats::GOTHAM_MEDIUM_WHITE, 26, 0xFFFFFF, "center"});
    picture = column->add<toolkit::SimpleGroup>();
    picture->fill();
    offer = column->add<toolkit::SimpleGroup>();
    error = column->add<SpellHintError>();
    error->setVisible(false);

    _closeButton = add<ui::CloseButton>();
    _closeButton->place(Anchor::TOP_RIGHT, {.right = 10, .top = 10});
    _closeButton->addEventListener(ui::CloseButton::TRIGGERED, {this, &BaseCombatSpellHint::handleCloseTriggered});
    setVisible(false);
}

void BaseCombatSpellHint::showSpell(const SpellModel&) {
    setVisible(true);
    _showTime = FrameClock::game().time();
    _isTouchedDown = false; // The tap that chose the spell still ends.
    gameStage().addEventListener(TouchEvent::TOUCH, {this, &BaseCombatSpellHint::handleStageTouch});
}

void BaseCombatSpellHint::hide() {
    setVisible(false);
    gameStage().removeEventListener(TouchEvent::TOUCH, {this, &BaseCombatSpellHint::handleStageTouch});
}

bool BaseCombatSpellHint::hasBeenSeen() const {
    return FrameClock::game().time() - _showTime > toolkit::PopupOrganizer::TIME_TO_SEE;
}

void BaseCombatSpellHint::showError(const std::string& textKey) {
    setErrorVisible(true);
    error->showTextError(textKey);
}

void BaseCombatSpellHint::showErrorNotEnoughSkill(int skillId, int count) {
    setErrorVisible(true);
    error->showErrorNotEnoughSkill(skillId, count);
}

void BaseCombatSpellHint::showErrorCooldown(int turnsLeft) {
    setErrorVisible(true);
    error->showErrorCooldown(turnsLeft);
}

void BaseCombatSpellHint::setCanBeClosed(bool canBeClosed) {
    _canBeClosed = canBeClosed;
    _closeButton->setVisible(canBeClosed);
}

void BaseCombatSpellHint::handleStageTouch(const TouchEvent& event) {
    const auto& touch = event.touch();
    const bool isInside = containsPoint(touch.positionIn(*this));
    if (touch.phase == TouchPhase::BEGAN)
        _isTouchedDown = !isInside;
    else if (touch.phase == TouchPhase::ENDED && std::exchange(_isTouchedDown, false) && !isInside && _canBeClosed &&
             closeOnClickOutside)
        dispatchEventWith(CLOSE_EVENT, true);
}

void BaseCombatSpellHint::handleCloseTriggered(platform::Event& event) {
    event.stopImmediatePropagation();
    dispatchEventWith(CLOSE_EVENT, true);
}

} // namespace game::combat
