#pragma once

#include <cstddef>

/// How often the program has asked for memory. The driver's own does not count.
extern size_t allocations;
