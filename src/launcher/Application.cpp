#include "launcher/Application.h"

#include "console/MobileConsoleController.h"
#include "corelib/HardwareInfo.h"
#include "corelib/LaunchParams.h"
#include "corelib/LogKeeper.h"
#include "corelib/Logger.h"
#include "corelib/StageProvider.h"
#include "display/Gpu.h"
#include "launcher/ApplicationUtils.h"
#include "launcher/WebHost.h"
#include "launcher/locales/LocalesManager.h"
#include "launcher/provider/MobilePlatformDataProvider.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/SoftwareDriver.h"
#include "platform/device/Services.h"
#include "services/AtfHelper.h"
#include "services/Configuration.h"
#include "services/ErrorsProcessor.h"
#include "services/InternetAccessTester.h"
#include "services/analytics/AppsFlyerProvider.h"
#include "services/analytics/GoogleAnalyticsController.h"
#include "services/analytics/MobileAmplitudeController.h"
#include "services/analytics/StartGameStatistic.h"
#include "services/device/AccountManager.h"
#include "services/device/FacebookProvider.h"
#include "services/device/ImmersiveMode.h"
#include "services/device/TBLXExtension.h"
#include "services/files/MobileFilesManager.h"
#include "services/notifications/NotificationManager.h"
#include "services/purchases/BillingProvider.h"

