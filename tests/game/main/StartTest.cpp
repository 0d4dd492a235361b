#include "game/core/Core.h"
#include "game/managers/UserManager.h"
#include "proto/auth.pb.h"
#include "proto/main.pb.h"
#include "sandbox/game/Ledger.h"
#include "tests/game/main/ClientTest.h"

#include <cstdlib>
#include <filesystem>
#include <iostream>
#include <random>

using game::managers::UserManager;
using sandbox::LineQuality;
using sandbox::web::WebHost;

namespace {

/// What a player finds when he starts the program. Each start has a process of its own: whoever has started before
/// knows fonts, atlases and pictures already.
class StartTest : public tests::ClientTest {
protected:
    StartTest() {
        GTEST_FLAG_SET(death_test_style, "threadsafe");
        setLine("mobile"); // Seconds are counted here.
    }

    void expectWholeHome(const std::string& name, const std::function<void()>& prepare) {
        SCOPED_TRACE(name);
        EXPECT_EXIT(
            {
                prepare();
                const std::string faults = startAndLook();
                std::cerr << faults << std::endl;
                std::_Exit(faults.empty() ? 0 : 1);
            },
            testing::ExitedWithCode(0), "");
    }
    template <class Command>
    void delay() {
        server->misbehave<Command>({.times = 1, .delayMilliseconds = LATE});
    }

    static constexpr int LATE = 4'000; // After all that is in its place.

private:
    std::string startAndLook() {
        start();
        if (!runUntil([this] { return !server->players().empty(); }, 900))
            return "nobody came: " + shownText();
        auto& player = server->players().begin()->second;
        sandbox::game::Ledger::Amounts price;
        price.Add(5);
        sandbox::game::Ledger(*server, player).charge(price); // Told while the managers begin.
        if (!runToHome(120))
            return "no home screen: " + shownText();
        run(15);
        if (const int missing = missingPictures())
            return std::to_string(missing) + " pictures are missing";
        if (UserManager::getInstance().resources().resourcesRaw() != player.balance)
            return "another balance than the server's";
        return errors.texts;
    }
};

} // namespace

TEST_F(StartTest, ItsPartsMayArriveInAnyOrder) {
    const std::vector<std::pair<const char*, std::function<void()>>> orders{
        {"all before the fonts", [this] { setLine("near"); }},
        {"the dictionary last",
            [this] { webHost.misbehave(WebHost::DICTIONARIES, {.times = 1, .delayMilliseconds = LATE}); }},
        {"the atlases last",
            [this] {
                webHost.editManifest([](std::string text) { // So they are asked for by who shows them.
                    for (size_t at; (at = text.find("/atlas.png|")) != std::string::npos;) {
                        const size_t begin = text.rfind('\n', at) + 1;
                        text.erase(begin, text.find('\n', at) + 1 - begin);
                    }
                    return text;
                });
                webHost.misbehave("/static/assets/common/atlas", {.times = 1, .delayMilliseconds = LATE});
            }},
        {"the login last", [this] { delay<proto::auth::registerByDevice>(); }},
        {"the managers last", [this] { delay<proto::main::getStartUserInfo>(); }},
    };
    for (const auto& [name, prepare] : orders)
        expectWholeHome(name, prepare);
}

/// START_COUNT=100 tries as many, START_SEED=7 others.
TEST_F(StartTest, ItsHostsMayHaveAnyPace) {
    const auto wished = [](const char* name, int otherwise) {
        const char* text = std::getenv(name);
        return text ? std::atoi(text) : otherwise;
    };
    const int first = 1000 * wished("START_SEED", 1);
    for (int seed = first; seed < first + wished("START_COUNT", 2); ++seed)
        expectWholeHome("seed " + std::to_string(seed), [this, seed] {
            std::mt19937 dice{unsigned(seed)};
            const auto anyPace = [&] {
                const int most = int(dice() % 2'001);
                return LineQuality{.leastDelay = most / 2, .mostDelay = most};
            };
            webHost.setLine(anyPace(), unsigned(seed));
            gameHost->setLine(anyPace(), unsigned(seed));
        });
}

TEST_F(StartTest, ItTakesSecondsAndLaterTwo) {
    start();
    ASSERT_TRUE(runToHome(600)) << shownText();
    double bytes = 0;
    for (const auto& request : webHost.requests(WebHost::STATIC)) {
        std::error_code missing;
        const auto size = std::filesystem::file_size(CONTENT_FOLDER + request.path, missing);
        bytes += missing ? 0 : double(size);
    }
    std::cout << "first start: " << loop.now() / 1000.0 << " s, " << webHost.requests().size() << " requests, "
              << bytes / 1e6 << " MB\n";
    EXPECT_LT(loop.now(), 12'000);
    EXPECT_LT(bytes, 20e6);

    constexpr int COUNT = 10;
    int64_t total = 0;
    for (unsigned seed = 1; seed <= COUNT; ++seed) {
        run(30);
        stop();
        setLine("mobile", seed);
        const int64_t begin = loop.now();
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        total += loop.now() - begin;
    }
    std::cout << "later starts: " << double(total) / COUNT / 1000 << " s\n";
    EXPECT_LT(total / COUNT, 2'000);
}

TEST_F(StartTest, ANickThatWasCutWithinALetterKeepsNobodyOut) {
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    server->findPlayer(UserManager::getInstance().userId())->nick = "Ember\xD0"; // And the other half is missing.
    game::core::Core::reinit();
    run(1);
    EXPECT_TRUE(runToHome()) << shownText();
}

TEST_F(StartTest, ASuggestedNickThatWasCutWithinALetterIsTakenWithoutIt) {
    server->on<proto::auth::checkNick>([](auto&, const auto&, auto& answer) {
        answer.set_error_code(proto::auth::registerByDevice::Errors::NICK_INADMISSIBLE);
        answer.add_suggested_nicks("Ember\xD0");
    });
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    EXPECT_EQ(UserManager::getInstance().nick(), "Ember");
}
