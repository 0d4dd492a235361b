#include "sandbox/web/WebHost.h"

#include "platform/HttpClient.h"
#include "platform/Loop.h"
#include "platform/formats/Archive.h"
#include "platform/formats/Picture.h"

#include <gmock/gmock.h>
#include <pugixml.hpp>

#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;
using namespace sandbox::web;
using testing::AllOf;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

namespace {

/// What became of a request: status 0 when no whole answer came.
struct Outcome {
    int status = 0;
    std::string body;
    int64_t milliseconds = 0;
};

/// A host with a folder of files and a client, on one loop and a clock turned by hand.
class WebHostTest : public testing::Test {
protected:
    WebHostTest() : folder(fs::temp_directory_path() / ("web_host_" + std::to_string(getpid()))) {
        fs::create_directories(folder / "art/deep");
        write("art/deep/hero.png", "a hero in the deep");
        write("sound.ogg", "the sound of a coin");
        host = std::make_unique<WebHost>(WebHost::Options{.staticFolder = folder.string(), .dictionaryFolder = ""});
    }
    ~WebHostTest() override { fs::remove_all(folder); }

    void write(const std::string& path, const std::string& text) { std::ofstream(folder / path) << text; }

    Outcome ask(const platform::HttpRequest& request) {
        Outcome outcome;
        bool isOver = false;
        const int64_t start = loop.now();
        const auto call = platform::HttpClient::send(
            request, {.completed =
                             [&](std::string& body) {
                                 isOver = true;
                                 outcome.body = body;
                             },
                         .failed = [&](const platform::HttpHandlers::Failure&) { isOver = true; },
                         .status = [&](int status) { outcome.status = status; }});
        for (int step = 0; step < 100 && !isOver; ++step)
            loop.advance(10);
        outcome.milliseconds = loop.now() - start;
        if (!isOver)
            outcome.status = 0;
        return outcome;
    }
    Outcome get(const std::string& path) { return ask({.url = host->address() + path}); }
    std::string textAt(const std::string& path) { return get(path).body; }
    pugi::xml_document configuration() {
        pugi::xml_document document;
        document.load_string(textAt("/mobile/client_config/1.2.3?r=5").c_str());
        return document;
    }

