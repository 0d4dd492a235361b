#include "launcher/preloader/PreloaderController.h"

#include "corelib/Logger.h"
#include "corelib/StringUtil.h"
#include "corelib/URLUtil.h"
#include "display/Display.h"
#include "launcher/locales/LocalesManager.h"
#include "platform/Guard.h"
#include "platform/Numbers.h"
#include "platform/formats/NumberText.h"
#include "services/AtfHelper.h"
#include "services/Configuration.h"
#include "services/MobilePlatformInfo.h"

namespace launcher {

using corelib::StringUtil;

namespace {

constexpr int64_t MEGABYTE = 1'048'576;

/// With the megabytes in the place that the text has for them.
std::string textWithSize(std::string_view key, int64_t bytes) {
    return StringUtil::replacer(
        LocalesManager::getInstance().getValue(key), {{"size", platform::fixedText(double(bytes) / MEGABYTE, 2)}});
}

std::string percents(int64_t done, int64_t total) {
    return "\n" + std::to_string(total == 0 ? 0 : platform::toInt(double(done) / double(total) * 100)) + "%";
}

} // namespace

void PreloaderController::showView(platform::Callback<void()> shownComplete) {
    _view = display::Display::current()->overlay().add<PreloaderView>(std::move(shownComplete));
}

void PreloaderController::loadGame(bool skipDownloadFromStatic, LoadCompleteListener loadComplete) {
    _loadCompleteListener = std::move(loadComplete);
    if (skipDownloadFromStatic) {
        loadMain();
        return;
    }
    _view->stopProgressTimer();
    _view->showText(LocalesManager::getInstance().getValue("mobile.content_verification"));
    const auto& textures = services::AtfHelper::getInstance();
    std::string manifestUrl = StringUtil::replaceAll(
        services::Configuration::getInstance().manifestUrl(), "{atf}", textures.compressionFormat());
    // A part of the version: who changes to the other form brings the storage up to date with it.
    if (!textures.canUseAtfTextures())
        manifestUrl = corelib::URLUtil::addVariable(manifestUrl, "textures", "plain");
    _updater = platform::create<StaticUpdater>();
    _updater->syncStatics(manifestUrl, {.verificationProgress = {this, &PreloaderController::showVerificationProgress},
                                           .filesSizeCalcComplete = {this, &PreloaderController::askBeforeDownload},
                                           .downloadingProgress = {this, &PreloaderController::showDownloadProgress},
                                           .downloadingComplete = {this, &PreloaderController::loadMain}});
}

void PreloaderController::showVerificationProgress(int countDone, int countTotal) {
    _view->showText(
        LocalesManager::getInstance().getValue("mobile.content_verification") + percents(countDone, countTotal));
}

void PreloaderController::askBeforeDownload(int64_t totalBytes) {
    const bool isLarge = totalBytes > NO_WI_FI_LOADING_THRESHOLD * MEGABYTE;
    if (!isLarge || services::MobilePlatformInfo::isNetConnectedWithWiFi()) {
        _updater->continueUpdateContent();
        return;
    }
    _view->showError(textWithSize("mobile.download_size_warning", totalBytes));
    _view->showButton(LocalesManager::getInstance().getValue("mobile.download_size_warning_button"),
        {_updater.get(), &StaticUpdater::continueUpdateContent});
}

void PreloaderController::showDownloadProgress(int64_t doneBytes, int64_t totalBytes) {
    _view->showText(textWithSize("mobile.downloading_content", totalBytes) + percents(doneBytes, totalBytes));
}

void PreloaderController::loadMain() {
    corelib::Logger::logInfo(this, "load main module");
    _view->showProgressIndicator();
    // On a turn of its own: the updater has told its last word only now.
    _nextTurn.start(0, {this, &PreloaderController::makeMain});
}

void PreloaderController::makeMain() {
    if (_updater)
        _updater->dispose();
    _updater.reset();
    std::shared_ptr<IMain> main;
    platform::Guard::run([&] { main = _makeMain ? _makeMain() : nullptr; });
    std::exchange(_loadCompleteListener, {})(main);
}

void PreloaderController::destroy() {
    _nextTurn.stop();
    if (_updater)
        _updater->dispose();
    if (_view)
        _view->removeFromParent(true);
}

} // namespace launcher
