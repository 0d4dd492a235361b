#pragma once

#include "game/combat/speech/PointMessageView.h"

namespace game::combat {

/// What a player feels, beside his head.
class EmotionView : public PointMessageView {
protected:
    EmotionView(int emotionId, bool isLeftPlayer);
    void createChildren() override;

private:
    int _emotionId;
    bool _isLeftPlayer;
};

} // namespace game::combat
