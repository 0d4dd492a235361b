#pragma once

#include "sandbox/game/duel/Duel.h"

#include <string_view>

namespace proto {
struct Dictionary;
}

namespace sandbox::duel {

constexpr int ME = 1;
constexpr int YOU = 2;
enum Classes { VALOR = 1, JOY, LOVE, HATE, FEAR, SORROW };

/// The content that the game is played with, and its rules.
const proto::Dictionary& dictionary();
std::shared_ptr<const Rules> rules();

/// A field without any line or move but for what the lowest row makes: m(ana), r(age), s(hield), a(ttack), h(ealth).
Field field(std::string_view lowestRow = "mrsahm");

/// My first turn. Both have all the mana that one can have.
Duel duelOf(Classes mine, Classes yours, const Field& field = duel::field());

/// Ends the present turn and begins the next one.
PhaseChanges nextTurn(Duel& duel);

} // namespace sandbox::duel
