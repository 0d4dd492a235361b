#pragma once

#include "sandbox/content/Recipes.h"

namespace sandbox::content {

void addRunes(Recipes& recipes);

} // namespace sandbox::content
