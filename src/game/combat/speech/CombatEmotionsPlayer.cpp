#include "game/combat/speech/CombatEmotionsPlayer.h"

#include "display/Display.h"
#include "game/ui/GameImage.h"
#include "toolkit/buttons/ButtonComponent.h"

namespace game::combat {

using display::TouchEvent;
using display::TouchPhase;
using toolkit::Anchor;
using toolkit::ButtonComponent;

namespace {

constexpr double LIST_BOTTOM = 60;
constexpr double LIST_LEFT = -20;

} // namespace

void CombatEmotionsPlayer::createChildren() {
    SimpleGroup::createChildren();
    _button = add<ButtonComponent>();
    _button->place(Anchor::BOTTOM_LEFT); // It stays there when the list makes us wider.
    _button->add<ui::GameImage>("combat.emotions.open");
    _button->addEventListener(ButtonComponent::TRIGGERED, {this, [this] { showList(!_listView->visible()); }});

    _listView = add<CombatEmotionsList>(_sent);
    _listView->place(Anchor::BOTTOM_LEFT, {.left = LIST_LEFT, .bottom = LIST_BOTTOM});
    _listView->addEventListener(CombatEmotionsList::CLOSE, {this, [this] { showList(false); }});
    _listView->setVisible(false);
}

void CombatEmotionsPlayer::showList(bool isShown) {
    _listView->setVisible(isShown);
    _isTouchedDown = false;
    auto& stage = display::Display::current()->stage();
    const platform::EventHandler handler{this, &CombatEmotionsPlayer::handleStageTouch};
    if (isShown) {
        stage.addEventListener(TouchEvent::TOUCH, handler);
        dispatchEventWith(LIST_OPENED);
    } else {
        stage.removeEventListener(TouchEvent::TOUCH, handler);
    }
}

void CombatEmotionsPlayer::handleStageTouch(const TouchEvent& event) {
    const auto& touch = event.touch();
    if (touch.involves(*_button))
        return; // It closes the list by itself.
    const auto place = touch.positionIn(*_listView);
    const bool isInside = display::Rectangle{0, 0, _listView->width(), _listView->height()}.contains(place);
    if (touch.phase == TouchPhase::BEGAN)
        _isTouchedDown = !isInside;
    else if (touch.phase == TouchPhase::ENDED && std::exchange(_isTouchedDown, false) && !isInside)
        showList(false);
}

} // namespace game::combat
