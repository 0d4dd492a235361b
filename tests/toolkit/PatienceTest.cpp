#include "toolkit/utils/Patience.h"

#include "services/InternetAccessTester.h"
#include "tests/toolkit/DeviceTest.h"

#include <cmath>

using services::InternetAccessTester;

namespace {

class PatienceTest : public tests::DeviceTest {
protected:
    /// After so many seconds, while the internet comes back each `pause` seconds.
    int endAfter(double pause) {
        int ends = 0, seconds = 0;
        const auto patience = platform::create<toolkit::Patience>();
        patience->start([&] { ++ends; });
        for (; ends == 0 && seconds < 100; ++seconds) {
            run(1);
            if (pause > 0 && std::fmod(seconds, pause) == 0)
                InternetAccessTester::getInstance().dispatchEventWith(
                    InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED);
        }
        run(100);
        EXPECT_EQ(ends, 1);
        return seconds;
    }
};

} // namespace

TEST_F(PatienceTest, endsHoweverOftenTheInternetComesAndGoes) {
    EXPECT_EQ(endAfter(0), 10);
    InternetAccessTester::getInstance().testInternetAccess(); // There is no host to ask.
    run(5);
    ASSERT_TRUE(InternetAccessTester::getInstance().isLost());
    EXPECT_EQ(endAfter(0), 25);
    EXPECT_EQ(endAfter(11), 25);
    InternetAccessTester::destroyInstance();
}
