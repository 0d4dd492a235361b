#pragma once

#include <string>

namespace platform {

/// Where an exception of any library was thrown: one "at Name()" a line, the innermost of our own functions first.
/// Reports of "map::at" would tell nothing without it. Empty when it is not known, as on systems whose runtime can't be
/// asked.
std::string thrownFrom(const void* exception);

} // namespace platform
