#pragma once

#include <cstdint>

namespace sandbox::duel {

/// Chance, the same for the same seed on every machine; small enough to be copied with every thought about a move.
class Dice {
public:
    explicit Dice(uint64_t seed) : _state(seed) {}

    /// From 0 to one less than the number of sides.
    int roll(int sides) {
        _state += 0x9E3779B97F4A7C15;
        uint64_t mixed = _state;
        mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9;
        mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EB;
        return int((mixed ^ (mixed >> 31)) % uint64_t(sides));
    }

private:
    uint64_t _state;
};

} // namespace sandbox::duel
