#include "sandbox/game/DirectClient.h"

#include <cstdint>

using namespace sandbox::game;

/// Whatever comes over a line, and whatever a player asks for, in any order: the server lives on. Inputs are bytes of a
/// line when they begin with 0, else commands: module, command, length, message.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const auto clock = std::make_shared<platform::ManualClock>();
    static platform::Loop loop(clock);
    GameServer server(clock, {.dictionaryFile = DICTIONARIES_FOLDER "/dictionary_en.bin"});
    server.createPlayer().deviceKey = "key";
    server.orders().at("rich").second("now");
    DirectClient client(server, "key");

    std::string_view input(reinterpret_cast<const char*>(data), size);
    if (input.starts_with('\0')) {
        input.remove_prefix(1);
        server.handleBytes(client, input);
        return 0;
    }
    while (input.size() >= 3) {
        const size_t length = std::min(size_t(uint8_t(input[2])), input.size() - 3);
        client.send(uint8_t(input[0]), uint8_t(input[1]), std::string(input.substr(3, length)));
        input.remove_prefix(3 + length);
        loop.advance(1'000);
    }
    return 0;
}
