#pragma once

#include "sandbox/content/Recipes.h"

namespace sandbox::content {

void addCards(Recipes& recipes);

} // namespace sandbox::content
