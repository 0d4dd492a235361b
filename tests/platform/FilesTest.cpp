#include "platform/Files.h"

#include "platform/LocalStore.h"
#include "tests/platform/support/TemporaryRoots.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <nlohmann/json.hpp>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/statvfs.h>

#include <csignal>
#include <fstream>

using namespace platform;
namespace fs = std::filesystem;

namespace {

class FilesTest : public testing::Test {
protected:
    tests::TemporaryRoots roots;
    Loop loop{std::make_shared<ManualClock>()};

    std::string stored(std::string_view path) { return Files::read(FileRoot::STORAGE, path).value_or("nothing"); }
    size_t filesInStorage() {
        size_t count = 0;
        for (const auto& entry : fs::recursive_directory_iterator(roots.folder + "/storage"))
            count += entry.is_regular_file();
        return count;
    }
};

class Limit {
public:
    Limit(__rlimit_resource_t resource, rlim_t most) : _resource(resource) {
        getrlimit(_resource, &_before);
        const rlimit now{most, _before.rlim_max};
        setrlimit(_resource, &now);
    }
    ~Limit() { setrlimit(_resource, &_before); }
    Limit(const Limit&) = delete;
    Limit& operator=(const Limit&) = delete;

private:
    __rlimit_resource_t _resource;
    rlimit _before{};
};

/// A disk that is full after so many bytes of a file.
struct FullDisk : Limit {
    explicit FullDisk(rlim_t most) : Limit(RLIMIT_FSIZE, most) { signal(SIGXFSZ, SIG_IGN); }
};

/// What opens a file now fails, whoever may read it.
struct NoFiles : Limit {
    NoFiles() : Limit(RLIMIT_NOFILE, 0) {}
};

struct DiskSize {
    uint64_t bytes, bytesLeft;
};
std::optional<DiskSize> diskSize; ///< Where a test says so.

} // namespace

/// Stands before the C library's: no test fills the true disk.
extern "C" int fstatvfs(int file, struct statvfs* disk) noexcept {
    static const auto original = reinterpret_cast<int (*)(int, struct statvfs*)>(dlsym(RTLD_NEXT, "fstatvfs"));
    const int result = original(file, disk);
    if (diskSize) {
        disk->f_frsize = 1;
        disk->f_blocks = diskSize->bytes;
        disk->f_bavail = diskSize->bytesLeft;
    }
    return result;
}

TEST_F(FilesTest, pathsFromOutsideStayBelowTheirRoot) {
    std::ofstream(roots.folder + "/secret") << "secret";
    const std::string_view outside[] = {"../secret", "a/../../secret", "/etc/passwd", "", "..", "a\\..\\b", "file:x",
        {"a\0b", 3}, ".private/store/auth.json", "./.private/store/auth.json"};
    for (const auto path : outside) {
        EXPECT_FALSE(Files::isSafePath(path)) << path;
        EXPECT_FALSE(Files::exists(FileRoot::STORAGE, path)) << path;
        EXPECT_FALSE(Files::write(path, "x")) << path;
        EXPECT_FALSE(Files::remove(path)) << path;
    }
    for (const std::string_view path : {"c", "a/b..c/d.png", "...", "a b/ж"})
        EXPECT_TRUE(Files::write(path, "x")) << path;
    EXPECT_EQ(stored("a/b..c/d.png"), "x");
}

TEST_F(FilesTest, aFullDiskLeavesTheOldFileAndNoRemains) {
    ASSERT_TRUE(Files::write("deep/er/file", "old"));
    {
        const FullDisk disk(1000);
        EXPECT_FALSE(Files::write("deep/er/file", std::string(5000, 'x')));
        std::string told;
        const auto call = Files::writeLater(
            "other", std::string(5000, 'x'), [&](bool isWritten) { told = isWritten ? "yes" : "no"; });
        loop.settle();
        EXPECT_EQ(told, "no");
    }
    EXPECT_EQ(stored("deep/er/file"), "old");
    EXPECT_EQ(filesInStorage(), 1u);
    EXPECT_TRUE(Files::write("deep/er/file", std::string(5000, 'x')));
    EXPECT_FALSE(Files::write("deep/er/file/below", "a file is no folder"));
    EXPECT_FALSE(Files::write("deep", "a folder is no file"));
    EXPECT_EQ(filesInStorage(), 1u);
}

TEST_F(FilesTest, downloadsLeaveTheLastOfTheDiskToSecrets) {
    ASSERT_TRUE(Files::write("picture", "old"));
    auto& store = LocalStore::getInstance();
    store.reload();
    store.set("auth", "deviceKey", "new player");
    diskSize = {1'000'000'000, 100'000};
    EXPECT_FALSE(Files::write("picture", "new"));
    EXPECT_TRUE(store.flush("auth"));
    diskSize->bytesLeft = 100'000'000;
    EXPECT_TRUE(Files::write("picture", "new"));
    EXPECT_FALSE(Files::write("film", std::string(99'900'000, 'x')));
    diskSize = {0, 0}; // What lies in memory may have no size of its own.
    EXPECT_TRUE(Files::write("picture", "newer"));
    diskSize.reset();
    EXPECT_EQ(stored("picture"), "newer");
}

