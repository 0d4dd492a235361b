#include "tests/game/main/ClientTest.h"

#include "display/Image.h"
#include "display/TextField.h"
#include "display/TextInputField.h"
#include "display/VectorTextField.h"
#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/main/Main.h"
#include "game/main/StoreCounter.h"
#include "game/navigation/ScreenManager.h"
#include "game/screens/main/MainScreen.h"
#include "launcher/preloader/PreloaderView.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/LocalStore.h"
#include "platform/Random.h"
#include "platform/device/Device.h"
#include "platform/device/LocalServices.h"
#include "sandbox/game/modules/Modules.h"
#include "tests/game/main/FindViews.h"
#include "toolkit/popup/PopupOrganizer.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace tests {

namespace fs = std::filesystem;
using game::core::Core;

namespace {

/// The window is a small one, for speed; the stage has the size for which the game is made all the same. Benchmarks and
/// films draw each pixel.
int reduction() {
    return std::getenv("DUEL_TRUE_SIZE") ? 1 : 40;
}
constexpr int MOST_WIDTH = 2560, MOST_HEIGHT = 1600; // Of a picture.

// Textures outlive a client and look for their pictures where they came from.
int webPort = 0;

/// Each text that can be read, from the back to the front. A window that hides what is behind it hides its texts too.
void forEachText(const display::Container& container,
    const std::function<void(const std::string& text, const display::DisplayObject& field)>& handler) {
    for (const auto& child : container.children()) {
        if (!child->hasVisibleArea())
            continue;
        if (const auto* field = dynamic_cast<const display::TextField*>(child.get()))
            handler(field->text(), *field);
        else if (const auto* outlined = dynamic_cast<const display::VectorTextField*>(child.get()))
            handler(outlined->text(), *outlined);
        else if (const auto* inner = dynamic_cast<const display::Container*>(child.get()))
            forEachText(*inner, handler);
    }
}

/// The layer of the stage in which it lies: the screens, the windows above them, and so on.
const display::DisplayObject* layerOf(const display::DisplayObject& object, const display::Container& stage) {
    const display::DisplayObject* layer = &object;
    while (layer->parent() && layer->parent()->parent() && layer->parent()->parent() != &stage)
        layer = layer->parent();
    return layer;
}

int countMissingPictures(const display::DisplayObject& object) {
    if (!object.hasVisibleArea())
        return 0;
    const auto* image = dynamic_cast<const display::Image*>(&object);
    int count = image && image->texture() && !image->texture()->isReady();
    if (const auto* container = dynamic_cast<const display::Container*>(&object))
        for (const auto& child : container->children())
            count += countMissingPictures(*child);
    return count;
}

std::string textsIn(const display::Container& container) {
    std::string texts;
    forEachText(container, [&](const std::string& text, const auto&) { texts += text + "\n"; });
    return texts;
}

std::string wished(const char* name, const char* otherwise) {
    const char* text = std::getenv(name);
    return text ? text : otherwise;
}

} // namespace

void ClientErrors::addMessage(const corelib::LoggerMessage& message) {
    const std::string line = message.title() + " " + message.body;
    const auto isExpected = [&](const std::string& part) { return line.find(part) != std::string::npos; };
    static const std::set<std::string> WORLDS{
        "[AccountManager]", "[AppsFlyerProvider$]", "[NotificationManager]", "[SocketManager]"};
    if (message.status == corelib::LoggerMessageStatus::ERROR && std::ranges::none_of(WORLDS, isExpected) &&
        std::ranges::none_of(provoked, isExpected))
        texts += line + "\n";
}

ClientTest::ClientTest()
    : folder(testing::TempDir() + "client_test_" + std::to_string(getpid())),
      webHost({.staticFolder = CONTENT_FOLDER "/static",
          .dictionaryFolder = CONTENT_FOLDER "/dictionaries",
          .port = webPort}),
      createMain(game::main::createMain) {
    webPort = webHost.port();
    fs::remove_all(folder);
    fs::create_directories(folder);
    platform::Files::setRoots(CONTENT_FOLDER "/app", folder + "/storage");
    platform::Application::getInstance().setDescriptor(webHost.descriptor());
    platform::Device::setLanguage("en");
    platform::Device::setWifi(true);
    platform::installLocalServices();
    startServer();
    const auto seed = unsigned(std::stoul(wished("LINE_SEED", "1")));
    setLine(wished("DUEL_LINE", "mobile"), seed);
    platform::Random::seed(seed);
}

ClientTest::~ClientTest() {
    if (Core::exists())
        game::dic().chooseLocale("en"); // The next test of this process reads English.
    stop();
    stopServer();
    fs::remove_all(folder);
    EXPECT_EQ(errors.texts, "") << "the client's log says so";
    RecordProperty("again_with", "DUEL_LINE=" + _lineName + " LINE_SEED=" + std::to_string(_lineSeed));
}

