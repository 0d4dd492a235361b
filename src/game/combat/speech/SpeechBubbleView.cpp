#include "game/combat/speech/SpeechBubbleView.h"

#include "game/combat/speech/MessageViewFactory.h"
#include "game/ui/background/DecorativeBg.h"

namespace game::combat {

SpeechBubbleView::SpeechBubbleView(const CombatMessageData& message)
    : PointMessageView(message.isTimeless() ? WITHOUT_END : 2 * FADE_SECONDS + message.time / 1000.0),
      _content(message.content) {}

void SpeechBubbleView::createChildren() {
    PointMessageView::createChildren();
    add<ui::DecorativeBg>("bubble.bg", "bubble.decor_center", "bubble.decor_side")->fill();
    const auto content = MessageViewFactory::createMessageView(_content);
    content->center().margin().setTo(36, 36, 26, 26);
    addChild(content);
}

} // namespace game::combat