TEST_F(FilesTest, manyFilesAtATimeMakeTheirFoldersTogether) {
    for (int round = 0; round < 50; ++round) {
        const std::string storage = roots.folder + "/storage" + std::to_string(round);
        Files::setRoots(roots.folder + "/packed", storage);
        int written = 0;
        for (int i = 0; i < 4; ++i)
            static_cast<void>(Files::writeLater("a/b/" + std::to_string(i), "x", [] {}));
        loop.settle();
        for (int i = 0; i < 4; ++i)
            written += Files::exists(FileRoot::STORAGE, "a/b/" + std::to_string(i));
        ASSERT_EQ(written, 4) << "round " << round;
    }
}

TEST_F(FilesTest, theNextStartClearsAwayWhatAnEndedProcessLeftUnderWay) {
    ASSERT_TRUE(Files::write("whole", "x"));
    std::ofstream(roots.folder + "/storage/.private/underway/7") << "half";
    EXPECT_EQ(filesInStorage(), 2u);
    Files::setRoots(roots.folder + "/packed", roots.folder + "/storage");
    EXPECT_EQ(filesInStorage(), 1u);
    EXPECT_EQ(stored("whole"), "x");
}

TEST_F(FilesTest, answersComeLaterAndWritesAreCarriedOutEvenWhenNobodyWaits) {
    std::string heard;
    const auto hear = [&](std::optional<std::string>& bytes) { heard += bytes.value_or("nothing") + " "; };
    static_cast<void>(Files::writeLater("file", "content", [&] { heard += "written "; }));
    loop.settle();
    const auto present = Files::readLater(FileRoot::STORAGE, "file", hear);
    EXPECT_EQ(heard, "");
    loop.settle();
    const auto missing = Files::readLater(FileRoot::STORAGE, "missing", hear);
    const auto folder = Files::readLater(FileRoot::STORAGE, ".", hear);
    loop.settle();
    EXPECT_EQ(heard, "content nothing nothing ");
}

TEST_F(FilesTest, theLocalStoreKeepsKindsForItsOwnerAlone) {
    auto& store = LocalStore::getInstance();
    store.reload();
    const nlohmann::json values = {{"flag", false}, {"whole", 5}, {"real", 0.1}, {"text", "5 \xD1\x8F"},
        {"list", {"3", "7"}}, {"object", {{"day", 1}}}};
    for (const auto& [key, value] : values.items())
        store.set("auth", key, value);
    store.set("auth", "gone", 1);
    store.remove("auth", "gone");
    EXPECT_EQ(*store.find("auth", "text"), "5 \xD1\x8F") << "Seen before it is flushed.";
    {
        const FullDisk disk(10);
        EXPECT_FALSE(store.flush("auth"));
    }
    EXPECT_TRUE(store.flush("auth")) << "What the disk refused is still to be flushed.";
    store.reload();
    for (const auto& [key, value] : values.items()) {
        ASSERT_NE(store.find("auth", key), nullptr) << key;
        EXPECT_EQ(store.find("auth", key)->dump(), value.dump());
    }
    EXPECT_EQ(store.find("auth", "gone"), nullptr);
    for (const char* path : {"", "/.private/store/auth.json"}) {
        struct stat facts {};
        ASSERT_EQ(stat((roots.folder + "/storage" + path).c_str(), &facts), 0);
        EXPECT_EQ(facts.st_mode & 077u, 0u) << path;
    }
}

TEST_F(FilesTest, aDamagedScopeIsEmptyAndServesAgain) {
    auto& store = LocalStore::getInstance();
    for (const char* damaged : {"", "{\"a\": 1", "[1, 2]", "\0\0\0\0", "{\"a\": \"\xFF\"}"}) {
        ASSERT_TRUE(Files::writeSecret("store/mobile.json", damaged));
        store.reload();
        EXPECT_EQ(store.find("mobile", "a"), nullptr) << damaged;
        store.set("mobile", "a", 2);
        EXPECT_TRUE(store.flush("mobile"));
        store.reload();
        EXPECT_EQ(*store.find("mobile", "a"), 2) << damaged;
        EXPECT_TRUE(!*damaged || Files::read(FileRoot::SECRETS, "store/mobile.json.damaged") == damaged)
            << "a key may be read in it: " << damaged;
    }
}

TEST_F(FilesTest, aScopeThatCanNotBeReadIsKept) {
    auto& store = LocalStore::getInstance();
    ASSERT_TRUE(Files::writeSecret("store/auth.json", R"({"deviceKey": "old"})"));
    store.reload();
    {
        const NoFiles files;
        EXPECT_EQ(store.find("auth", "deviceKey"), nullptr);
    }
    store.set("auth", "deviceKey", "new");
    EXPECT_TRUE(store.flush("auth"));
    store.reload();
    EXPECT_EQ(*store.find("auth", "deviceKey"), "new");
    EXPECT_EQ(Files::read(FileRoot::SECRETS, "store/auth.json.damaged"), R"({"deviceKey": "old"})");
}
