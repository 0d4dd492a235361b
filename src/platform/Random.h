#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <random>

namespace platform {

/// Chance for everything that need not be secret: shuffled tips, numbers against caches. Starts differently in each
/// process; a test seeds it.
class Random {
public:
    /// At least 0 and below 1.
    static double real();
    /// Any 32-bit number.
    static uint32_t number();
    /// A whole number from 0 to `count` - 1; 0 when there is nothing to choose from.
    static int below(int count);

    template <class Items>
    static void shuffle(Items& items) {
        std::shuffle(std::begin(items), std::end(items), engine());
    }

    static void seed(uint64_t seed) { engine().seed(seed); }

private:
    static std::mt19937_64& engine();
};

} // namespace platform
