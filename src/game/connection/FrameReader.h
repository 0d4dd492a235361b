#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game::connection {

/// One frame as it came from the server.
struct ServerFrame {
    uint32_t commandNumber = 0; ///< The command that it answers; 0 marks an event.
    uint64_t timestamp = 0;     ///< Server time in microseconds since 1970 UTC.
    std::string content;

    bool isEvent() const { return commandNumber == 0; }
};

enum class FrameState { READY, INCOMPLETE, BROKEN };

/// Cuts the server's byte stream into frames, however the bytes arrive. Lives as long as one connection.
class FrameReader {
public:
    /// The largest content that a frame may announce.
    static constexpr uint32_t MAX_CONTENT_SIZE = 666000;

    void append(std::string_view bytes);

    /// READY fills the frame. After BROKEN the stream can't be read any further.
    FrameState next(ServerFrame& frame);

    /// What a BROKEN frame announced.
    uint32_t brokenCommandNumber() const { return _brokenCommandNumber; }
    uint32_t brokenSize() const { return _brokenSize; }
    /// Bytes that came and belong to no complete frame.
    size_t pendingBytes() const { return _bytes.size() - _position; }

private:
    uint32_t readNumber(size_t offset) const;

    std::string _bytes;
    size_t _position = 0;
    uint32_t _brokenCommandNumber = 0;
    uint32_t _brokenSize = 0;
};

} // namespace game::connection
