#pragma once

#include <string>
#include <string_view>

namespace platform {

/// Characters of a text; each broken byte becomes U+FFFD.
std::u32string fromUtf8(std::string_view text);
std::string toUtf8(std::u32string_view characters);
/// For whoever refuses broken letters: a server that cuts names by bytes leaves some.
std::string repairUtf8(std::string_view text);

} // namespace platform
