#pragma once

#include "sandbox/content/Recipes.h"

namespace sandbox::content {

void addJourneys(Recipes& recipes);

} // namespace sandbox::content
