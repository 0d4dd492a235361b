#include "game/combat/tutorial/TutorialHint.h"

#include "display/Tween.h"
#include "platform/Error.h"
#include "proto/dictionary/campaign.pb.h"

namespace game::combat {

using toolkit::Anchor;

namespace {

constexpr int BELOW_THE_FIELD = 612; // It may cover the frame, but no stone.
constexpr double TEXT_DELAY = 0.15, TEXT_SECONDS = 0.15;

} // namespace

TutorialHint::TutorialHint(const TutorialHintParameters::Record& record, std::shared_ptr<CombatView> combatView,
    std::string kind, std::vector<std::string> parameterNames, TextPlace textPlace)
    : _record(record), _combatView(std::move(combatView)),
      _parameters(record, std::move(kind), std::move(parameterNames)), _textPlace(textPlace) {}

/// As large as the duel, whatever is said: what has been lifted must not move.
void TutorialHint::initInstance() {
    SimpleGroup::initInstance();
    setSize(CombatView::WIDTH, CombatView::HEIGHT);
}

void TutorialHint::createChildren() {
    SimpleGroup::createChildren();
    _swapper = add<TutorialObjectSwapper>();
    _swapper->place(Anchor::TOP_LEFT);
    _text = add<TutorialText>();
    if (_textPlace == TextPlace::MIDDLE)
        _text->center();
    else
        _text->place(Anchor::TOP, {.top = BELOW_THE_FIELD});
    _text->setVisible(false);
}

void TutorialHint::destroy() {
    _swapper->returnObjectsBack();
    SimpleGroup::destroy();
    _combatView = nullptr;
}

void TutorialHint::attempt(const platform::Callback<void()>& step) {
    try {
        step();
    } catch (const platform::Error& error) {
        dispatchEventWith(FAILED, false, std::string(error.what()));
    }
}

void TutorialHint::say() {
    _text->setLeftAlign(_parameters.isLeftPlayer(0));
    _text->setText(_record->text());
    _text->setVisible(true);
    _text->setAlpha(0);
    display::FrameClock::game().tween(_text, TEXT_SECONDS).delay(TEXT_DELAY).fadeTo(1);
}

std::shared_ptr<PlayerView> TutorialHint::player(bool isLeft) const {
    return isLeft ? _combatView->playersView()->leftPlayer() : _combatView->playersView()->rightPlayer();
}

} // namespace game::combat
