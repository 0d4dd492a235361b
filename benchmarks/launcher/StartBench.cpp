// From the first line of the program to the hand-over to the game, with 200 files of 30 MB in all on a web host that
// shares our thread.

#include "display/Display.h"
#include "launcher/Application.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/LocalStore.h"
#include "platform/Random.h"
#include "platform/device/LocalServices.h"
#include "sandbox/web/WebHost.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

namespace {

class Game : public launcher::IMain {
public:
    void init(launcher::IPlatformLoader&, std::shared_ptr<launcher::IPlatformDataProvider>) override {
        platform::Loop::current().stop();
    }
};

class Phone {
public:
    Phone() {
        fs::remove_all(_folder);
        fs::create_directories(_folder + "/static");
        for (int i = 0; i < 200; ++i)
            change(i);
        platform::installLocalServices();
    }
    ~Phone() { fs::remove_all(_folder); }

    void change(int file) {
        std::string bytes(150'000, '\0');
        for (size_t i = 0; i < bytes.size(); i += 4) {
            const uint32_t number = platform::Random::number();
            bytes.replace(i, 4, reinterpret_cast<const char*>(&number), 4);
        }
        std::ofstream(_folder + "/static/" + std::to_string(file)) << bytes;
    }
    void forgetAll() {
        fs::remove_all(_folder + "/storage");
        platform::LocalStore::getInstance().reload();
    }

    /// Seconds.
    double start() {
        platform::Loop loop;
        sandbox::web::WebHost host({.staticFolder = _folder + "/static", .dictionaryFolder = {}});
        host.manifestText(); // A host knows its files before somebody asks.
        platform::Application::getInstance().setDescriptor(
            {{"version", "1.0"}, {"webHost", host.address()}, {"publicSite", host.address()}});

        const auto begin = std::chrono::steady_clock::now();
        platform::Files::setRoots(CONTENT_FOLDER "/app", _folder + "/storage");
        const auto window = platform::create<platform::Window>("start", 1720, 1080);
        const auto display = platform::create<display::Display>(window);
        const auto application =
            platform::create<launcher::Application>(window, [] { return std::make_shared<Game>(); });
        loop.run();
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - begin;

        application->dispose();
        display->dispose();
        window->dispose();
        return time.count();
    }

private:
    std::string _folder = fs::temp_directory_path().string() + "/start_bench_" + std::to_string(getpid());
};

void coldStart(benchmark::State& state) {
    Phone phone;
    for (auto _ : state) {
        phone.forgetAll();
        state.SetIterationTime(phone.start());
    }
}

void warmStart(benchmark::State& state) {
    Phone phone;
    phone.start();
    for (auto _ : state)
        state.SetIterationTime(phone.start());
}

void startAfterOneFileChanged(benchmark::State& state) {
    Phone phone;
    phone.start();
    for (auto _ : state) {
        phone.change(17);
        state.SetIterationTime(phone.start());
    }
}

BENCHMARK(coldStart)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);
BENCHMARK(startAfterOneFileChanged)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);
BENCHMARK(warmStart)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

} // namespace
