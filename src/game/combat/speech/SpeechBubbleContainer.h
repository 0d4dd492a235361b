#pragma once

#include "game/combat/speech/PointMessagesLayer.h"

namespace game::combat {

struct CombatMessageData;

/// The layer of speech bubbles.
class SpeechBubbleContainer : public PointMessagesLayer {
public:
    void add(const std::shared_ptr<const CombatMessageData>& message);

protected:
    SpeechBubbleContainer() = default;
    Stands place(const std::string& pointName) const override;
};

} // namespace game::combat
