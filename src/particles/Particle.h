#pragma once

#include "particles/ColorArgb.h"

#include <memory>
#include <vector>

namespace particles {

/// One particle, in the coordinates of its system. What changes evenly is kept as its value at birth and its change in
/// a second.
struct Particle {
    struct Even {
        float start;
        float delta;
        float at(float seconds) const { return start + delta * seconds; }
    };

    float currentTime; ///< Seconds lived.
    float totalTime;
    float x;
    float y;
    float startX;
    float startY;
    float velocityX;
    float velocityY;
    float radialAcceleration;
    float tangentialAcceleration;
    Even emitRadius;
    Even emitRotation;
    Even size;
    Even rotation;
    Even red;
    Even green;
    Even blue;
    Even alpha;
    float frame; ///< The first that it shows.
};

/// Memory for particles, used again by the next effect: they come and go in the middle of a duel.
class ParticlePool {
public:
    /// Living particles of one system at most.
    static constexpr int CAPACITY_LIMIT = 200;
    using Block = std::vector<Particle>;

    static Block take();
    static void giveBack(Block block);
};

} // namespace particles
