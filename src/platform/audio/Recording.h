#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

namespace platform {

/// Sound in memory, ready to be mixed.
struct Recording {
    static constexpr int RATE = 44100;
    static constexpr int CHANNELS = 2;
    static constexpr int MAX_SECONDS = 600;

    std::vector<int16_t> samples; ///< Left and right by turns.

    size_t frames() const { return samples.size() / CHANNELS; }
    int milliseconds() const { return int(frames() * 1000 / RATE); }

    /// From a file of any usual kind, told by its content. Takes a while: call it on a worker. Throws an `Error` when
    /// there is nothing to hear in it.
    static Recording read(const std::string& path);
};

} // namespace platform
