#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace platform {

/// Turns a sound file in memory into samples for the mixer, piece by piece. Any usual kind, told by its content.
class Decoder {
public:
    /// Throws an `Error` when there is nothing to hear in the file.
    explicit Decoder(std::shared_ptr<const std::string> file);
    ~Decoder();

    /// One or two; known after the first piece.
    int channels() const;
    /// Adds the next piece, at the mixer's rate; false at the end. Throws an `Error` for what can't be played.
    bool read(std::vector<int16_t>& samples);
    /// The next piece comes from there.
    void seek(int milliseconds);

private:
    class Stream;
    std::unique_ptr<Stream> _stream;
};

} // namespace platform
