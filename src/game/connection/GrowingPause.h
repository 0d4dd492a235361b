#pragma once

#include <algorithm>
#include <array>
#include <cstddef>

namespace game::connection {

/// How long to wait before the next of several tries that came to nothing. Without it a client that meets a closed
/// door would knock hundreds of times a second.
class GrowingPause {
public:
    int nextMilliseconds() { return PAUSES[std::min(_tries++, PAUSES.size() - 1)]; }
    void reset() { _tries = 0; }

private:
    static constexpr std::array PAUSES{0, 1000, 2000, 4000, 8000};
    size_t _tries = 0;
};

} // namespace game::connection
