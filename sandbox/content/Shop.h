#pragma once

#include "sandbox/content/Recipes.h"

namespace sandbox::content {

void addShop(Recipes& recipes);

} // namespace sandbox::content
