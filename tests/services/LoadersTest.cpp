#include "platform/formats/Picture.h"
#include "services/Configuration.h"
#include "services/InternetAccessTester.h"
#include "services/SmartLoader.h"
#include "services/SmartURLLoader.h"
#include "services/files/MobileFilesManager.h"
#include "tests/services/ServicesTest.h"

using namespace services;
using sandbox::web::Trouble;
using sandbox::web::WebHost;

namespace {

class LoadersTest : public ServicesTest {
protected:
    /// "+" and the answer, or "-".
    std::string outcomeOf(const std::string& base, const std::string& url, const SmartURLLoader::Options& options) {
        std::string outcome;
        platform::create<SmartURLLoader>(
            [&](const std::string& relative, std::string& data) { outcome += "+" + relative + data; },
            [&](const std::string& relative) { outcome += "-" + relative; })
            ->smartLoad(base, url, options);
        EXPECT_TRUE(until([&] { return !outcome.empty(); }));
        return outcome;
    }
    std::string staticPath = Configuration::getInstance().staticPath();
};

} // namespace

TEST_F(LoadersTest, fewBytesAreNoFileButMayBeAText) {
    using Format = SmartURLLoader::DataFormat;
    host.putStaticFile("nine", "123456789");
    host.putStaticFile("ten", "1234567890");
    EXPECT_EQ(outcomeOf(staticPath, "nine", {.dataFormat = Format::BINARY}), "-nine");
    EXPECT_EQ(outcomeOf(staticPath, "ten", {.dataFormat = Format::BINARY}), "+ten1234567890");
    EXPECT_EQ(outcomeOf("", staticPath + "/nine", {.dataFormat = Format::TEXT}), "+" + staticPath + "/nine123456789");
}

TEST_F(LoadersTest, aRequestThatWasGivenUpTellsNobody) {
    host.putStaticFile("file", "1234567890");
    bool wasTold = false;
    const auto loader = platform::create<SmartURLLoader>([&] { wasTold = true; }, [&] { wasTold = true; });
    loader->smartLoad(staticPath, "file");
    loader->dispose();
    loader->smartLoad(staticPath, "file");
    pass(40'000);
    EXPECT_FALSE(wasTold);
}

TEST_F(LoadersTest, aRequestThatNobodyHoldsLastsAsLongAsAnAnswerMayCome) {
    host.misbehave("/", {.isSilent = true});
    std::weak_ptr<SmartURLLoader> loader;
    {
        const platform::Loop own(clock);
        const auto made = platform::create<SmartURLLoader>();
        made->smartLoad(staticPath, "file");
        loader = made;
    }
    EXPECT_TRUE(loader.expired());
}

TEST_F(LoadersTest, theProbeTellsLossOnceAndEachReturn) {
    auto& tester = InternetAccessTester::getInstance();
    std::string heard;
    tester.addEventListener(InternetAccessTester::EVENT_INTERNET_ACCESS_LOST, [&] { heard += "-"; });
    tester.addEventListener(InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED, [&] { heard += "+"; });

    EXPECT_TRUE(tester.isAvailable());
    tester.testInternetAccess();
    tester.testInternetAccess();
    EXPECT_FALSE(tester.isAvailable());
    EXPECT_TRUE(until([&] { return tester.isAvailable(); }));

    // Another status than 200 is no access either, and an empty answer must not end the asking.
    for (const Trouble& trouble : {Trouble{.status = 404}, Trouble{.status = 204}, Trouble{.status = 500}}) {
        host.misbehave(WebHost::PROBE, trouble);
        tester.testInternetAccess();
        pass(InternetAccessTester::REPEAT_DELAY_MS * 2);
        EXPECT_FALSE(tester.isAvailable()) << trouble.status;
    }
    host.behave();
    pass(InternetAccessTester::REPEAT_DELAY_MS + 250);
    EXPECT_TRUE(until([&] { return tester.isAvailable(); }));
    EXPECT_EQ(heard, "+-+");
}

TEST_F(LoadersTest, decodesPicturesAside) {
    MobileFilesManager::init();
    platform::Bitmap red(3, 2);
    for (size_t i = 0; i < red.pixels.size(); i += 4)
        red.pixels[i] = red.pixels[i + 3] = 255;
    host.putStaticFile("red.png", platform::encodePng(red));
    host.putStaticFile("broken.png", platform::encodePng(red).substr(0, 40));

    std::string outcome;
    const auto complete = [&](const std::string& url, platform::Bitmap& content) {
        outcome += "+" + url;
        EXPECT_EQ(content.pixels, red.pixels);
    };
    const auto fail = [&](const std::string& url) { outcome += "-" + url; };
    SmartLoader::loadStaticFile("red.png?v=1", complete, fail);
    EXPECT_TRUE(until([&] { return outcome == "+red.png?v=1"; })) << outcome;
    outcome.clear();
    SmartLoader::loadStaticFile("broken.png", complete, fail);
    EXPECT_TRUE(until([&] { return outcome == "-broken.png"; })) << outcome;
    outcome.clear();
    SmartLoader::loadClientFile("absent.png", complete, fail);
    EXPECT_TRUE(until([&] { return outcome == "-absent.png"; })) << outcome;
    outcome.clear();
    SmartLoader::loadStaticFile("red.png", complete, fail)->dispose();
    pass(1000);
    EXPECT_EQ(outcome, "");
}
