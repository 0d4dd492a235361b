/*
 * Loads a whole sound file and decides how it is kept. Decoding runs through it piece by piece and
 * counts frames. Up to the limit the samples are gathered; beyond it they are dropped at the end
 * and the file's bytes stay instead, with the counted length.
 */
#include "platform/audio/Recording.h"

#include "platform/Error.h"
#include "platform/audio/Decoder.h"

#include <fstream>

namespace platform {

Recording Recording::read(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file)
        throw Error("The recording can't be opened");
    return decode({std::istreambuf_iterator(file), {}});
}

Recording Recording::decode(std::string bytes) {
    const auto file = std::make_shared<const std::string>(std::move(bytes));
    Decoder decoder(file);
    Recording recording;
    size_t frames = 0;
    std::vector<int16_t> piece;
    while (decoder.read(piece)) {
        recording.channels = decoder.channels();
        frames += piece.size() / size_t(recording.channels);
        // Checked before the piece is kept. 600 seconds are 26,460,000 frames; the limit for
        // samples, 10 seconds, is 441,000.
        if (frames > size_t(RATE) * MAX_SECONDS)
            throw Error("The recording is too long");
        if (frames <= size_t(RATE) * MAX_DECODED_SECONDS)
            recording.samples.insert(recording.samples.end(), piece.begin(), piece.end());
        else
            recording.file = file; // From here on its length alone matters.
        piece.clear();
    }
    if (frames == 0)
        throw Error("The recording has no sound in it");
    if (recording.file) {
        recording.samples = {};
        recording.framesInFile = frames;
    }
    // Assigning `{}` empties the vector but may keep its memory, so this call matters for a long
    // recording too.
    recording.samples.shrink_to_fit();
    return recording;
}

} // namespace platform
