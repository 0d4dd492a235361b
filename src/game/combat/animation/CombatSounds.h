#pragma once

#include <string>

namespace game::combat {

/// The sounds of a duel. What happens many times at once is heard once.
class CombatSounds {
public:
    CombatSounds() = delete;

    /// Nothing for an empty key.
    static void play(const std::string& soundKey);
};

} // namespace game::combat
