#include "platform/formats/Digest.h"

#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

namespace platform {

namespace {

constexpr std::array<int, 16> SHIFTS{7, 12, 17, 22, 5, 9, 14, 20, 4, 11, 16, 23, 6, 10, 15, 21};

using State = std::array<uint32_t, 4>;

void mix(State& state, const uint8_t* block) {
    std::array<uint32_t, 16> words;
    for (size_t i = 0; i < 16; ++i)
        words[i] = uint32_t(block[i * 4]) | uint32_t(block[i * 4 + 1]) << 8 | uint32_t(block[i * 4 + 2]) << 16 |
                   uint32_t(block[i * 4 + 3]) << 24;
    auto [a, b, c, d] = state;
    for (uint32_t i = 0; i < 64; ++i) {
        const uint32_t round = i / 16;
        const uint32_t f = round == 0   ? (b & c) | (~b & d)
                           : round == 1 ? (d & b) | (~d & c)
                           : round == 2 ? b ^ c ^ d
                                        : c ^ (b | ~d);
        const uint32_t word = round == 0 ? i : round == 1 ? 5 * i + 1 : round == 2 ? 3 * i + 5 : 7 * i;
        const auto constant = uint32_t(std::floor(std::abs(std::sin(double(i + 1))) * 4294967296.0));
        const uint32_t sum = a + f + constant + words[word % 16];
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, SHIFTS[round * 4 + i % 4]);
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d};
}

} // namespace

std::string md5(std::string_view bytes) {
    std::string padded(bytes);
    padded += '\x80';
    padded.resize((padded.size() + 8 + 63) / 64 * 64 - 8);
    const uint64_t bits = uint64_t(bytes.size()) * 8;
    for (int i = 0; i < 8; ++i)
        padded += char(bits >> (8 * i));

    State state{0x67452301, 0xefcdab89, 0x98badcfe, 0x10325476};
    for (size_t at = 0; at < padded.size(); at += 64)
        mix(state, reinterpret_cast<const uint8_t*>(padded.data()) + at);
    std::string text;
    for (const uint32_t part : state)
        for (int i = 0; i < 4; ++i) {
            text += "0123456789abcdef"[part >> (8 * i + 4) & 15];
            text += "0123456789abcdef"[part >> (8 * i) & 15];
        }
    return text;
}

std::string encodeBase64(std::string_view bytes) {
    constexpr const char* DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        const auto byte = [&](size_t at) { return at < bytes.size() ? uint32_t(uint8_t(bytes[at])) : 0u; };
        const uint32_t three = byte(i) << 16 | byte(i + 1) << 8 | byte(i + 2);
        for (size_t digit = 0; digit < 4; ++digit)
            text += digit <= bytes.size() - i ? DIGITS[three >> (18 - 6 * digit) & 63] : '=';
    }
    return text;
}

} // namespace platform
