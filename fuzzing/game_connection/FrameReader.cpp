#include "game/connection/FrameReader.h"

#include <cstdint>
#include <cstdlib>
#include <vector>

using namespace game::connection;

namespace {

struct Reading {
    std::vector<std::string> contents;
    bool isBroken = false;

    bool operator==(const Reading&) const = default;
};

// The first byte says how the rest is cut.
Reading read(std::string_view bytes, size_t piece) {
    FrameReader reader;
    Reading reading;
    while (!bytes.empty() && !reading.isBroken) {
        const auto part = bytes.substr(0, piece);
        bytes.remove_prefix(part.size());
        reader.append(part);
        ServerFrame frame;
        FrameState state;
        while ((state = reader.next(frame)) == FrameState::READY)
            reading.contents.push_back(frame.content);
        reading.isBroken = state == FrameState::BROKEN;
    }
    return reading;
}

} // namespace

/// The same frames must come however the bytes arrive.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    if (size == 0)
        return 0;
    const std::string_view bytes(reinterpret_cast<const char*>(data) + 1, size - 1);
    if (read(bytes, size_t(data[0]) + 1) != read(bytes, size))
        std::abort();
    return 0;
}
