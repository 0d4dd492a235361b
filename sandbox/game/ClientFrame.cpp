#include "sandbox/game/ClientFrame.h"

namespace sandbox::game {

namespace {

constexpr size_t COMMAND_ID = 2; // Bytes, and a part of the content.

uint32_t readNumber(const std::string& bytes, size_t at, int size) {
    uint32_t number = 0;
    for (int i = 0; i < size; ++i)
        number |= uint32_t(uint8_t(bytes[at + size_t(i)])) << (8 * i);
    return number;
}

void append(std::string& bytes, uint64_t number, int size) {
    for (int i = 0; i < size; ++i)
        bytes += char(number >> (8 * i) & 0xFF);
}

} // namespace

ClientFrame::State ClientFrame::takeFrom(std::string& bytes) {
    if (bytes.size() < 2)
        return State::INCOMPLETE;
    const size_t session = 2 + readNumber(bytes, 0, 2);
    const size_t content = session + 10;
    if (bytes.size() < content)
        return State::INCOMPLETE;
    const size_t size = readNumber(bytes, session + 6, 4);
    if (size < COMMAND_ID || size > MOST_CONTENT)
        return State::BROKEN;
    if (bytes.size() < content + size)
        return State::INCOMPLETE;
    sessionId = bytes.substr(2, session - 2);
    moduleId = int16_t(readNumber(bytes, session, 2));
    number = readNumber(bytes, session + 2, 4);
    commandId = int16_t(readNumber(bytes, content, 2));
    message = bytes.substr(content + COMMAND_ID, size - COMMAND_ID);
    bytes.erase(0, content + size);
    return State::READY;
}

std::string ClientFrame::toBytes() const {
    std::string bytes;
    append(bytes, sessionId.size(), 2);
    bytes += sessionId;
    append(bytes, uint64_t(moduleId), 2);
    append(bytes, number, 4);
    append(bytes, COMMAND_ID + message.size(), 4);
    append(bytes, uint64_t(commandId), 2);
    return bytes + message;
}

} // namespace sandbox::game
