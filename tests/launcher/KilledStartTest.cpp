#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/formats/Digest.h"
#include "sandbox/Files.h"
#include "tests/launcher/LauncherTest.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>

// The client as a program of its own, which can be killed like one: this test program started again, with only
// `KilledStart.client`, which does nothing otherwise.

extern char** environ;

namespace launcher {

namespace fs = std::filesystem;

namespace {

constexpr const char* FOLDER = "DUEL_TEST_FOLDER";
constexpr const char* HOST = "DUEL_TEST_HOST";

class Game : public IMain {
public:
    void init(IPlatformLoader&, std::shared_ptr<IPlatformDataProvider>) override {
        platform::Application::getInstance().exit();
    }
};

pid_t startClient() {
    const char* arguments[] = {"client", "--gtest_filter=KilledStart.client", "--gtest_brief=1", nullptr};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    for (const int output : {1, 2})
        posix_spawn_file_actions_addopen(&actions, output, "/dev/null", O_WRONLY, 0);
    pid_t client = 0;
    EXPECT_EQ(posix_spawn(&client, "/proc/self/exe", &actions, nullptr, const_cast<char**>(arguments), environ), 0);
    posix_spawn_file_actions_destroy(&actions);
    return client;
}

} // namespace

TEST(KilledStart, client) {
    if (!std::getenv(FOLDER))
        return;
    const std::string folder = std::getenv(FOLDER);
    const std::string host = std::getenv(HOST);
    platform::Loop loop;
    platform::Files::setRoots(folder + "/package", folder + "/storage");
    platform::Application::getInstance().setDescriptor({{"version", "1.0"}, {"webHost", host}});
    platform::installLocalServices();
    const auto window = platform::create<platform::Window>("client", 100, 60);
    const auto display = platform::create<display::Display>(window);
    const auto application = platform::create<Application>(window, [] { return std::make_shared<Game>(); });
    loop.run();
    application->dispose();
    display->dispose();
    window->dispose();
}

TEST(KilledStart, losesNothingAndFetchesNothingTwice) {
    constexpr int FILES = 60;
    const std::string folder = testing::TempDir() + "killed_start_" + std::to_string(getpid());
    fs::create_directories(folder + "/package");
    platform::Loop loop;
    platform::Timer wakeUp; // The end of another program is no event of ours.
    wakeUp.startRepeating(5, [] {});
    sandbox::web::WebHost host({});
    setenv(FOLDER, folder.c_str(), 1);
    setenv(HOST, host.address().c_str(), 1);

    std::map<std::string, std::string> served;
    const auto publish = [&](int file, int edition) {
        const std::string path = "art/" + std::to_string(file % 7) + "/" + std::to_string(file);
        served[path] = std::string(size_t(20'000 + file * 1000), char('a' + edition));
        host.putStaticFile(path, served[path]);
    };
    // True when it ended by itself; otherwise it was killed once it had asked for so many files.
    const auto run = [&](size_t mostFiles) {
        host.forgetRequests();
        const pid_t client = startClient();
        int state = 0;
        bool hasEnded = false;
        EXPECT_TRUE(loop.turnUntil([&] {
            hasEnded = hasEnded || waitpid(client, &state, WNOHANG) == client;
            return hasEnded || host.requests("/static/art/").size() >= mostFiles;
        }));
        if (!hasEnded) {
            kill(client, SIGKILL);
            waitpid(client, &state, 0);
            loop.settle(); // What it had asked for last may still be on its way.
        }
        return hasEnded && state == 0;
    };

    for (int i = 0; i < FILES; ++i)
        publish(i, 0);
    ASSERT_TRUE(run(SIZE_MAX));
    int edition = 0;
    for (const size_t filesBeforeKill : {1, 9, 30}) {
        ++edition;
        for (int i = edition % 2; i < FILES; i += 2)
            publish(i, edition);
        EXPECT_FALSE(run(filesBeforeKill));

        std::set<std::string> missing;
        for (const auto& [path, bytes] : served)
            if (sandbox::readFile(folder + "/storage/" + path) != bytes ||
                !fs::exists(folder + "/storage/" + path + ".meta"))
                missing.insert(path);
        ASSERT_TRUE(run(SIZE_MAX));
        std::set<std::string> fetched;
        for (const auto& request : host.requests("/static/art/"))
            EXPECT_TRUE(fetched.insert(request.path.substr(host.STATIC.size())).second) << request.path;
        EXPECT_EQ(fetched, missing);
        for (const auto& [path, bytes] : served)
            EXPECT_TRUE(sandbox::readFile(folder + "/storage/" + path) == bytes) << path;
    }
    EXPECT_TRUE(fs::is_empty(folder + "/storage/.private/underway"));
    unsetenv(FOLDER);
    fs::remove_all(folder);
}

} // namespace launcher
