#pragma once

#include <string>
#include <string_view>

namespace platform {

/// Characters of a text; each broken byte becomes U+FFFD.
std::u32string fromUtf8(std::string_view text);
std::string toUtf8(std::u32string_view characters);

} // namespace platform
