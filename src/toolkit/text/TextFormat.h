#pragma once

#include <cstdint>
#include <string_view>

namespace toolkit {

/// How a text looks: one value for all that look alike.
struct TextFormat {
    std::string_view font; ///< A family of fonts; the size chooses among its members.
    int size = 0;
    uint32_t color = 0xFFFFFF;
    std::string_view align = "left";
    int leading = 0;

    constexpr TextFormat centred() const { return {font, size, color, "center", leading}; }
    friend bool operator==(const TextFormat&, const TextFormat&) = default;
};

} // namespace toolkit
