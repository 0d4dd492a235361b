#include "platform/device/Device.h"
#include "tests/launcher/LauncherTest.h"

#include <filesystem>

using namespace testing;

namespace launcher {

using sandbox::web::WebHost;

namespace {

constexpr size_t MEGABYTE = 1 << 20;

} // namespace

class StaticUpdaterTest : public LauncherTest {
protected:
    StaticUpdaterTest() {
        serve("art/sword.png", std::string(5000, 's'));
        serve("art/shield of oak.png", std::string(7000, 'o'));
        serve("sounds/hit.mp3", std::string(3000, 'h'));
    }

    /// The files that one more run of the program fetches, apart from the manifest.
    std::vector<std::string> fetchedByOneRun() {
        host.forgetRequests();
        EXPECT_TRUE(startToGame()) << shownText();
        kill();
        auto paths = fetched();
        std::erase_if(
            paths, [](const std::string& path) { return path.starts_with("manifest.") || path == "probe.txt"; });
        return paths;
    }
};

TEST_F(StaticUpdaterTest, fetchesWhatChangedAndNothingElse) {
    EXPECT_THAT(fetchedByOneRun(), SizeIs(3));
    EXPECT_EQ(storedFiles(), served);

    EXPECT_THAT(fetchedByOneRun(), IsEmpty());
    EXPECT_THAT(fetched(), IsEmpty()) << "an unchanged manifest is not even looked at";

    serve("art/sword.png", std::string(5000, 'S')); // As long as before.
    host.removeStaticFile("sounds/hit.mp3");
    served.erase("sounds/hit.mp3");
    EXPECT_THAT(fetchedByOneRun(), ElementsAre("art/sword.png"));
    EXPECT_EQ(storedFiles(), served);
    EXPECT_FALSE(std::filesystem::exists(folder + "/storage/sounds/hit.mp3.meta"));
}

TEST_F(StaticUpdaterTest, remembersOnlyWhatIsWhole) {
    const sandbox::web::Trouble troubles[] = {{.length = 100}, {.length = 9000}, {.status = 500}, {.cutAfter = 2000}};
    size_t size = 5000;
    for (const auto& trouble : troubles) {
        serve("art/sword.png", std::string(++size, 's'));
        host.misbehave("/static/art/sword.png", trouble);
        EXPECT_THAT(fetchedByOneRun(), Contains("art/sword.png"));
        EXPECT_FALSE(storedFiles().contains("art/sword.png"));
        host.behave();
        EXPECT_THAT(fetchedByOneRun(), ElementsAre("art/sword.png"));
        EXPECT_EQ(storedFiles(), served);
    }
}

TEST_F(StaticUpdaterTest, triesAgainUntilTheManifestIsSound) {
    host.misbehave(WebHost::MANIFEST, {.times = 1, .isDamaged = true});
    host.misbehave(WebHost::MANIFEST, {.times = 1, .instead = std::string("PK\x05\x06") + std::string(18, '\0')});
    EXPECT_THAT(fetchedByOneRun(), SizeIs(3));
    EXPECT_THAT(fetched(), Contains(StartsWith("manifest.")).Times(3));
}

TEST_F(StaticUpdaterTest, keepsItsContentWhenAManifestNamesNoFile) {
    fetchedByOneRun();
    host.editManifest([](const std::string&) { return "nonsense\n"; });
    EXPECT_FALSE(startToGame());
    EXPECT_EQ(storedFiles(), served);
}

TEST_F(StaticUpdaterTest, skipsLinesThatNameNoFileOfOurs) {
    host.editManifest([](const std::string& text) {
        return "nonsense\n../outside|1|5000\n/etc/passwd|1|5000\r\n\n" + text + "art/sword.png|older|1\n";
    });
    EXPECT_THAT(fetchedByOneRun(), SizeIs(3));
    EXPECT_EQ(storedFiles(), served);
}

TEST_F(StaticUpdaterTest, startsAnewWhenTheFormerContentIsPublishedAgain) {
    fetchedByOneRun();
    serve("art/sword.png", std::string(6000, 'n'));
    host.misbehave("/static/art/shield", {.isSilent = true});
    serve("art/shield of oak.png", std::string(6000, 'n'));
    start();
    loop.advance(10'000);
    ASSERT_FALSE(isGameMade());
    kill(); // Between two versions.

    host.behave();
    serve("art/sword.png", std::string(5000, 's'));
    serve("art/shield of oak.png", std::string(7000, 'o'));
    fetchedByOneRun();
    EXPECT_EQ(storedFiles(), served);
}

TEST_F(StaticUpdaterTest, asksBeforeALargeDownloadWithoutWifi) {
    platform::Device::setWifi(false);
    const size_t others = 15'000 + 39; // With the host's own file.
    serve("music.mp3", std::string(5 * MEGABYTE - others, 'm'));
    EXPECT_TRUE(startToGame()) << shownText();
    kill();

    serve("music.mp3", std::string(6 * MEGABYTE, 'n'));
    host.forgetRequests();
    EXPECT_FALSE(startToGame());
    EXPECT_EQ(shownText(), "Load 6.00?\nYes");
    EXPECT_THAT(fetched(), ElementsAre(StartsWith("manifest.")));
    takePicture("question");

    host.misbehave("/static/music.mp3", {.bytesPerSecond = int(MEGABYTE)});
    touchButton(platform::PointerEvent::CANCEL); // By the hand that holds the phone.
    EXPECT_EQ(shownText(), "Load 6.00?\nYes");
    touchButton(platform::PointerEvent::UP);
    loop.advance(3000);
    EXPECT_THAT(shownText(), MatchesRegex("Loading 6.00\n[45].%"));
    takePicture("downloading");
    loop.advance(10'000);
    EXPECT_TRUE(isGameMade());
}

} // namespace launcher
