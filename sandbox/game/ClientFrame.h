#pragma once

#include <cstdint>
#include <string>

namespace sandbox::game {

/// One command as it comes over a line.
struct ClientFrame {
    enum class State { READY, INCOMPLETE, BROKEN };
    /// The largest content that a frame may claim, in both directions.
    static constexpr size_t MOST_CONTENT = 666'000;

    std::string sessionId;
    int moduleId = 0;
    uint32_t number = 0;
    int commandId = 0;
    std::string message;

    /// READY: the first frame has left the bytes and is here. After BROKEN nothing more can be read from them.
    State takeFrom(std::string& bytes);
    std::string toBytes() const;
};

} // namespace sandbox::game
