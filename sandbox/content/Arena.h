#pragma once

#include "sandbox/content/Recipes.h"

namespace sandbox::content {

void addArena(Recipes& recipes);

} // namespace sandbox::content