namespace launcher {

using corelib::LaunchParams;
using corelib::Logger;
using corelib::StageProvider;
using services::Analytics;
using services::StartGameStatistic;
using services::TBLXExtension;

namespace {

constexpr int AGREEMENT_VERSION = 1;

/// Of the application's descriptor.
const std::string& setting(std::string_view key) {
    return platform::Application::getInstance().descriptor(key);
}

/// The version that decides the format promises much; the GPU's own list tells the truth. Where the processor does its
/// work, compressed pictures would cost time and spare nothing.
bool takesCompressedPictures(const std::string& format) {
    using display::BlockFormat;
    const auto formats = display::Gpu::blockFormats();
    return !platform::isSoftwareDriver() && ((format == "etc2" && formats.contains(BlockFormat::ETC2_ALPHA)) ||
                                                (format == "etc1" && formats.contains(BlockFormat::ETC1)) ||
                                                (format == "dxt" && formats.contains(BlockFormat::DXT5)));
}

} // namespace

void Application::initInstance() {
    startLog();
    platform::Guard::setReporter([](const platform::EscapedError& error) {
        services::ErrorsProcessor::getInstance().processUncaughtErrorEvent(error); // The game puts its own there.
    });
    prepareStage();
    services::MobileFilesManager::init();
    console::MobileConsoleController::init();
    services::ImmersiveMode::initialize(_window);

    _preloaderController = platform::create<PreloaderController>(_makeMain);
    _preloaderController->showView({this, &Application::loadLocales});
}

void Application::startLog() {
    LaunchParams::setVersion(setting("version"));
    corelib::LogKeeper::getInstance().init();
    Logger::setTraceAllMessages(false);
    Logger::init();
    Logger::logInfo(this, "App directory: " + platform::Files::nativePath(platform::FileRoot::APPLICATION, "."));
    Logger::logInfo(this, "App storage directory: " + platform::Files::nativePath(platform::FileRoot::STORAGE, "."));
    Logger::logInfo(this, "App version number: " + LaunchParams::version());
    Logger::logInfo(this, "App build revision: " + setting("revision"));
    Logger::logInfo(this, "App product name: android");
    Logger::logInfo(this, "App version state: pr");
}

void Application::prepareStage() {
    platform::Application::getInstance().keepAwake();
    // The device's back key never closes the application; the game gives it a meaning.
    _window->addEventListener(platform::KeyEvent::DOWN, whileAlive([](platform::KeyEvent& event) {
        if (event.code == platform::Key::BACK)
            event.preventDefault();
    }));
    StageProvider::init(_window);
    StageProvider::addCallbackForActivate({this, &Application::handleActivate});
    StageProvider::addCallbackForDeactivate({this, &Application::handleDeactivate});
}

// --- The start ---

void Application::loadLocales() {
    LocalesManager::getInstance().init({this, &Application::askConsent});
}

void Application::askConsent() {
    TBLXExtension::instance().checkGDPR(
        setting("publisherApplicationId"), AGREEMENT_VERSION, {this, &Application::handleConsent});
}

void Application::handleConsent(bool isAgreed) {
    if (!isAgreed) {
        platform::Application::getInstance().exit();
        return;
    }
    startAnalytics();
    startPublisherServices();
    loadRemoteConfig();
}

void Application::startAnalytics() {
    services::AppsFlyerProvider::init(setting("pushSenderId"), setting("attributionKey"));
    if (auto* attribution = services::AppsFlyerProvider::getInterface())
        attribution->reportLaunch();
    Analytics::setControllerForGoogleAnalytics(std::make_shared<services::GoogleAnalyticsController>());
    const auto productAnalytics = std::make_shared<services::MobileAmplitudeController>();
    productAnalytics->init(setting("analyticsKey"));
    Analytics::setControllerForAmplitude(productAnalytics);
    Analytics::event("entrance");
}

void Application::startPublisherServices() {
    auto& publisher = TBLXExtension::instance();
    _isPublisherReady = true;
    publisher.initialize(setting("publisherApplicationId"), setting("publisherApplicationSecret"));

    const std::string openGlVersion = publisher.getOpenGlVersion();
    corelib::HardwareInfo::getHardwareInfo().set("openGlVersion", openGlVersion);
    auto& textures = services::AtfHelper::getInstance();
    textures.detectFormatByOpenGlVersion(openGlVersion);
    const bool isCompressed = takesCompressedPictures(textures.compressionFormat());
    textures.setCanUseAtfTextures(isCompressed);
    Logger::logInfo(this, "textures: " + (isCompressed ? textures.compressionFormat() : "plain"));
}

void Application::loadRemoteConfig() {
    _preloaderController->view()->showProgressIndicator();
    _remoteConfigLoader = platform::create<RemoteConfigLoader>();
    _remoteConfigLoader->load({.success = {this, &Application::handleConfig},
        .error = {this, &Application::handleBrokenBuild},
        .noInternet = {this, [this] { showError(localeText("mobile.no_internet"), false); }},
        .noHost = {this, [this] { showError(localeText("mobile.no_host"), false); }}});
}

void Application::handleBrokenBuild() {
    Logger::logWarning(this, "App build broken. Please download latest build");
    Analytics::event(Analytics::EVENT_CATEGORY_ERROR, "app broken");
    showError(localeText("mobile.app_is_broken"), false);
}

void Application::handleConfig() {
    _preloaderController->view()->showProgressIndicator();
    auto& configuration = services::Configuration::getInstance();
    configuration.init();
    if (!ApplicationUtils::isCurrentVersionActual(LaunchParams::version(), configuration.minimalVersion())) {
        showError(localeText("mobile.app_updated"), false);
        ApplicationUtils::openApplicationPageInStore();
        return;
    }
    startServices();
    _preloaderController->loadGame(false, {this, &Application::handOver});
}

void Application::startServices() {
    services::BillingProvider::getInstance().initialize(
        setting("storePublicKey"), WebHost::plainAddress("/mobile/google_purchase/"));
    services::NotificationManager::getInstance().initialize(setting("pushSenderId"));
    services::FacebookProvider::getInstance().initialize(setting("socialApplicationId"));
    services::AccountManager::getInstance().initialize();
}

void Application::handOver(const std::shared_ptr<IMain>& main) {
    StartGameStatistic::send(StartGameStatistic::ACTION_MAIN_LOAD, StartGameStatistic::LABEL_MAIN_LOAD_SUCCESS);
    _main = main;
    if (_main)
        _dataProvider = platform::create<MobilePlatformDataProvider>();
    if (!_main || !platform::Guard::run([this] { _main->init(*this, _dataProvider); }))
        showError("FATAL ERROR", false);
}

// --- For the game ---

void Application::showError(const std::string& text, bool needStartupInfo) {
    if (_preloaderController)
        _preloaderController->view()->showError(text, needStartupInfo);
}

void Application::clearDisplayList() {
    Logger::logInfo(this, "clearDisplayList");
    if (const auto controller = std::exchange(_preloaderController, nullptr))
        controller->dispose();
}

std::string Application::localeText(std::string_view key) const {
    return LocalesManager::getInstance().getValue(key);
}

// --- The background ---

void Application::handleActivate() {
    Logger::logInfo(this, "App resume");
    if (_isPublisherReady)
        TBLXExtension::instance().activate();
}

void Application::handleDeactivate() {
    Logger::logInfo(this, "App suspend");
    if (_isPublisherReady)
        TBLXExtension::instance().deactivate();
}

void Application::destroy() {
    if (_remoteConfigLoader)
        _remoteConfigLoader->dispose();
    if (_preloaderController)
        _preloaderController->dispose();
    // Both wait on a loop that ends. Another program may begin in this process.
    services::FilesManager::destroyInstance();
    services::InternetAccessTester::destroyInstance();
}

} // namespace launcher
