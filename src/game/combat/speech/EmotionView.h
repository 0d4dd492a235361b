#pragma once

#include "game/combat/speech/PointMessageView.h"

namespace game::combat {

/// What a player feels, above his head.
class EmotionView : public PointMessageView {
protected:
    explicit EmotionView(int emotionId);
    void createChildren() override;

private:
    int _emotionId;
};

} // namespace game::combat
