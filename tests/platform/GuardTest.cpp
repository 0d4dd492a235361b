#include "platform/Guard.h"

#include "platform/Error.h"
#include "platform/Workers.h"

#include <gtest/gtest.h>

#include <map>

using namespace platform;

namespace shop {

struct Shelf {
    std::map<int, int> prices;
    __attribute__((noinline)) int priceOf(int id) { return prices.at(id); }
};
__attribute__((noinline)) void buy() {
    Shelf().priceOf(7);
}

} // namespace shop

TEST(Guard, errorsOfAnyLibraryTellWhereTheyCameFrom) {
    Loop loop;
    std::vector<EscapedError> errors;
    Guard::setReporter([&](const EscapedError& error) { errors.push_back(error); });
    Guard::run(shop::buy);
    Guard::run([] { throw Error("ours"); });
    Guard::run([] { throw "a text"; });
    const auto work = Workers::run<int>([] { return shop::Shelf().priceOf(1); }, [](int) {});
    loop.settle();
    Guard::setReporter(nullptr);

    ASSERT_EQ(errors.size(), 4u);
    EXPECT_EQ(errors[0].name, "std::out_of_range");
    EXPECT_TRUE(errors[0].stack.starts_with("at shop::Shelf::priceOf()\nat shop::buy()\n")) << errors[0].stack;
    EXPECT_EQ(errors[1].message, "ours");
    EXPECT_TRUE(errors[1].stack.starts_with("at Guard_errorsOfAnyLibrary")) << errors[1].stack;
    EXPECT_EQ(errors[2].message, "a text");
    EXPECT_TRUE(errors[3].stack.starts_with("at shop::Shelf::priceOf()\n")) << errors[3].stack;
}

TEST(Guard, anErrorWhileReportingGoesNoFurther) {
    int reports = 0;
    Guard::setReporter([&](const EscapedError&) {
        ++reports;
        Guard::run([] { throw Error("while reporting"); });
        throw Error("the reporter itself");
    });
    Guard::run([] { throw Error("first"); });
    Guard::run([] { throw Error("second"); });
    Guard::setReporter(nullptr);
    EXPECT_EQ(reports, 2);
}
