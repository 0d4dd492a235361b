#pragma once

#include "game/combat/model/CombatMessageData.h"
#include "game/combat/speech/PointMessageView.h"

namespace game::combat {

/// What somebody says.
class SpeechBubbleView : public PointMessageView {
protected:
    explicit SpeechBubbleView(const CombatMessageData& message);
    void createChildren() override;

private:
    MessageContent _content;
};

} // namespace game::combat
