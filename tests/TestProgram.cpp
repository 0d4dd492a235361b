// The main function of every test program. Its output ends with what went wrong; the client's log of a test that failed
// is kept in a file of its own.

#include "corelib/Logger.h"
#include "platform/Random.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>

namespace {

std::string fullName(const testing::TestInfo& test) {
    return std::string(test.test_suite_name()) + "." + test.name();
}

/// The log of the test that runs, line by line, so that a crash leaves it too. DUEL_LOG=FOLDER keeps those of all
/// tests.
class LogFile : public corelib::ILoggerOutput {
public:
    LogFile() { corelib::Logger::registerOutput(this); }
    ~LogFile() override { corelib::Logger::unregisterOutput(this); }
    void addMessage(const corelib::LoggerMessage& message) override {
        const auto* test = testing::UnitTest::GetInstance()->current_test_info();
        if (!test)
            return;
        if (!_file.is_open()) { // A test's own child process goes on where it stands.
            std::filesystem::create_directories(folder());
            _file.open(pathFor(*test), std::ios::app);
        }
        _file << message.time << " " << corelib::LoggerMessageStatus::getStatusWord(message.status) << message.title()
              << " " << message.body << std::endl;
    }

    void begin(const testing::TestInfo& test) { std::filesystem::remove(pathFor(test)); }
    /// Where it is, if there is one and it is kept.
    std::string end(const testing::TestInfo& test) {
        _file.close();
        const std::string path = pathFor(test);
        if (!test.result()->Failed() && !std::getenv("DUEL_LOG"))
            std::filesystem::remove(path);
        return std::filesystem::exists(path) ? path : "";
    }

    static std::string pathFor(const testing::TestInfo& test) {
        std::string name = fullName(test);
        std::ranges::replace(name, '/', '-');
        return folder() + "/" + name + ".log";
    }

private:
    static std::string folder() {
        const char* wished = std::getenv("DUEL_LOG");
        return wished ? wished : LOG_FOLDER;
    }

    std::ofstream _file;
};

class Listener : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo& test) override {
        platform::Random::seed(1); // Whatever ran before it.
        _test = fullName(test);
        _log.begin(test);
    }
    void OnTestPartResult(const testing::TestPartResult& result) override {
        if (!result.failed())
            return;
        _reasons += "\n" + _test + "\n";
        if (result.file_name())
            _reasons += std::string(result.file_name()) + ":" + std::to_string(result.line_number()) + "\n";
        _reasons += std::string(result.message()) + "\n";
    }
    void OnTestEnd(const testing::TestInfo& test) override {
        const std::string log = _log.end(test);
        const auto& result = *test.result();
        if (!result.Failed())
            return;
        for (int i = 0; i < result.test_property_count(); ++i)
            _reasons += std::string(result.GetTestProperty(i).key()) + ": " + result.GetTestProperty(i).value() + "\n";
        if (!log.empty())
            _reasons += "The client's log: " + log + "\n";
    }
    void OnTestProgramEnd(const testing::UnitTest&) override {
        if (!_reasons.empty())
            std::cout << "\n---- What went wrong ----\n" << _reasons << std::flush;
    }

    std::string _test; ///< The latest.
    std::string _reasons;
    LogFile _log;
};

/// Behind a sanitizer's report.
void tellTest() {
    if (const auto* test = testing::UnitTest::GetInstance()->current_test_info())
        std::cerr << "\nThis was " << fullName(*test) << ". The client's log: " << LogFile::pathFor(*test) << std::endl;
}

} // namespace

extern "C" {

[[gnu::weak]] void __sanitizer_set_death_callback(void (*callback)());

/// Freed memory is kept from reuse, so that who still reads it is found. Several programs run at a time: each keeps
/// little.
const char* __asan_default_options() {
    return "detect_leaks=1:intercept_tls_get_addr=0:quarantine_size_mb=64";
}
const char* __ubsan_default_options() {
    return "print_stacktrace=1";
}
const char* __lsan_default_options() {
    return "print_suppressions=0";
}
/// Memory that the graphics driver and the window library keep until the process ends.
const char* __lsan_default_suppressions() {
    return "leak:libSDL2\nleak:swrast_dri\nleak:libGLdispatch\nleak:libEGL\nleak:libgallium\nleak:libLLVM\nleak:"
           "libdbus\nleak:libcrypto\n";
}
/// Libraries stay loaded to the end, so that the leak checker knows whose memory it finds.
int dlclose(void*) {
    return 0;
}

} // extern "C"

int main(int count, char** arguments) {
    // No screen, no sound card, no graphics card, no country with its own commas. As programs run side by side, each
    // draws in one thread only.
    for (const auto& [name, value] : {std::pair("SDL_VIDEODRIVER", "offscreen"), {"SDL_AUDIODRIVER", "dummy"},
             {"LIBGL_ALWAYS_SOFTWARE", "1"}, {"LP_NUM_THREADS", "0"}, {"LC_ALL", "C"}})
        setenv(name, value, true);
    if (__sanitizer_set_death_callback)
        __sanitizer_set_death_callback(tellTest);

    testing::InitGoogleTest(&count, arguments);
    corelib::Logger::silence();
    testing::UnitTest::GetInstance()->listeners().Append(new Listener);
    const int result = RUN_ALL_TESTS();
    const bool isShare = std::getenv("GTEST_TOTAL_SHARDS"); // It may be empty.
    if (testing::UnitTest::GetInstance()->test_to_run_count() > 0 || isShare)
        return result;
    std::cerr << "No test is called " << GTEST_FLAG_GET(filter) << std::endl;
    return 1;
}
