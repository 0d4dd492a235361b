#include "tests/launcher/LauncherTest.h"

#include "display/VectorTextField.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/LocalStore.h"
#include "platform/device/Device.h"
#include "platform/formats/Digest.h"
#include "sandbox/Files.h"
#include "services/InternetAccessTester.h"
#include "services/files/FilesManager.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace launcher {

namespace fs = std::filesystem;

namespace {

constexpr const char* TEXTS = R"(initialization=Starting
mobile.content_verification=Checking
mobile.downloading_content=Loading $(size)$
mobile.download_size_warning=Load $(size)$?
mobile.download_size_warning_button=Yes
mobile.no_internet=No internet
mobile.no_host=No host
mobile.app_is_broken=Broken
mobile.app_updated=Outdated
hours_declension=hour,hours,hours
server_startup_hours=Open in $(hours)$
)";

class FakeMain : public IMain {
public:
    explicit FakeMain(int& starts) : _starts(starts) {}
    void init(IPlatformLoader&, std::shared_ptr<IPlatformDataProvider> provider) override {
        EXPECT_TRUE(provider) << "without one the game takes the device for a developer's";
        ++_starts;
    }

private:
    int& _starts;
};

void collectTexts(const display::Container& container, std::string& texts) {
    for (const auto& child : container.children())
        if (const auto* text = dynamic_cast<const display::VectorTextField*>(child.get()))
            texts += (texts.empty() ? "" : "\n") + text->text();
        else if (const auto* inner = dynamic_cast<const display::Container*>(child.get()))
            collectTexts(*inner, texts);
}

} // namespace

LauncherTest::LauncherTest() : folder(testing::TempDir() + "launcher_test_" + std::to_string(getpid())) {
    fs::remove_all(folder);
    const char* pictures = std::getenv("DUEL_PICTURES"); // Looked at with the real screen, tested without.
    platform::Files::setRoots(pictures ? "build/content/app" : folder + "/package", folder + "/storage");
    fs::create_directories(folder + "/package/assets/locale/en");
    std::ofstream(folder + "/package/assets/locale/en/mobile") << TEXTS;
    std::ofstream(folder + "/package/assets/locale/en/texts") << "mobile.no_internet=Overruled\n";
    platform::Application::getInstance().setDescriptor(
        {{"version", "1.2.0"}, {"webHost", host.address()}, {"publicSite", host.address() + "/public/"}});
    platform::Device::setLanguage("en");
    platform::Device::setWifi(true);
    platform::installLocalServices();
}

LauncherTest::~LauncherTest() {
    kill();
    fs::remove_all(folder);
}

void LauncherTest::start() {
    platform::LocalStore::getInstance().reload();
    window = platform::create<platform::Window>("test", 1720, 1080);
    display = platform::create<display::Display>(window);
    application = platform::create<Application>(window,
        [this]() -> std::shared_ptr<IMain> { return canMakeGame ? std::make_shared<FakeMain>(gameStarts) : nullptr; });
}

void LauncherTest::kill() {
    if (!application)
        return;
    application->dispose();
    application.reset();
    services::FilesManager::destroyInstance();
    services::InternetAccessTester::destroyInstance();
    display->dispose();
    window->dispose();
    gameStarts = 0;
}

bool LauncherTest::startToGame() {
    start();
    for (int i = 0; i < 600 && !isGameMade(); ++i)
        loop.advance(100);
    return isGameMade();
}

std::string LauncherTest::shownText() const {
    std::string texts;
    collectTexts(display->overlay(), texts);
    return texts;
}

void LauncherTest::touchButton(std::string_view end) {
    for (const auto type : {platform::PointerEvent::DOWN, end}) {
        platform::PointerEvent event(type, 860, 540 + 450);
        event.isFinger = true;
        window->dispatchEvent(event);
        loop.advance(20);
    }
}

std::vector<std::string> LauncherTest::fetched() const {
    std::vector<std::string> paths;
    for (const auto& request : host.requests(host.STATIC))
        paths.push_back(request.path.substr(host.STATIC.size()));
    return paths;
}

LauncherTest::Files LauncherTest::storedFiles() const {
    Files files;
    const fs::path root = folder + "/storage";
    for (const auto& entry : fs::recursive_directory_iterator(root)) {
        const std::string path = fs::relative(entry.path(), root).string();
        const bool isOurs = path == "content_manifest" || path.starts_with(".") || path.ends_with(".meta");
        if (!entry.is_regular_file() || isOurs)
            continue;
        files[path] = platform::md5(sandbox::readFile(entry.path()));
    }
    files.erase("probe.txt"); // The host's own.
    return files;
}

void LauncherTest::serve(const std::string& path, const std::string& bytes) {
    served[path] = platform::md5(bytes);
    host.putStaticFile(path, bytes);
}

void LauncherTest::takePicture(const std::string& name) {
    if (const char* target = std::getenv("DUEL_PICTURES")) {
        loop.advance(50);
        std::ofstream(std::string(target) + "/" + name + ".png") << platform::encodePng(display->takePicture());
    }
}

} // namespace launcher
