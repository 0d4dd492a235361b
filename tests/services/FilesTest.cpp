#include "platform/Files.h"

#include "platform/Guard.h"
#include "sandbox/Files.h"
#include "services/Configuration.h"
#include "services/InternetAccessTester.h"
#include "services/files/MobileFilesManager.h"
#include "tests/services/ServicesTest.h"

#include <sys/inotify.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>

using namespace services;
using sandbox::web::Trouble;
using testing::ElementsAre;

namespace {

class FilesTest : public ServicesTest {
protected:
    FilesTest() { MobileFilesManager::init(); }

    /// Asks for a file, and notes what came of it: "+" with the right bytes, "?" with others, "-" for a failure.
    void want(const std::string& url, Urgency urgency = Urgency::NORMAL) {
        const auto clean = FileRequestData::cleanUrl(url);
        FilesManager::getInstance().loadStaticFile(
            url,
            [this, clean](const std::string&, const FileBytes& bytes) {
                outcomes[clean] += *bytes == contentOf(clean) ? "+" : "?";
                order.push_back(clean);
            },
            [this, clean](const std::string&) { outcomes[clean] += "-"; }, urgency);
    }

    std::string contentOf(const std::string& path) const { return path + std::string(20'000, '.') + path; }
    void serve(const std::string& path) { host.putStaticFile(path, contentOf(path)); }
    size_t requestsFor(const std::string& path) const { return host.requests("/static/" + path).size(); }
    bool isStored(const std::string& path) const {
        return platform::Files::read(platform::FileRoot::STORAGE, path) == contentOf(path);
    }

    std::map<std::string, std::string> outcomes;
    std::vector<std::string> order;
};

using Folder = std::map<std::string, std::string>;

/// Writes down how the files of a folder change, one after another: a program may be killed behind each of these steps.
class FolderSteps {
public:
    explicit FolderSteps(std::string folder) : _folder(std::move(folder)) {
        inotify_add_watch(_notices, _folder.c_str(), IN_MOVED_TO | IN_DELETE);
    }
    ~FolderSteps() { close(_notices); }

    /// What lay there behind each step, the beginning and the end included.
    std::vector<Folder> folders(Folder before) const {
        std::vector<Folder> all{before};
        alignas(inotify_event) char notices[4096];
        const ssize_t size = read(_notices, notices, sizeof notices);
        for (ssize_t at = 0; at < size;) {
            const auto& notice = *reinterpret_cast<const inotify_event*>(notices + at);
            at += ssize_t(sizeof notice + notice.len);
            if (notice.mask & IN_DELETE)
                before.erase(notice.name);
            else
                before[notice.name] = sandbox::readFile(_folder + "/" + notice.name);
            all.push_back(before);
        }
        return all;
    }

private:
    std::string _folder;
    int _notices = inotify_init1(IN_NONBLOCK);
};

} // namespace

TEST_F(FilesTest, everyFileArrivesWholeOrFailsWhateverTheHostDoes) {
    const struct {
        std::string path;
        Trouble trouble;
        std::string outcome;
        size_t requests;
    } cases[] = {
        {"good", {}, "++", 1},
        {"cutOnce", {.times = 1, .cutAfter = 5000}, "++", 2},
        {"cutTwice", {.times = 2, .cutAfter = 1}, "++", 3},
        {"cutAlways", {.cutAfter = 5000}, "--", 3},
        {"refusedOnce", {.times = 1, .status = 500}, "++", 2},
        {"gone", {.status = 404}, "--", 3},
        {"tooShort", {.length = 9}, "--", 3},
        {"silentOnce", {.times = 1, .isSilent = true}, "++", 2},
        {"silentAlways", {.isSilent = true}, "--", 3},
    };
    for (const auto& each : cases) {
        serve(each.path);
        host.misbehave("/static/" + each.path, each.trouble);
        want(each.path + "?v=1");
        want(each.path + "?v=2"); // Whatever the version: one file.
    }
    for (int minute = 0; minute < 5; ++minute)
        pass(60'000);
    for (const auto& each : cases) {
        EXPECT_EQ(outcomes[each.path], each.outcome) << each.path;
        EXPECT_EQ(requestsFor(each.path), each.requests) << each.path;
        EXPECT_EQ(isStored(each.path), each.outcome == "++") << each.path;
    }
}

TEST_F(FilesTest, waitsForAHostThatIsGoneForAMinute) {
    for (const char* path : {"a", "b", "c"}) {
        serve(path);
        want(path);
    }
    host.close();
    pass(60'000);
    EXPECT_FALSE(InternetAccessTester::getInstance().isAvailable());
    EXPECT_TRUE(outcomes.empty());
    host.open();
    pass(InternetAccessTester::REPEAT_DELAY_MS + 250);
    EXPECT_TRUE(until([&] { return outcomes.size() == 3; }));
    for (const char* path : {"a", "b", "c"}) {
        EXPECT_EQ(outcomes[path], "+") << path;
        EXPECT_EQ(requestsFor(path), 1u) << path;
    }
}

TEST_F(FilesTest, whatIsUnderWayWhenTheNetworkChangesComesThroughTheNewOneSoon) {
    host.misbehave("/static/", {.times = 2, .delayMilliseconds = 1'000});
    for (const std::string path : {"first", "second", "behind"}) {
        serve(path);
        want(path);
    }
    ASSERT_TRUE(until([&] { return requestsFor("second") > 0; }));
    host.silenceLines();
    pass(12'000);
    EXPECT_EQ(order.size(), 3u);
}

TEST_F(FilesTest, whoeverWaitsAtTheEndHearsThatNothingComes) {
    host.misbehave("/static/", {.isSilent = true});
    for (const char* path : {"loading", "asWell", "waiting"}) {
        serve(path);
        want(path);
        loop.settle();
    }
    want("reading");
    FilesManager::destroyInstance();
    for (const char* path : {"loading", "asWell", "waiting", "reading"})
        EXPECT_EQ(outcomes[path], "-") << path;
    host.behave();
    pass(10'000);
    EXPECT_EQ(outcomes["loading"], "-") << "and nothing else";
}

TEST_F(FilesTest, loadsTwoAtATimeAndTheUrgentFirst) {
    InternetAccessTester::getInstance();
    FilesManager::destroyInstance(); // The queue of the network alone, without the one of the storage.
    host.misbehave("/static/", {.isSilent = true});
    for (const char* path : {"first", "second", "third"}) {
        serve(path);
        want(path);
    }
    serve("urgent");
    want("urgent", Urgency::FIRST);
    pass(1000);
    EXPECT_EQ(host.requests("/static/").size(), 2u);
    host.behave();
    EXPECT_TRUE(until([&] { return outcomes.size() == 4; }));
    EXPECT_THAT(order, testing::Not(ElementsAre(testing::_, testing::_, testing::_, "urgent")));
    want("first"); // Results are not kept.
    EXPECT_TRUE(until([&] { return outcomes["first"] == "++"; }));
}

TEST_F(FilesTest, whatNobodyWaitsForComesLastUntilSomebodyDoes) {
    host.misbehave("/static/", {.delayMilliseconds = 100});
    for (const char* path : {"sound", "old", "animation", "needed", "picture"})
        serve(path);
    want("old?v=1");
    EXPECT_TRUE(until([&] { return !outcomes.empty(); }));
    loop.settle();
    order.clear();

    MobileFilesManager::getInstance().fetchMissingFiles({"sound?v=1", "old?v=1"});
    pass(1);
    for (const char* path : {"first", "second"}) { // They take both places.
        serve(path);
        want(path);
    }
    want("animation", Urgency::PRELOAD);
    want("needed", Urgency::PRELOAD);
    pass(1);
    want("picture");
    want("needed");
    EXPECT_TRUE(until([&] { return isStored("sound") && order.size() == 6; }));
    const auto place = [&](const char* path) { return std::ranges::find(order, path) - order.begin(); };
    EXPECT_LT(place("picture"), place("animation"));
    EXPECT_LT(place("needed"), place("animation"));
    EXPECT_EQ(requestsFor("old"), 1u) << "it is there in this version";

    host.misbehave("/static/idle", {.isSilent = true});
    MobileFilesManager::getInstance().fetchMissingFiles({"idle1", "idle2"});
    EXPECT_TRUE(until([&] { return requestsFor("idle") > 0; }));
    serve("late");
    want("late");
    pass(1000);
    EXPECT_EQ(outcomes["late"], "+") << "it waits for what nobody wants";
}

TEST_F(FilesTest, readsWhatIsStoredWithoutTheNetwork) {
    ASSERT_TRUE(platform::Files::write("deep/er/file", contentOf("deep/er/file")));
    ASSERT_TRUE(platform::Files::write("tiny", "ten bytes!"));
    serve("tiny");
    want("deep/er/file?v=7");
    want("tiny");
    EXPECT_TRUE(until([&] { return outcomes.size() == 2; }));
    EXPECT_EQ(outcomes["deep/er/file"] + outcomes["tiny"], "++");
    EXPECT_EQ(requestsFor("deep"), 0u);
    EXPECT_EQ(requestsFor("tiny"), 1u);
    EXPECT_TRUE(isStored("tiny"));
}

TEST_F(FilesTest, whatWasFetchedOnRequestIsFetchedAgainInAnotherVersion) {
    serve("picture");
    for (const size_t wanted : {1u, 1u, 2u, 2u}) {
        outcomes.clear();
        want("picture?v=" + std::to_string(wanted));
        EXPECT_TRUE(until([&] { return !outcomes.empty(); }));
        loop.settle(); // The version is written aside.
        EXPECT_EQ(requestsFor("picture"), wanted);
    }
}

/// Who comes back has all pictures read anew, and hears of new content meanwhile.
TEST_F(FilesTest, whoWantsTheNewVersionIsNotServedWithTheOldOneThatIsBeingRead) {
    const std::string old(100, '1');
    ASSERT_TRUE(platform::Files::write("picture", old) && platform::Files::write("picture.meta", "v=1"));
    serve("picture");
    std::string former;
    FilesManager::getInstance().loadStaticFile(
        "picture?v=1", [&](const std::string&, const FileBytes& bytes) { former = *bytes; });
    want("picture?v=2");
    EXPECT_TRUE(until([&] { return !outcomes.empty() && !former.empty(); }));
    EXPECT_EQ(outcomes["picture"], "+");
    EXPECT_EQ(former, old);
}

/// However far the program came with storing it before it was killed, the next one shows the picture as it is now.
TEST_F(FilesTest, aPictureIsNotOldForEver) {
    const auto edition = [](int number) { return "edition " + std::to_string(number) + std::string(100, '.'); };
    const auto fetch = [&](int number) {
        host.putStaticFile("picture", edition(number));
        std::string shown;
        FilesManager::getInstance().loadStaticFile(
            "picture?v=" + std::to_string(number), [&](const std::string&, const FileBytes& bytes) { shown = *bytes; });
        EXPECT_TRUE(until([&] { return !shown.empty(); }));
        loop.settle();
        return shown;
    };
    const std::string storage = folder + "/storage";
    const auto put = [&](const Folder& files) {
        std::filesystem::remove_all(storage);
        std::filesystem::create_directories(storage);
        for (const auto& [name, bytes] : files)
            std::ofstream(storage + "/" + name, std::ios::binary) << bytes;
    };
    const std::pair<const char*, Folder> beginnings[] = {
        {"it comes for the first time", {}},
        {"the last edition is there", {{"picture", edition(1)}, {"picture.meta", "v=1"}}},
        {"it was damaged", {{"picture", "half"}}},
        {"it was removed, and the manifest had listed it", {{"picture.meta", "1"}}},
    };
    for (const auto& [name, before] : beginnings) {
        SCOPED_TRACE(name);
        put(before);
        const FolderSteps steps(storage);
        ASSERT_EQ(fetch(2), edition(2));
        const auto folders = steps.folders(before);
        ASSERT_GE(folders.size(), 3u);
        for (const auto& killed : folders) {
            put(killed);
            EXPECT_EQ(fetch(2), edition(2)) << testing::PrintToString(killed);
            put(killed);
            EXPECT_EQ(fetch(3), edition(3)) << testing::PrintToString(killed);
        }
    }
}

TEST_F(FilesTest, aFileIsInItsPlaceBeforeAnybodyHearsOfIt) {
    serve("sound");
    bool wasStored = false;
    FilesManager::getInstance().loadStaticFile("sound", [&] { wasStored = isStored("sound"); });
    want("sound");
    EXPECT_TRUE(until([&] { return !outcomes.empty(); }));
    EXPECT_TRUE(wasStored);
}

TEST_F(FilesTest, servesItsCallersWhenTheDiskRefuses) {
    ASSERT_TRUE(platform::Files::write("folder", "a file stands where a folder should be"));
    serve("folder/picture");
    want("folder/picture");
    EXPECT_TRUE(until([&] { return !outcomes.empty(); }));
    EXPECT_EQ(outcomes["folder/picture"], "+");
}

TEST_F(FilesTest, refusesPathsThatLeaveTheirFolder) {
    const std::string paths[] = {"../secret", "a/../../secret", "/etc/passwd", "a\\b", "http://elsewhere/a", "file:a"};
    for (const auto& path : paths) {
        want(path);
        FilesManager::getInstance().loadClientFile(
            path, [&] { outcomes[path] += "?"; }, [&] { outcomes[path] += "-"; });
        EXPECT_EQ(outcomes.count(path), 0u) << "Answers come on a later turn";
        pass(1);
        EXPECT_EQ(outcomes[path], "--") << path;
        EXPECT_EQ(MobileFilesManager::getInstance().getFileFromStorage(path), "");
    }
    want(""); // Nobody can be told what was not asked for.
    pass(1000);
    EXPECT_EQ(outcomes[""], "");
    EXPECT_TRUE(host.requests("/static/").empty());
}

TEST_F(FilesTest, failsAtOnceWhileNobodyKnowsWhereTheFilesAre) {
    Configuration::destroyInstance();
    want("locale/en/texts");
    pass(100);
    EXPECT_EQ(outcomes["locale/en/texts"], "-");
}

TEST_F(FilesTest, believesNoLengthThatIsKnownToBeWrong) {
    serve("picture");
    host.misbehave("/static/", {.times = 1, .length = 5000});
    const auto request = std::make_shared<FileRequestData>(host.address() + "/static", "picture");
    request->expectedSize = int64_t(contentOf("picture").size());
    bool isWhole = false;
    request->addCompleteCallback(
        [&](const std::string&, const FileBytes& bytes) { isWhole = *bytes == contentOf("picture"); });
    platform::create<FileDownloader>(request)->download({});
    EXPECT_TRUE(until([&] { return isWhole; }));
    EXPECT_EQ(requestsFor("picture"), 2u);
}

TEST_F(FilesTest, whoJoinsDuringTheAnswerIsServedAndErrorsStayAlone) {
    FileRequestData request("", "file");
    std::string heard;
    platform::Guard::setReporter([&](const platform::EscapedError&) { heard += "!"; });
    request.addCompleteCallback([&] {
        heard += "a";
        request.addCompleteCallback([&] { heard += "c"; });
        throw std::runtime_error("escaped");
    });
    request.addCompleteCallback([&] { heard += "b"; });
    request.callCompleteCallbacks(std::make_shared<const std::string>("bytes"));
    EXPECT_EQ(heard, "a!bc");
    platform::Guard::setReporter(nullptr);
}
