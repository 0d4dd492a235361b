#include "proto/Codec.h"
#include "proto/Names.h"
#include "proto/auth.pb.h"
#include "proto/common.pb.h"
#include "proto/services.pb.h"

#include <gtest/gtest.h>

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
}

TEST(Codec, refusesWhatTheProtocolForbidsAndForgivesTheRest) {
    const struct {
        std::string bytes;
        std::string error;
    } cases[] = {
        {"", ""},
        {"\x08\x02", ""},
        {"\x08\x02\x08\x04", "Bad data format: DefaultResponse.errorCode cannot be set twice."},
        {"\x50\x01\x08\x02", ""},                       // An unknown number.
        {"\x53\x08\x02", "Invalid wire type: 3"},       // An unknown group.
        {"\x12\x05" "ab", "Invalid message length: 5"}, // Longer than the data.
        {"\x08", "The data ends too early"},
        {"\x55\x01", "The data ends too early"},
    };
    for (const auto& [bytes, error] : cases) {
        common::DefaultResponse response;
        EXPECT_EQ(Codec::decode(bytes, response), error) << testing::PrintToString(bytes);
    }
    common::Reward reward;
    EXPECT_EQ(Codec::decode("\x10\x01\x12\x02\x02\x03\x10\x04"s, reward), "");
    EXPECT_EQ(reward.params_size(), 4) << "packed and single values of one field are appended in turn";
}

TEST(Codec, tellsAMessageInOneLineWithoutItsSecrets) {
    services::changeUserInfo::Request request;
    request.mutable_user_info()->set_cult_id(3);
    EXPECT_EQ(Codec::toText(request), "user_info{cult_id:3}");

    auth::LoginResponse login;
    login.set_session_id("secret \"1\"");
    EXPECT_EQ(Codec::toText(login).find("secret"), std::string::npos);
    EXPECT_NE(Codec::toText(login, Codec::Credentials::SHOWN).find("session_id:\"secret \\\"1\\\"\""), std::string::npos);
}

TEST(Names, nameCommandsEventsAndErrors) {
    EXPECT_EQ(Names::command(2, 2), "Ping");
    EXPECT_EQ(Names::command(1, 13), "GetUserIdByMergeKey");
    EXPECT_EQ(Names::command(99, 1), "unknown");
    EXPECT_EQ(Names::command(2, 99), "");
    EXPECT_EQ(Names::constant(services::activatePromoCode::Errors::Value_descriptor(), -3), "ActivationsNumExceeded");
    EXPECT_EQ(Names::constant(services::activatePromoCode::Errors::Value_descriptor(), -99), "unknown");
    EXPECT_EQ(Names::eventClass(5, 1), "proto.events.NewEventEvent");
    EXPECT_NE(Names::newEvent(5, 1), nullptr);
    EXPECT_EQ(Names::newEvent(2, 9), nullptr) << "an event whose body nobody ever defined";
}
