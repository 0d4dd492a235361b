#include "game/connection/FrameReader.h"

namespace game::connection {

namespace {

// Command number, low and high half of the timestamp, length of the content: four little-endian numbers.
constexpr size_t HEADER_SIZE = 16;

} // namespace

void FrameReader::append(std::string_view bytes) {
    if (_position > 0) {
        _bytes.erase(0, _position);
        _position = 0;
    }
    _bytes += bytes;
}

FrameState FrameReader::next(ServerFrame& frame) {
    if (_brokenSize > 0)
        return FrameState::BROKEN;
    if (pendingBytes() < HEADER_SIZE)
        return FrameState::INCOMPLETE;

    const uint32_t size = readNumber(12);
    if (size > MAX_CONTENT_SIZE) {
        _brokenCommandNumber = readNumber(0);
        _brokenSize = size;
        return FrameState::BROKEN;
    }
    if (pendingBytes() < HEADER_SIZE + size)
        return FrameState::INCOMPLETE;

    frame.commandNumber = readNumber(0);
    frame.timestamp = uint64_t(readNumber(8)) << 32 | readNumber(4);
    frame.content.assign(_bytes, _position + HEADER_SIZE, size);
    _position += HEADER_SIZE + size;
    return FrameState::READY;
}

uint32_t FrameReader::readNumber(size_t offset) const {
    uint32_t number = 0;
    for (size_t i = 0; i < 4; ++i)
        number |= uint32_t(uint8_t(_bytes[_position + offset + i])) << (8 * i);
    return number;
}

} // namespace game::connection
