#include "corelib/ByteArrayUtil.h"
#include "corelib/CallbackWithArguments.h"
#include "corelib/MathUtils.h"
#include "corelib/ObjectUtil.h"
#include "corelib/Pool.h"
#include "corelib/Set.h"
#include "platform/Error.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace corelib;

TEST(Set, tellsValuesApartByTextAndObjectsByIdentity) {
    Set set;
    EXPECT_TRUE(set.add(5));
    EXPECT_FALSE(set.add("5"));
    EXPECT_TRUE(set.add(true));
    EXPECT_TRUE(set.has("true"));
    EXPECT_FALSE(set.add(5.0));

    const auto first = platform::create<platform::Object>();
    EXPECT_TRUE(set.add(first));
    EXPECT_FALSE(set.add(first));
    EXPECT_TRUE(set.add(platform::create<platform::Object>()));
    EXPECT_EQ(set.size(), 4u);
    EXPECT_FALSE(set.remove("absent"));
    EXPECT_TRUE(set.remove(first));

    EXPECT_TRUE(std::holds_alternative<std::string>(set.toArray().front()));
    for (int left = 3; left > 0; --left)
        set.pop();
    EXPECT_THROW(set.pop(), platform::Error);
    EXPECT_FALSE(set.clear());
}

TEST(Pool, keepsNoMoreThanItMay) {
    int made = 0;
    std::vector<int> thrownAway;
    Pool<int> pool([&] { return ++made; }, [&](int object) { thrownAway.push_back(object); }, {.most = 2, .first = 5});
    EXPECT_EQ(made, 2);
    pool.releaseObject(10);
    EXPECT_EQ(thrownAway, std::vector({10}));
    EXPECT_EQ(pool.getObject(), 2); // Last in, first out.
    pool.getObject();
    EXPECT_EQ(pool.getObject(), 3);
}

TEST(CallbackWithArguments, callsOnceWithTheBoundOnesLast) {
    std::vector<int> heard;
    CallbackWithArguments<int> call([&](int a, int b, int c) { heard = {a, b, c}; }, 2, 3);
    call.applyAndDestroy(1);
    call.applyAndDestroy(7);
    EXPECT_EQ(heard, std::vector({1, 2, 3}));
}

TEST(ObjectUtil, flattensAndPrintsInTheOrderOfAdding) {
    const Properties device = {
        {"os", "x"}, {"cpu", Properties{{"cores", 4}, {"flags", Value::List{1, "a"}}}}, {"off", nullptr}};
    Properties flat = {{"first", 0.5}};
    ObjectUtil::objectToOneDimensionObject(device, flat, "hardware");
    EXPECT_EQ(ObjectUtil::objectToString(flat, "", ": ", ", "),
        "first: 0.5, hardware.os: x, hardware.cpu.cores: 4, hardware.cpu.flags: [1,\"a\"], hardware.off: null");
}

TEST(Properties, surviveJson) {
    const Properties all = {
        {"z", true}, {"a", 1.5}, {"text", "\"я\""}, {"inner", Properties{{"list", Value::List{1, nullptr}}}}};
    const std::string text = Value(all).toJsonText();
    EXPECT_EQ(text, R"({"z":true,"a":1.5,"text":"\"я\"","inner":{"list":[1,null]}})");
    EXPECT_EQ(Value::parseJson(text), Value(all));
    EXPECT_FALSE(Value::parseJson("{\"a\":"));
    EXPECT_TRUE(Value::parseJson(std::string(200'000, '[') + std::string(200'000, ']'))) << "deeper than our stack";
    EXPECT_EQ(Value("\xff").toJsonText(), "\"\xEF\xBF\xBD\""); // Bytes of strangers must not stop a report.
}

TEST(MathUtils, roundsHalvesUpward) {
    const std::tuple<double, int, double> cases[] = {{2.5, 0, 3}, {-2.5, 0, -2}, {1.005, 1, 1}, {1.25, 1, 1.3}};
    for (const auto& [value, places, rounded] : cases)
        EXPECT_DOUBLE_EQ(MathUtils::floatRound(value, places), rounded) << value;
    EXPECT_TRUE(std::isnan(MathUtils::floatFloor(NAN, 1)));
    EXPECT_EQ(MathUtils::inverseLerp(3, 3, 7), 0);
    for (int i = 0; i < 1000; ++i) {
        const double number = MathUtils::randRange(1, 3);
        ASSERT_TRUE(number == 1 || number == 2 || number == 3) << number;
    }
}

TEST(ByteArrayUtil, dumpsBytes) {
    const std::string bytes("\x00\x01\x02\x03\xAB", 5);
    EXPECT_EQ(ByteArrayUtil::toHexStringFull(bytes, 2), "\n00 01 02 03  | AB\npos=2; len=5");
    EXPECT_EQ(ByteArrayUtil::toHexStringFull("", 0), "\npos=0; len=0");
    const std::string line = "41 41 41 41  | ";
    EXPECT_EQ(
        ByteArrayUtil::toHexString(std::string(25, 'A')), "\n" + line + line + line + line + line + "41 41 41 41 \n41");
    EXPECT_EQ(ByteArrayUtil::toPlainString("A\x01\rB", 2, 4), "\nA? | \rB");
}
