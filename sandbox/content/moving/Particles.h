#pragma once

#include "sandbox/content/Recipes.h"
#include "sandbox/content/moving/Formats.h"

namespace sandbox::content {

/// The archive of a cloud of particles, as the designer's tool writes it; the words say how it behaves:
///
///     PICTURE COLOUR  most=40 for=0.5 life=0.8~0.2 size=20~5>4 speed=60~20 angle=270~30 area=30~30 fall=0~-40
///                     turn=0~180>90 alpha=1>0 fade=0.2~0.5 covers
///
/// "~" parts a value from its spread, ">" the birth of a particle from its end. Pictures are "glow", "star", "ring" and
/// "mist". `fade` takes shares of a life, and works in any colour that the game gives them. Without `for` it goes on
/// until it is stopped; without `covers` it is light.
Files particles(const Words& words, size_t from = 0);
double longestLife(const Words& words);

} // namespace sandbox::content
