#include "corelib/console/DebugCommand.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace corelib;
using testing::ElementsAre;

namespace {

/// What the console said of a line: the last record of the log.
std::string resultOf(const std::string& line) {
    Console::executeCommand(line);
    const auto& body = Logger::messages().back()->body;
    const std::string_view sign = "executed with result: ";
    const size_t at = body.find(sign);
    return at == std::string::npos ? "" : body.substr(at + sign.size());
}

} // namespace

TEST(Console, findsAndRunsCommands) {
    Console::Arguments heard;
    Console::registerCommand("shop", [&](const Console::Arguments& arguments) {
        heard = arguments;
        if (arguments.size() > 2)
            throw std::runtime_error("too many");
        return !arguments.empty();
    });
    EXPECT_EQ(resultOf("  shop   open  chest "), "success");
    EXPECT_THAT(heard, ElementsAre("open", "chest"));
    EXPECT_EQ(resultOf("shop"), "argument error");
    EXPECT_THAT(resultOf("shop 1 2 3"), testing::HasSubstr("too many"));
    EXPECT_EQ(resultOf("shopping"), "command not exist!");
    EXPECT_EQ(resultOf("filter"), "argument error");
    EXPECT_EQ(resultOf("gc"), "success");
}

TEST(Console, switchesDebugTargets) {
    std::string heard;
    DebugCommand::registerBooleanCallback("fps", [&](bool isOn) { heard += isOn ? "+" : "-"; });
    const std::pair<const char*, const char*> cases[] = {
        {"debug  fps   on", "success"},
        {"debug fps 0 more", "success"},
        {"debug fps ON", "argument error"},
        {"debug fps", "argument error"},
        {"debug nobody", "argument error"},
        {"debug", "argument error"},
    };
    for (const auto& [line, result] : cases)
        EXPECT_EQ(resultOf(line), result) << line;
    EXPECT_EQ(heard, "+-");
    DebugCommand::unregisterTargetCallback("fps");
    EXPECT_EQ(resultOf("debug fps on"), "argument error");
}

TEST(Console, forgetsCommandsOfThoseWhoAreGone) {
    auto owner = platform::create<platform::Object>();
    Console::registerCommand("clear", {owner.get(), [] { return false; }});
    EXPECT_EQ(resultOf("clear"), "argument error"); // Hides the console's own.
    owner->dispose();
    EXPECT_EQ(resultOf("clear"), "success");
}

TEST(Console, walksThroughItsHistory) {
    for (const char* line : {"one", "two", "two", " two ", "one"})
        Console::executeCommand(line);
    Console::executeCommand("  ");
    std::vector<std::string> lines;
    for (const int delta : {-1, -1, -1, 1, 1, 1})
        lines.push_back(Console::getPrevCommand(delta));
    EXPECT_EQ(lines[0], "one");
    EXPECT_EQ(lines[1], "two");
    EXPECT_EQ(lines[2], "one");
    EXPECT_EQ(lines[5], "one"); // Down at the newest stays there.
}
