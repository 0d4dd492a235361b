#include "proto/Amounts.h"
#include "proto/auth.pb.h"
#include "proto/combat.pb.h"
#include "proto/daily.pb.h"
#include "proto/events.pb.h"
#include "proto/items.pb.h"
#include "proto/main.pb.h"
#include "proto/services.pb.h"
#include "proto/shop.pb.h"
#include "proto/tournaments.pb.h"
#include "sandbox/Files.h"
#include "sandbox/game/DirectClient.h"
#include "sandbox/game/modules/Modules.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

#include <filesystem>
#include <fstream>
#include <limits>

using namespace sandbox::game;
namespace fs = std::filesystem;

namespace {

constexpr int64_t DAY = 86'400'000;

/// A player whose server may end in any way.
class SavingTest : public testing::Test {
protected:
    SavingTest() {
        fs::remove_all(folder);
        fs::create_directories(folder);
        Player& player = server.createPlayer();
        player.deviceKey = "key";
        player.nick = "Player";
        client = std::make_unique<DirectClient>(server, "key");
    }
    ~SavingTest() override {
        client.reset();
        fs::remove_all(folder);
    }

    Player& player() { return server.players().begin()->second; }
    int idOf(int artikulId) { return player().findItem(artikulId)->id; }

    std::shared_ptr<platform::ManualClock> clock = std::make_shared<platform::ManualClock>();
    platform::Loop loop{clock};
    std::string folder = testing::TempDir() + "saving" + std::to_string(getpid());
    GameServer::Options options{
        .stateFile = folder + "/players", .dictionaryFile = DICTIONARIES_FOLDER "/dictionary_en.bin"};
    GameServer server{clock, options};
    std::unique_ptr<DirectClient> client;
};

TEST_F(SavingTest, whatAPlayerIsToldHeHasOutlivesAServerThatIsKilled) {
    using namespace proto;
    server.orders().at("rich").second("now");
    client->ask<daily::getDailyQuestsAndTimer>();
    server.orders().at("quests").second("done");
    server.orders().at("chest").second("502");
    const int questId = player().quests.at(0).id;
    const int cardId = client->ask<shop::shopGetInfo>().items(0).item_id();
    const int offerId = client->ask<tournaments::tournamentShopGetInfo>().items(0).item_id();
    player().dailyGifts.nextGift = clock->wallMilliseconds();
    constexpr int NOTHING = 0;
    const struct {
        const char* what;
        int (DirectClient::*order)(int);
        int id;
    } purchases[] = {
        {"a chest", &DirectClient::order<shop::shopBuyPremiumItem>, 1},
        {"a card", &DirectClient::order<shop::shopBuyItem>, cardId},
        {"an offer", &DirectClient::order<services::buyRewardOption>, 26},
        {"what is in a chest", &DirectClient::order<items::openContainer>, idOf(502)},
        {"a spin", &DirectClient::order<daily::useSlotMachine>, NOTHING},
        {"a better card", &DirectClient::order<items::upgradeItem>, idOf(111)},
        {"a better rune", &DirectClient::order<items::upgradeRune>, idOf(302)},
        {"a quest's reward", &DirectClient::order<daily::finishDailyQuest>, questId},
        {"today's gift", &DirectClient::order<daily::giveDailyReward>, NOTHING},
        {"a tournament's goods", &DirectClient::order<tournaments::tournamentShopBuyItem>, offerId},
    };
    for (const auto& [what, order, id] : purchases) {
        const auto before = player().toJson();
        (*client.*order)(id);
        EXPECT_TRUE(player().toJson() != before) << what;
        GameServer next(clock, options); // The first one has had no chance to end.
        EXPECT_TRUE(next.findPlayer(player().id)->toJson() == player().toJson()) << what;
    }
}

TEST_F(SavingTest, aFullDiskLeavesTheFileAsItWas) {
    server.save();
    const std::string good = sandbox::readFile(options.stateFile);
    EXPECT_NE(good.find("Player"), std::string::npos);
    player().nick = "Another";
    fs::create_symlink("/dev/full", options.stateFile + ".new");
    server.save();
    EXPECT_EQ(sandbox::readFile(options.stateFile), good);
    server.save(); // There is room again.
    EXPECT_NE(sandbox::readFile(options.stateFile).find("Another"), std::string::npos);
}

TEST_F(SavingTest, aFileThatCanNotBeReadIsKept) {
    server.save();
    const std::string good = sandbox::readFile(options.stateFile);
    const std::string damaged[] = {"", good.substr(0, good.size() / 2), "[1, 2]", R"({"players": [{"id": "one"}]})"};
    std::string name = options.stateFile + ".damaged";
    for (size_t i = 0; i < std::size(damaged); ++i) {
        std::ofstream(options.stateFile) << damaged[i];
        {
            GameServer next(clock, options);
            EXPECT_TRUE(next.players().empty());
            next.createPlayer();
        }
        EXPECT_EQ(sandbox::readFile(name), damaged[i]);
        EXPECT_NE(sandbox::readFile(options.stateFile).find("100000"), std::string::npos) << "the new world is written";
        name = options.stateFile + ".damaged" + std::to_string(i + 2);
    }
}

// Who was in the shop and in a duel when the server was a month younger.
TEST_F(SavingTest, aFileOfAnOlderServerIsUnderstood) {
    client->ask<proto::combat::putPvpRequest>();
    loop.advance(10'000);
    server.save();
    auto world = nlohmann::json::parse(sandbox::readFile(options.stateFile));
    auto& duel = world.at("combats").at("running").at(0);
    duel["sides"] = {{player().id, 0}, {101, 3}};
    world.at("players").at(0)["shelf"] = {{"firstCard", 3}, {"until", clock->wallMilliseconds() + DAY}, {"sold", {4}}};
    std::ofstream(options.stateFile) << world;

    GameServer next(clock, options);
    ASSERT_EQ(next.players().size(), 1U);
    DirectClient same(next, "key");
    EXPECT_EQ(same.ask<proto::shop::shopGetInfo>().items_size(), 3);
    EXPECT_EQ(
        same.ask<proto::main::getUserState>().activity().activity(), proto::common::Activities::FIGHTING_IN_COMBAT);
}

TEST_F(SavingTest, aNickIsAText) {
    using namespace proto;
    const std::string noText = "Pla\xFFyer";
    for (const std::string& nick : {noText, std::string("   "), std::string("Somebody ")}) {
        services::changeUserInfo::Request change;
        change.mutable_user_info()->set_nick(nick);
        EXPECT_LT(client->ask<services::changeUserInfo>(change).error_code(), 0) << nick;
        auth::registerByDevice::Request newcomer;
        newcomer.mutable_register_info()->set_nick(nick);
        EXPECT_LT(client->ask<auth::registerByDevice>(newcomer).error_code(), 0) << nick;
    }
    player().socialId = noText; // What slips through all the same keeps nobody from saving.
    server.save();
    GameServer next(clock, options);
    EXPECT_EQ(next.findPlayer(player().id)->nick, "Player");
}

TEST_F(SavingTest, anOfferToOnePlayerIsSoldOnceWhileItStands) {
    using namespace proto;
    constexpr int SURPRISE = 45;
    const auto buy = [&] { return client->order<services::buyRewardOption>(SURPRISE); };
    server.orders().at("rich").second("now");
    EXPECT_LT(buy(), 0) << "nobody has offered it";
    server.orders().at("offer").second("45");
    EXPECT_EQ(buy(), 0);
    EXPECT_LT(buy(), 0) << "once";
    server.orders().at("offer").second("45");
    clock->advance(DAY);
    EXPECT_LT(buy(), 0) << "its time is over";
}

TEST_F(SavingTest, numbersAtTheEdgeAreRefused) {
    using namespace proto;
    for (const int id : {std::numeric_limits<int>::min(), std::numeric_limits<int>::max(), -1, 0}) {
        EXPECT_LT(client->order<shop::shopBuyItem>(id), 0);
        EXPECT_LT(client->order<shop::shopBuyPremiumItem>(id), 0);
        EXPECT_LT(client->order<tournaments::tournamentShopBuyItem>(id), 0);
        items::getConvertedPrice::Request price;
        price.add_price(id);
        const auto converted = client->ask<items::getConvertedPrice>(price);
        EXPECT_GE(Amounts::at(converted.converted_price(), common::Resources::DIAMONDS), 0);
    }
}

} // namespace
