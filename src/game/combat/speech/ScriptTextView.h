#pragma once

#include "game/combat/model/CombatMessageData.h"
#include "game/combat/speech/PointMessageView.h"

namespace game::combat {

/// A text that rises a little and is gone.
class ScriptTextView : public PointMessageView {
public:
    void open() override;

protected:
    explicit ScriptTextView(const CombatMessageData& message);
    void createChildren() override;

private:
    MessageContent _content;
};

} // namespace game::combat
