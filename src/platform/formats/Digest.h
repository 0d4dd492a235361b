#pragma once

#include <string>
#include <string_view>

namespace platform {

/// 32 lower-case hexadecimal digits. For telling contents apart, not for keeping secrets.
std::string md5(std::string_view bytes);

std::string encodeBase64(std::string_view bytes);

} // namespace platform
