#pragma once

#include <cstdint>

namespace display {

enum class BlendFactor : uint8_t {
    ZERO,
    ONE,
    SOURCE_COLOR,
    ONE_MINUS_SOURCE_COLOR,
    DESTINATION_COLOR,
    ONE_MINUS_DESTINATION_COLOR,
    SOURCE_ALPHA,
    ONE_MINUS_SOURCE_ALPHA,
    DESTINATION_ALPHA,
    ONE_MINUS_DESTINATION_ALPHA,
};

/// How a picture meets what lies below it. Everything that is drawn carries premultiplied colours.
struct BlendMode {
    BlendFactor source = BlendFactor::ONE;
    BlendFactor destination = BlendFactor::ONE_MINUS_SOURCE_ALPHA;
    bool isInherited = false;

    friend bool operator==(const BlendMode&, const BlendMode&) = default;

    static const BlendMode AUTO; ///< That of the parent.
    static const BlendMode NORMAL;
    static const BlendMode NONE; ///< Replaces what was there.
    static const BlendMode ADD;
    static const BlendMode SCREEN;
    static const BlendMode MASK; ///< Keeps of what was there what this picture covers.
};

inline constexpr BlendMode BlendMode::AUTO{BlendFactor::ONE, BlendFactor::ONE_MINUS_SOURCE_ALPHA, true};
inline constexpr BlendMode BlendMode::NORMAL{};
inline constexpr BlendMode BlendMode::NONE{BlendFactor::ONE, BlendFactor::ZERO};
inline constexpr BlendMode BlendMode::ADD{BlendFactor::ONE, BlendFactor::ONE};
inline constexpr BlendMode BlendMode::SCREEN{BlendFactor::ONE, BlendFactor::ONE_MINUS_SOURCE_COLOR};
inline constexpr BlendMode BlendMode::MASK{BlendFactor::ZERO, BlendFactor::SOURCE_ALPHA};

} // namespace display
