#include "game/combat/model/CombatMessageData.h"

#include <cstdint>

/// What is said in a duel and while one waits for it may be any text.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const std::string json(reinterpret_cast<const char*>(data), size);
    game::combat::MessageContent::parse(json);
    if (const auto message = game::combat::CombatMessageData::parse(json))
        message->isTimeless();
    return 0;
}
