#pragma once

#include "game/combat/speech/PointMessagesLayer.h"

namespace game::combat {

/// The layer of emotions, above each player.
class EmotionsContainer : public PointMessagesLayer {
public:
    void add(bool isLeftPlayer, int emotionId);
    /// Whoever falls takes his emotions along.
    void clear(bool isLeftPlayer);

protected:
    EmotionsContainer() = default;
    Stands place(const std::string&) const override { return Stands::ABOVE; }
};

} // namespace game::combat
