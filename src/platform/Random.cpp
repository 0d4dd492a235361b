#include "platform/Random.h"

namespace platform {

std::mt19937_64& Random::engine() {
    static std::mt19937_64 instance{(uint64_t(std::random_device{}()) << 32) | std::random_device{}()};
    return instance;
}

double Random::real() {
    return double(engine()() >> 11) * 0x1p-53;
}

uint32_t Random::number() {
    return uint32_t(real() * 4294967296.0);
}

int Random::below(int count) {
    return count > 0 ? int(real() * count) : 0;
}

} // namespace platform