    platform::Loop loop{std::make_shared<platform::ManualClock>()};
    fs::path folder;
    std::unique_ptr<WebHost> host;
};

TEST_F(WebHostTest, leadsFromTheConfigurationToEveryFile) {
    const auto document = configuration();
    const auto root = document.document_element();
    const std::string base = root.child("content").child_value("static");
    ASSERT_TRUE(base.starts_with(host->address()));
    const std::string path = base.substr(host->address().size());
    std::string manifest = root.child("urls").child_value("manifest");
    ASSERT_THAT(manifest, HasSubstr("{atf}"));
    manifest.replace(manifest.find("{atf}"), 5, "etc1");

    EXPECT_NE(textAt(path + "/" + root.child("urls").child_value("internetTest")), "");
    const auto archive = platform::ZipArchive::read(textAt(path + "/" + manifest));
    ASSERT_TRUE(archive);
    std::istringstream lines(archive->entries().at(0).bytes);
    std::vector<std::string> files;
    for (std::string file, version, size; std::getline(lines, file, '|');) {
        std::getline(lines, version, '|');
        std::getline(lines, size);
        EXPECT_EQ(textAt(path + "/" + file + "?v=" + version).size(), std::stoul(size)) << file;
        files.push_back(file);
    }
    EXPECT_THAT(files, testing::ElementsAre("art/deep/hero.png", "probe.txt", "sound.ogg"));
}

TEST_F(WebHostTest, tellsOfAFileThatChangedOnTheDisk) {
    const auto manifestAddress = [this] {
        return std::string(configuration().document_element().child("urls").child_value("manifest"));
    };
    const std::string before = host->manifestText();
    const std::string addressBefore = manifestAddress();
    EXPECT_EQ(manifestAddress(), addressBefore);

    write("sound.ogg", "the noise of a coin");
    fs::last_write_time(folder / "sound.ogg", fs::file_time_type::clock::now() + std::chrono::seconds(1));
    EXPECT_NE(manifestAddress(), addressBefore);
    EXPECT_NE(host->manifestText(), before);
    EXPECT_EQ(textAt("/static/sound.ogg"), "the noise of a coin");
}

TEST_F(WebHostTest, servesPicturesUnderTheNamesOfCompressedOnesToo) {
    host->putStaticFile("ui/atlas.png", "the atlas' picture");
    host->putStaticFile("fire.zip", "an animation of fire");
    EXPECT_EQ(textAt("/static/ui/atlas.etc2.atf?v=3"), "the atlas' picture");
    EXPECT_EQ(textAt("/static/fire.dxt.zip"), "an animation of fire");
}

TEST_F(WebHostTest, tellsEachPhoneTheFilesThatItAsksFor) {
    const auto manifest = [this](const std::string& query) {
        return platform::ZipArchive::read(textAt("/static/manifest.etc2.zip?v=1" + query))->entries().at(0).bytes;
    };
    const std::string compressed = folder.string() + "_compressed";
    host = std::make_unique<WebHost>(
        WebHost::Options{.staticFolder = folder.string(), .dictionaryFolder = "", .compressedFolder = compressed});
    host->putStaticFile("ui/atlas.png", "the atlas' picture");
    host->putStaticFile("fire.zip", "an animation of fire");
    const std::string plain = manifest("&textures=plain");
    EXPECT_THAT(plain, AllOf(HasSubstr("ui/atlas.png|"), HasSubstr("fire.zip|"), Not(HasSubstr("etc2"))));

    fs::create_directories(compressed);
    std::ofstream(compressed + "/fire.etc2.zip") << "fire in blocks";
    const std::string phones = manifest("");
    EXPECT_THAT(phones, AllOf(HasSubstr("ui/atlas.etc2.atf|"), HasSubstr("sound.ogg|"), Not(HasSubstr("atlas.png"))));
    EXPECT_THAT(phones, ContainsRegex("fire\\.etc2\\.zip\\|[0-9]+\\|14\n"));
    EXPECT_EQ(textAt("/static/fire.etc2.zip"), "fire in blocks");
    EXPECT_EQ(textAt("/static/fire.dxt.zip"), "an animation of fire");
    EXPECT_EQ(textAt("/static/fire.zip"), "an animation of fire");
    fs::remove_all(compressed);
}

/// A phone that is told the plain picture's size finds the compressed one damaged, and fetches it with each start.
TEST_F(WebHostTest, tellsTheSizeOfWhatAPhoneFetchesBeforeItBegins) {
    const fs::path plain = folder / "static/assets/common", compressed = folder / "compressed/assets/common";
    for (const auto& path : {plain, compressed})
        fs::create_directories(path);
    fs::copy(CONTENT_FOLDER "/manifest.list", folder);
    std::ofstream(plain / "atlas.png") << "pixels";
    std::ofstream(plain / "later.png") << "pixels";
    std::ofstream(compressed / "atlas.etc2.atf") << "pixels in blocks";
    host = std::make_unique<WebHost>(WebHost::Options{.staticFolder = (folder / "static").string(),
        .dictionaryFolder = "",
        .compressedFolder = (folder / "compressed").string()});
    const auto manifest = platform::ZipArchive::read(textAt("/static/manifest.etc2.zip?v=1"))->entries().at(0).bytes;
    EXPECT_THAT(manifest, ContainsRegex("assets/common/atlas\\.etc2\\.atf\\|[0-9]+\\|16\n"));
    EXPECT_THAT(manifest, Not(HasSubstr("later.png")));
}

/// From 5 MB on, a phone without Wi-Fi asks its player before the first start.
TEST_F(WebHostTest, aPhoneFetchesLittleBeforeItBegins) {
    host =
        std::make_unique<WebHost>(WebHost::Options{.staticFolder = CONTENT_FOLDER "/static", .dictionaryFolder = ""});
    std::istringstream lines(host->manifestText());
    size_t plain = 0, compressed = 0;
    for (std::string file, version, size; std::getline(lines, file, '|');) {
        std::getline(lines, version, '|');
        std::getline(lines, size);
        plain += std::stoul(size);
        if (!file.ends_with(".png"))
            continue;
        const auto picture = platform::decodePicture(textAt("/static/" + file));
        ASSERT_TRUE(picture) << file;
        compressed += picture->pixels.size() / 4 * 4 / 3; // A byte for each pixel, with the smaller copies.
    }
    EXPECT_GT(plain, 0);
    EXPECT_LT(plain, 5 << 20);
    EXPECT_LT(compressed, 5 << 20);
}

TEST_F(WebHostTest, staysInsideItsFolder) {
    const std::string secret = folder.filename().string() + "_secret";
    std::ofstream(folder.parent_path() / secret) << "nobody's business";
    for (const char* way : {"%2e%2e/", "art/%2e%2e/%2e%2e/", "%2ftmp/", "%2e%2e%2f"})
        EXPECT_EQ(get(std::string(WebHost::STATIC) + way + secret).status, 404) << way;
    EXPECT_EQ(get(std::string(WebHost::STATIC) + "%2e%2e/" + std::string(60'000, 'a')).status, 404);
    fs::remove(folder.parent_path() / secret);
}

TEST_F(WebHostTest, takesAnyNumberOfSlashesForOne) {
    EXPECT_EQ(get(std::string(60'000, '/') + std::string(WebHost::PROBE)).status, 200);
}

TEST_F(WebHostTest, misbehavesAsAskedAndThenBehaves) {
    const std::string path = "/static/sound.ogg";
    const std::string whole = "the sound of a coin";
    struct Case {
        const char* name;
        Trouble trouble;
        int status;
        std::string body;
        int64_t leastMilliseconds = 0;
    };
    const std::vector<Case> cases{
        {"error status", {.status = 503}, 503, ""},
        {"log-in page", {.instead = "<html>Log in!"}, 200, "<html>Log in!"},
        {"shortened", {.length = 9}, 200, "the sound"},
        {"too long", {.length = 21}, 200, whole + "##"},
        {"cut", {.cutAfter = 5}, 200, ""},
        {"silent", {.isSilent = true}, 0, "", 1000},
        {"a little late", {.delayMilliseconds = 500}, 200, whole, 500},
        {"by drops", {.bytesPerSecond = 40}, 200, whole, 400},
    };
    for (const auto& [name, trouble, status, body, leastMilliseconds] : cases) {
        host->misbehave(WebHost::STATIC, trouble);
        const auto outcome = get(path);
        EXPECT_EQ(outcome.status, status) << name;
        EXPECT_EQ(outcome.body, body) << name;
        EXPECT_GE(outcome.milliseconds, leastMilliseconds) << name;
        host->behave();
        EXPECT_EQ(textAt(path), whole) << "after " << name;
    }

    host->misbehave(path, {.times = 2, .isDamaged = true});
    EXPECT_EQ(textAt(path).size(), whole.size());
    EXPECT_NE(textAt(path), whole);
    EXPECT_EQ(textAt(path), whole);
}

TEST_F(WebHostTest, takesOrdersByAddressToo) {
    get("/trouble?path=/static/sound&status=404&times=1");
    EXPECT_EQ(get("/static/sound.ogg").status, 404);
    EXPECT_EQ(get("/static/sound.ogg").status, 200);
    get("/trouble?path=/public/&instead=closed&maintenance=7200&version=9.0.0");
    EXPECT_EQ(textAt("/public/"), "closed");
    EXPECT_EQ(textAt("/utils/get_time_to_startup.php?r=1"), "7200");
    EXPECT_THAT(textAt("/mobile/client_config/1.0.0"), HasSubstr("<version>9.0.0</version>"));
    get("/trouble?over");
    EXPECT_NE(textAt("/public/"), "closed");
    EXPECT_EQ(textAt("/utils/get_time_to_startup.php?r=1"), "-1");
}

TEST_F(WebHostTest, refusesConnectionsWhileClosed) {
    const int port = host->port();
    host->close();
    EXPECT_EQ(get("/static/sound.ogg").status, 0);
    host->open();
    EXPECT_EQ(host->port(), port);
    EXPECT_EQ(get("/static/sound.ogg").status, 200);
}

TEST_F(WebHostTest, judgesReceiptsAndTakesLongReports) {
    const std::string receipts = host->address() + std::string(WebHost::RECEIPTS);
    const platform::HttpRequest receipt{
        .url = receipts, .fields = {{"userId", "100001"}, {"receipt", R"({"a":"+/=&"})"}}, .isPost = true};
    EXPECT_EQ(ask(receipt).body, "success");
    host->setReceiptJudge([](const WebHost::Fields& fields) { return fields.at("receipt"); });
    EXPECT_EQ(ask(receipt).body, R"({"a":"+/=&"})");

    const std::string log(3'000'000, 'x');
    EXPECT_EQ(ask({.url = host->address() + "/support?lang=ru", .fields = {{"zip", log}}, .isPost = true}).status, 200);
    EXPECT_EQ(host->requests(WebHost::SUPPORT).at(0).fields.at("zip").size(), log.size());
    EXPECT_THAT(textAt("/support?&action=getTicketTypes&lang=ru"), HasSubstr("Платежи"));
}

} // namespace
