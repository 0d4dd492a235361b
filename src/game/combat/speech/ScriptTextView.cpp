#include "game/combat/speech/ScriptTextView.h"

#include "display/Tween.h"
#include "game/combat/speech/MessageViewFactory.h"

namespace game::combat {

namespace {

constexpr double USUAL_SECONDS = 1.5;
constexpr double RISE = 10;

} // namespace

ScriptTextView::ScriptTextView(const CombatMessageData& message)
    : PointMessageView(message.time > 0 ? message.time / 1000.0 : USUAL_SECONDS), _content(message.content) {}

void ScriptTextView::createChildren() {
    PointMessageView::createChildren();
    addChild(MessageViewFactory::createMessageView(_content));
}

void ScriptTextView::open() {
    display::FrameClock::game().tween(this, seconds()).moveTo(x(), y() - RISE).onComplete(whileAlive([this] {
        dispatchEventWith(CLOSE);
    }));
}

} // namespace game::combat
