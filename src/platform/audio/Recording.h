#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace platform {

/// Sound that can be played: a short one decoded, so that it begins at once; a long one as its file, which is decoded
/// while it plays. A minute of music would take 10 MB else.
struct Recording {
    static constexpr int RATE = 44100;
    static constexpr int CHANNELS = 2;
    static constexpr int MAX_SECONDS = 600;
    static constexpr int MAX_DECODED_SECONDS = 10;

    std::vector<int16_t> samples; ///< Left and right by turns, if there are two channels.
    int channels = CHANNELS;
    std::shared_ptr<const std::string> file = nullptr; ///< Instead of the samples.
    size_t framesInFile = 0;

    size_t frames() const { return file ? framesInFile : samples.size() / size_t(channels); }
    int milliseconds() const { return int(frames() * 1000 / RATE); }

    /// Takes a while: call them on a worker. They throw an `Error` when there is nothing to hear.
    static Recording read(const std::string& path);
    static Recording decode(std::string file);
};

} // namespace platform