void ClientTest::setLine(const std::string& name, unsigned seed) {
    _lineName = name;
    _lineSeed = seed;
    const auto& quality = sandbox::LineQuality::all().at(name);
    webHost.setLine(quality, seed);
    if (quality.cuts > 0)
        for (const char* what : {"Error while downloading file", "Load dics IOError"}) // It is asked for again.
            provoke(what);
    if (gameHost)
        gameHost->setLine(quality, seed + 1'000'000); // At a pace of its own.
}

void ClientTest::startServer() {
    server = std::make_unique<sandbox::game::GameServer>(
        clock, sandbox::game::GameServer::Options{.stateFile = folder + "/players",
                   .dictionaryFile = CONTENT_FOLDER "/dictionaries/dictionary_en.bin",
                   .isQuiet = true});
    gameHost = platform::create<sandbox::game::GameHost>(*server, _gamePort);
    _gamePort = gameHost->port();
    auto settings = webHost.settings();
    settings.gamePort = _gamePort;
    webHost.setSettings(settings);
    if (!_lineName.empty())
        setLine(_lineName, _lineSeed);
}

void ClientTest::stopServer() {
    if (!gameHost)
        return;
    gameHost->dispose();
    gameHost.reset();
    server.reset();
}

void ClientTest::openStore() {
    webHost.setReceiptJudge([this](const auto& fields) {
        return server ? sandbox::game::acceptReceipt(*server, fields) : "nobody is there";
    });
    auto descriptor = webHost.descriptor();
    descriptor["storePublicKey"] = "local";
    platform::Application::getInstance().setDescriptor(descriptor);
    platform::StoreService::install(platform::create<game::main::StoreCounter>());
}

void ClientTest::start(int width, int height) {
    _width = width;
    _height = height;
    platform::LocalStore::getInstance().reload();
    if (std::getenv("DUEL_PICTURES")) {
        // Without a screen, what is drawn on keeps the size that it began with: room for each later picture.
        window = platform::create<platform::Window>("test", MOST_WIDTH, MOST_HEIGHT);
        window->resize(width / reduction(), height / reduction());
    } else {
        window = platform::create<platform::Window>("test", width / reduction(), height / reduction());
    }
    display = platform::create<display::Display>(window);
    application = platform::create<launcher::Application>(window, createMain);
}

void ClientTest::stop() {
    if (!application)
        return;
    Core::destroy();
    application->dispose();
    application.reset();
    display->dispose();
    window->dispose();
}

void ClientTest::run(double seconds) {
    loop.advance(int64_t(seconds * 1000));
}

void ClientTest::pause() {
    int64_t lastOnItsWay = loop.now();
    runUntil([&] {
        if (isAnythingUnderWay())
            lastOnItsWay = loop.now();
        return loop.now() >= lastOnItsWay + 1'000; // What has come is shown by then: a window needs its time to open.
    });
}

bool ClientTest::isAnythingUnderWay() const {
    const auto isWaitedFor = [](const std::string& path) { // Sounds come one by one, for a minute.
        return path.find("/sounds/") == std::string::npos && path.find("/music/") == std::string::npos;
    };
    return (gameHost && gameHost->isAnythingUnderWay()) || std::ranges::any_of(webHost.pathsUnderWay(), isWaitedFor);
}

bool ClientTest::runUntil(const std::function<bool()>& condition, double mostSeconds) {
    const int64_t end = loop.now() + int64_t(mostSeconds * 1000);
    while (!condition()) {
        if (loop.now() >= end)
            return false;
        loop.advance(50);
    }
    return true;
}

bool ClientTest::runToText(const std::string& text, double mostSeconds) {
    return runUntil([&] { return isShown(text); }, mostSeconds);
}

std::string ClientTest::shownText() const {
    return textsIn(isLoadingShown() ? display->overlay() : display->stage());
}

int ClientTest::missingPictures() const {
    return countMissingPictures(display->stage());
}

bool ClientTest::isLoadingShown() const {
    return std::ranges::any_of(display->overlay().children(),
        [](const auto& child) { return dynamic_cast<const launcher::PreloaderView*>(child.get()) != nullptr; });
}

bool ClientTest::isTouchable() const {
    return Core::game().inputLocks().state().isTouchable;
}

std::string ClientTest::screen() {
    return game::navigation::ScreenManager::getInstance().currentScreenName();
}

bool ClientTest::runToScreen(const std::string& name, double mostSeconds) {
    return runUntil([&] { return screen() == name && isTouchable(); }, mostSeconds);
}

bool ClientTest::runToHome(double mostSeconds) {
    return runUntil(
        [&] {
            return !findViews<game::screens::MainScreen>(display->stage()).empty() && isTouchable() &&
                   !Core::userState().isInitializing() && !isLoadingShown();
        },
        mostSeconds);
}

void ClientTest::closeWindows() {
    for (int i = 0; i < 10 && toolkit::PopupOrganizer::hasOpenObjects(); ++i) {
        press(platform::Key::BACK);
        run(1);
    }
}

