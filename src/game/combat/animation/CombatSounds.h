#pragma once

#include <string>

namespace game::combat {

/// The sounds of a duel. Those of the right player are heard from the other side.
class CombatSounds {
public:
    CombatSounds() = delete;

    /// Nothing for an empty key.
    static void play(const std::string& soundKey, bool isLeftPlayer = true);
};

} // namespace game::combat
