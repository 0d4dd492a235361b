#pragma once

#include "sandbox/game/duel/Changes.h"

namespace sandbox::duel {

/// How many milliseconds a client takes to show what it is told: nobody's time may run before he has seen it.
class Playback {
public:
    static constexpr int BEGINNING = 4'000; ///< The field appears, a coin decides who is first.

    static int of(const TurnDone& turn);
    static int of(const SpellCast& cast);
    static int of(const PhaseChanges& changes);
};

} // namespace sandbox::duel
