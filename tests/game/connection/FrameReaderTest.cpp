#include "game/connection/FrameReader.h"

#include <gtest/gtest.h>

using namespace game::connection;
using Texts = std::vector<std::string>;

namespace {

std::string number(uint64_t value, int size) {
    std::string bytes;
    for (int i = 0; i < size; ++i)
        bytes += char(value >> (8 * i));
    return bytes;
}

std::string frame(uint32_t commandNumber, const std::string& content) {
    return number(commandNumber, 4) + number(0x0102030405060708, 8) + number(content.size(), 4) + content;
}

Texts messagesFrom(const Texts& arrivals) {
    FrameReader reader;
    Texts messages;
    ServerFrame message;
    for (const auto& bytes : arrivals) {
        reader.append(bytes);
        while (reader.next(message) == FrameState::READY) {
            EXPECT_EQ(message.timestamp, 0x0102030405060708u);
            messages.push_back(std::to_string(message.commandNumber) + message.content);
        }
    }
    return messages;
}

} // namespace

TEST(FrameReader, deliversTheSameMessagesHoweverTheBytesAreCut) {
    const std::string stream = frame(7, "answer") + frame(8, "") + frame(0, "event");
    for (size_t cut = 0; cut <= stream.size(); ++cut)
        EXPECT_EQ(messagesFrom({stream.substr(0, cut), stream.substr(cut)}), Texts({"7answer", "8", "0event"})) << cut;
}

TEST(FrameReader, refusesOnlyFramesOverTheLimit) {
    EXPECT_EQ(messagesFrom({frame(1, std::string(666000, 'x'))}).size(), 1u);
    FrameReader reader;
    reader.append(frame(5, "") + number(6, 4) + number(0, 8) + number(666001, 4));
    ServerFrame message;
    EXPECT_EQ(reader.next(message), FrameState::READY);
    EXPECT_EQ(reader.next(message), FrameState::BROKEN);
    EXPECT_EQ(reader.brokenCommandNumber(), 6u);
    EXPECT_EQ(reader.brokenSize(), 666001u);
    reader.append(frame(5, ""));
    EXPECT_EQ(reader.next(message), FrameState::BROKEN) << "nothing can be read behind it";
}