bool ClientTest::goHome(double mostSeconds) {
    const int64_t end = loop.now() + int64_t(mostSeconds * 1000);
    std::string former;
    int tries = 0;
    while (!runToHome(2)) {
        if (loop.now() >= end)
            return false;
        const std::string present = screen();
        if (isLoadingShown() || present == "main")
            continue;
        tries = present == former ? tries + 1 : 1;
        if (present.starts_with("event") || tries % 3 == 0)
            touch(1450, 970); // What is told there wants to be read: the back key does not close it.
        else
            press(platform::Key::BACK); // It may have closed a window only, or come while the screen was opening.
        former = present;
    }
    return true;
}

void ClientTest::tap(double x, double y) {
    EXPECT_TRUE(runUntil([&] { return !Core::exists() || isTouchable(); })) << "nothing can be touched";
    touch(x, y);
}

void ClientTest::touch(double x, double y) {
    drag({x, y}, {x + 4, y + 4}); // No finger rests.
}

void ClientTest::drag(display::Point from, display::Point to) {
    const display::Point halfWay{(from.x + to.x) / 2, (from.y + to.y) / 2};
    for (const auto& [type, point] :
        {std::pair(platform::PointerEvent::DOWN, from), {platform::PointerEvent::MOVE, halfWay},
            {platform::PointerEvent::MOVE, to}, {platform::PointerEvent::UP, to}}) {
        finger(type, point);
        run(0.05);
    }
}

void ClientTest::finger(std::string_view type, display::Point onStage) {
    const auto place = display->toWindow(onStage);
    platform::PointerEvent event(type, place.x, place.y);
    event.isFinger = true;
    window->dispatchEvent(event);
}

void ClientTest::tap(const std::string& text) {
    if (const auto place = waitFor(text))
        tap(place->x, place->y);
}

void ClientTest::tapTwice(const std::string& text) {
    const auto place = waitFor(text);
    for (int i = 0; place && i < 2; ++i)
        touch(place->x, place->y);
}

std::optional<display::Point> ClientTest::waitFor(const std::string& text) {
    std::optional<display::Point> place;
    const auto isThere = [&] { return (place = reachablePlaceOf(text)).has_value(); };
    const auto isSeen = [&] {
        if (!isThere())
            return false;
        run(0.4); // Nobody's finger is there sooner, and a new window counts on that.
        return isThere();
    };
    EXPECT_TRUE(runUntil(isSeen)) << text
                                  << (isShown(text) ? " can't be touched" : " is not to be seen:\n" + shownText());
    return place;
}

std::optional<display::Point> ClientTest::reachablePlaceOf(const std::string& text) const {
    if (!Core::exists() || !isTouchable())
        return {};
    auto& stage = display->stage();
    std::optional<display::Point> place;
    forEachText(stage, [&](const std::string& shown, const display::DisplayObject& field) {
        if (shown != text)
            return;
        const auto area = field.bounds(&stage);
        const display::Point middle{area.x + area.width / 2, area.y + area.height / 2};
        const auto* touched = stage.hitTest(middle, true);
        if (touched && layerOf(*touched, stage) == layerOf(field, stage))
            place = middle;
    });
    return place;
}

void ClientTest::type(const std::string& text) {
    platform::TextInputEvent event(text);
    window->dispatchEvent(event);
    run(0.05);
}

void ClientTest::press(int key) {
    platform::KeyEvent event(platform::KeyEvent::DOWN, key);
    window->dispatchEvent(event);
    run(0.05);
}

void ClientTest::goBack() {
    EXPECT_TRUE(runUntil([&] { return isTouchable(); }));
    press(platform::Key::BACK);
}

void ClientTest::takePicture(const std::string& name) {
    const char* target = std::getenv("DUEL_PICTURES");
    if (!target)
        return;
    const auto takeAll = [&](const std::string& language) {
        std::istringstream sizes(
            wished("DUEL_SIZES", (std::to_string(_width) + "x" + std::to_string(_height)).c_str()));
        for (std::string size; sizes >> size;) {
            const int width = std::stoi(size);
            const int height = std::stoi(size.substr(size.find('x') + 1));
            if (width * _height != height * _width) {
                window->resize(width / reduction(), height / reduction());
                run(0.5); // Views move to where they belong on another screen.
            }
            window->resize(width, height);
            const std::string which = std::getenv("DUEL_SIZES") ? "_" + size : "";
            std::ofstream(std::string(target) + "/" + name + language + which + ".png")
                << platform::encodePng(display->takePicture());
        }
        window->resize(_width / reduction(), _height / reduction());
        if (std::getenv("DUEL_SIZES"))
            run(0.5); // All is back where a test touches it.
    };
    takeAll("");
    const char* language = std::getenv("DUEL_LANGUAGE");
    if (!language || !Core::exists())
        return;
    const std::string before = game::dic().getCurrentLangCode();
    if (before == language)
        return;
    for (const std::string& next : {std::string(language), before}) {
        game::dic().chooseLocale(next);
        runUntil([&] { return isTouchable(); });
        run(0.5);
        if (next == language)
            takeAll("_" + next);
    }
}

} // namespace tests
