#include "sandbox/web/WebHost.h"

#include <gmock/gmock.h>
#include <httplib.h>
#include <pugixml.hpp>
#include <zip.h>

#include <filesystem>
#include <fstream>
#include <future>

namespace fs = std::filesystem;
using namespace std::chrono_literals;
using namespace sandbox::web;
using testing::HasSubstr;

namespace {

/// A host with a folder of files, and a client that asks as a browser would.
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

    httplib::Result get(const std::string& path) const {
        httplib::Client client("127.0.0.1", host->port());
        client.set_read_timeout(300ms);
        return client.Get(path);
    }
    std::string textAt(const std::string& path) const {
        const auto answer = get(path);
        return answer && answer->status == 200 ? answer->body : "";
    }
    pugi::xml_document configuration() const {
        pugi::xml_document document;
        document.load_string(textAt("/mobile/client_config/1.2.3?r=5").c_str());
        return document;
    }

    fs::path folder;
    std::unique_ptr<WebHost> host;
};

std::string firstEntry(std::string archive) {
    zip_error_t error;
    zip_t* zip = zip_open_from_source(zip_source_buffer_create(archive.data(), archive.size(), 0, &error), 0, &error);
    if (!zip)
        return "no archive";
    zip_file_t* entry = zip_fopen_index(zip, 0, 0);
    std::string text(10000, 0);
    text.resize(size_t(std::max<zip_int64_t>(0, zip_fread(entry, text.data(), text.size()))));
    zip_fclose(entry);
    zip_discard(zip);
    return text;
}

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
    std::istringstream lines(firstEntry(textAt(path + "/" + manifest)));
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
    fs::last_write_time(folder / "sound.ogg", fs::file_time_type::clock::now() + 1s);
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

TEST_F(WebHostTest, staysInsideItsFolder) {
    std::ofstream(folder.string() + "_secret") << "nobody's business";
    for (const char* path : {"/static/../web_host_x", "/static/art/../../", "/static//etc/passwd", "/static/%2e%2e/"})
        EXPECT_EQ(textAt(path + (folder.filename().string() + "_secret")), "") << path;
    fs::remove(folder.string() + "_secret");
}

TEST_F(WebHostTest, misbehavesAsAskedAndThenBehaves) {
    const std::string path = "/static/sound.ogg";
    const std::string whole = "the sound of a coin";
    struct Case {
        const char* name;
        Trouble trouble;
        int status; ///< 0: no whole answer.
        std::string body;
    };
    const std::vector<Case> cases{
        {"error status", {.status = 503}, 503, "Trouble on request.\n"},
        {"log-in page", {.instead = "<html>Log in!"}, 200, "<html>Log in!"},
        {"shortened", {.length = 9}, 200, "the sound"},
        {"too long", {.length = 21}, 200, whole + "##"},
        {"cut", {.cutAfter = 5}, 0, ""},
        {"silent", {.isSilent = true}, 0, ""},
        {"too slow", {.delayMilliseconds = 3000}, 0, ""},
        {"a little late", {.delayMilliseconds = 50}, 200, whole},
        {"by drops", {.bytesPerSecond = 200}, 200, whole},
    };
    for (const auto& [name, trouble, status, body] : cases) {
        host->misbehave("/static/", trouble);
        const auto answer = get(path);
        EXPECT_EQ(answer ? answer->status : 0, status) << name;
        EXPECT_EQ(answer ? answer->body : "", body) << name;
        host->behave();
        EXPECT_EQ(textAt(path), whole) << "after " << name;
    }

    host->misbehave(path, {.times = 2, .isDamaged = true});
    EXPECT_EQ(textAt(path).size(), whole.size());
    EXPECT_NE(textAt(path), whole);
    EXPECT_EQ(textAt(path), whole);
}

TEST_F(WebHostTest, refusesConnectionsWhileClosedAndEndsWhileSomebodyWaits) {
    host->misbehave("/public/", {.isSilent = true});
    auto waiting = std::async(std::launch::async, [this] { return bool(get("/public/")); });
    while (host->requests("/public/").empty())
        std::this_thread::yield();
    const int port = host->port();
    host->close();
    EXPECT_EQ(get("/static/sound.ogg").error(), httplib::Error::Connection);
    waiting.wait();

    host->open();
    EXPECT_EQ(host->port(), port);
    EXPECT_NE(textAt("/static/sound.ogg"), "");
}

TEST_F(WebHostTest, judgesReceiptsAndTakesLongReports) {
    httplib::Client client("127.0.0.1", host->port());
    const std::string receipts(WebHost::RECEIPTS);
    const httplib::Params receipt{{"userId", "100001"}, {"receipt", R"({"a":"+/=&"})"}};
    EXPECT_EQ(client.Post(receipts, receipt)->body, "success");
    host->setReceiptJudge(
        [this](const WebHost::Fields& fields) { return host->settings().locale + fields.find("receipt")->second; });
    EXPECT_EQ(client.Post(receipts, receipt)->body, R"(en{"a":"+/=&"})");

    const std::string log(300000, 'x');
    EXPECT_EQ(client.Post("/support?lang=ru", httplib::Params{{"action", "sendTicket"}, {"zip", log}})->status, 200);
    EXPECT_EQ(host->requests(WebHost::SUPPORT).at(0).fields.find("zip")->second.size(), log.size());
    EXPECT_THAT(client.Get("/support?&action=getTicketTypes&lang=ru")->body, HasSubstr("Платежи"));
}

} // namespace
