#pragma once

#include <cstdint>

namespace toolkit {

/// Shows how often each pixel is painted, by the console's "debug overdraw on": all that is drawn becomes a thin film
/// on white, darker where more of it lies. While Control is held, the true picture is there.
class OverdrawTester {
public:
    static void init();
    /// Of the film.
    static void setColor(uint32_t argb);
};

} // namespace toolkit
