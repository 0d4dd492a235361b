#include "proto/Codec.h"

#include "proto/Command.h"
#include "proto/Names.h"
#include "proto/auth.pb.h"
#include "proto/combat.pb.h"
#include "proto/common.pb.h"
#include "proto/dictionary.pb.h"
#include "proto/services.pb.h"

#include <gmock/gmock.h>

using namespace proto;
using namespace std::string_literals;

TEST(Codec, writesTheBytesOfTheProtocol) {
    common::DefaultResponse refused;
    refused.set_error_code(-401);
    EXPECT_EQ(Codec::encode(refused), "\x08\xa1\x06");

    common::Reward reward;
    EXPECT_EQ(Codec::encode(reward), "\x08\0"s) << "a required field travels though nobody set it";
    reward.set_reward_id(1);
    reward.add_params(0);
    reward.add_params(100);
    EXPECT_EQ(Codec::encode(reward), "\x08\x01\x12\x02\0\x64"s);

    RequestOf<combat::getMatchmakingHints> hints;
    EXPECT_EQ(Codec::encode(hints), "\x08\0"s) << "it names nobody, and the server can't read it without him";
}

TEST(Codec, refusesWhatTheProtocolForbidsAndForgivesTheRest) {
    const struct {
        std::string bytes;
        std::string error;
    } cases[] = {
        {"", ""},
        {"\x08\x02", ""},
        {"\x08\x02\x08\x04", "Bad data format: DefaultResponse.errorCode cannot be set twice."},
        {"\x50\x01\x08\x02", ""},                 // An unknown number.
        {"\x53\x08\x02", "Invalid wire type: 3"}, // An unknown group.
        {"\x12\x05"
         "ab",
            "The data ends too early"},
        {"\x08", "The data ends too early"},
        {"\x55\x01", "The data ends too early"},
    };
    for (const auto& [bytes, error] : cases) {
        common::DefaultResponse response;
        EXPECT_EQ(Codec::decode(bytes, response), error) << testing::PrintToString(bytes);
    }
}

TEST(Codec, tellsWhatIsWrongInsideAMessage) {
    const struct {
        std::string bytes; // Of an item: reward 1 with its parameters 2.
        std::string error;
    } cases[] = {
        {"\x0a\x02\x08\x01", ""},
        {"\x0a\x02\x08\x01\x0a\x02\x08\x01", "Bad data format: RefundedReward.reward cannot be set twice."},
        {"\x0a\x04\x08\x01\x08\x01", "Bad data format: Reward.rewardId cannot be set twice."},
        {"\x0a\x03\x08\x01", "Invalid message length: 3"},
        {"\x0a\x01\x08\x01", "Invalid nested message"},
        {"\x0a\x04\x12\x05\x02\x03", "Invalid message length: 5"},
        {"\x0a\x04\x12\x02\x02\x83", "Invalid packed repeated data"},
        {"\x0a\x02\x0b\x01", "Invalid wire type: 3"},
    };
    for (const auto& [bytes, error] : cases) {
        common::RefundedReward reward;
        EXPECT_EQ(Codec::decode(bytes, reward), error) << testing::PrintToString(bytes);
    }
}

TEST(Codec, readsRepeatedNumbersInEitherFormAndDropsForeignFields) {
    common::Reward reward;
    EXPECT_EQ(Codec::decode("\x10\x01\x12\x02\x02\x03\x10\x04"s, reward), "");
    EXPECT_THAT(reward.params(), testing::ElementsAre(1, 2, 3, 4)) << "one list, in the order of coming";

    EXPECT_EQ(Codec::decode("\x08\x05\x50\x01\x5a\x01x"s, reward), "");
    EXPECT_EQ(Codec::encode(reward), "\x08\x05");
}

TEST(Codec, tellsAMessageInOneLineWithoutItsSecrets) {
    services::changeUserInfo::Request request;
    request.mutable_user_info()->set_cult_id(3);
    EXPECT_EQ(Codec::toText(request), "user_info{cult_id:3}");

    auth::LoginResponse login;
    login.set_session_id("secret \"1\"");
    EXPECT_EQ(Codec::toText(login).find("secret"), std::string::npos);
    EXPECT_NE(
        Codec::toText(login, Codec::Credentials::SHOWN).find("session_id:\"secret \\\"1\\\"\""), std::string::npos);

    combat::GameOverEvent over;
    over.set_combat_type(combat::gameOverEvent::CombatType::PVE_COMBAT);
    EXPECT_EQ(Codec::toText(over), "combat_type:PVE_COMBAT");
    over.set_combat_type(99);
    EXPECT_EQ(Codec::toText(over), "combat_type:99");
}

TEST(Names, nameCommandsEventsAndErrors) {
    EXPECT_EQ(Names::command(2, 2), "Ping");
    EXPECT_EQ(Names::command(1, 13), "GetUserIdByMergeKey");
    EXPECT_EQ(Names::command(99, 1), "unknown");
    EXPECT_EQ(Names::command(2, 99), "unknown");
    EXPECT_EQ(Names::moduleOf(services::activatePromoCode::descriptor()), services::ModId::MODULE_ID);
    EXPECT_EQ(Names::commandOf(services::activatePromoCode::descriptor()), services::CommandIds::ACTIVATE_PROMO_CODE);
    EXPECT_EQ(Names::constant(services::activatePromoCode::Errors::Value_descriptor(), -3), "ActivationsNumExceeded");
    EXPECT_EQ(Names::constant(services::activatePromoCode::Errors::Value_descriptor(), -99), "unknown");
    EXPECT_EQ(Names::eventClass(5, 1), "proto.events.NewEventEvent");
    EXPECT_NE(Names::newEvent(5, 1), nullptr);
    EXPECT_EQ(Names::newEvent(2, 9), nullptr) << "an event whose body nobody ever defined";
}

TEST(Codec, readsBackWhatItWrites) {
    // Found by trying millions of damaged messages.
    const std::string cases[] = {
        "\x5a\x00"s, // A quality without its factor, which is no number then.
    };
    for (const auto& bytes : cases) {
        main::DictionaryData data;
        ASSERT_EQ(Codec::decode(bytes, data), "");
        const std::string text = Codec::toText(data);
        main::DictionaryData again;
        EXPECT_EQ(Codec::decode(Codec::encode(data), again), "");
        EXPECT_EQ(Codec::toText(again), text) << testing::PrintToString(bytes);
    }
}
