#include "launcher/statics/StaticUpdater.h"

#include "corelib/GameCookie.h"
#include "corelib/Logger.h"
#include "platform/Files.h"
#include "platform/Loop.h"
#include "platform/Workers.h"
#include "platform/formats/NumberText.h"
#include "services/Configuration.h"
#include "services/analytics/Analytics.h"
#include "services/files/MobileFilesManager.h"

#include <array>

namespace launcher {

using corelib::GameCookie;
using corelib::Logger;
using platform::FileRoot;
using platform::Files;
using services::Analytics;
using services::SmartURLLoader;

namespace {

constexpr std::array<int, 4> MANIFEST_IDLE_TIMEOUTS_MS{500, 1000, 5000, 10000};
// Files are looked at in short turns, between which the screen shows how far it is.
constexpr int VERIFICATION_PAUSE_MS = 10;
constexpr int VERIFICATION_TURN_MS = 2;

void removeWithVersion(const StaticFileData& file) {
    Files::remove(file.infoPath());
    Files::remove(file.path);
}

} // namespace

void StaticUpdater::syncStatics(const std::string& relativeManifestUrl, Handlers handlers) {
    Logger::logInfo(this, "Sync statics started");
    const size_t version = relativeManifestUrl.find("v=");
    _manifestVersion = version == std::string::npos ? "" : relativeManifestUrl.substr(version + 2);
    if (!_manifestVersion.empty() &&
        _manifestVersion == GameCookie::getString(SO_PROCESSED_MANIFEST_VERSION, SO_SCOPE)) {
        handlers.downloadingComplete();
        return;
    }
    _handlers = std::move(handlers);
    _manifestUrl = services::Configuration::getInstance().staticPath() + "/" + relativeManifestUrl;
    _startTime = platform::Loop::current().now();
    Logger::logInfo(this, "load manifest by url: " + _manifestUrl);
    Analytics::event(ANALYTIC_LOG_CATEGORY, "load manifest", {{"url", _manifestUrl}, {"version", _manifestVersion}});
    requestManifest();
}

// --- The manifest ---

void StaticUpdater::requestManifest() {
    Logger::logInfo(this, "Load manifest from static server... Try count: " + std::to_string(_manifestTryCount + 1));
    const size_t timeout = std::min(size_t(_manifestTryCount), MANIFEST_IDLE_TIMEOUTS_MS.size() - 1);
    _manifestLoader = platform::create<SmartURLLoader>(
        SmartURLLoader::CompleteCallback(
            this, [this](const std::string&, std::string& archive) { handleArchive(archive); }),
        SmartURLLoader::FailCallback(this, &StaticUpdater::retryManifest));
    _manifestLoader->smartLoad(
        "", _manifestUrl, {.useCache = false, .idleTimeoutMilliseconds = MANIFEST_IDLE_TIMEOUTS_MS[timeout]});
}

void StaticUpdater::retryManifest(const std::string& address) {
    Logger::logWarning(this, "Error while loading manifest archive: " + address);
    ++_manifestTryCount;
    _timer.start(REQUEST_RETRY_DELAY_MS, {this, &StaticUpdater::requestManifest});
}

void StaticUpdater::handleArchive(std::string& archive) {
    Logger::logInfo(this, "Unzip manifest archive...");
    _unpacking = platform::Workers::run<std::optional<StaticManifest>>(
        [bytes = std::move(archive)] { return StaticManifest::unpack(bytes); },
        [this](std::optional<StaticManifest> manifest) {
            if (!manifest || manifest->files.empty()) { // Content without a single file is none.
                retryManifest(_manifestUrl);
                return;
            }
            _manifest = std::move(*manifest);
            checkManifest();
        });
}

void StaticUpdater::checkManifest() {
    Logger::logInfo(this, "Check files in manifest...");
    for (const std::string& line : _manifest.brokenLines)
        Logger::logError(this, "unusable line: " + line);

    // From here on the storage is between two versions. Were the former one published again after we got stuck, it
    // would otherwise count as processed.
    GameCookie::setValue(SO_PROCESSED_MANIFEST_VERSION, "", SO_SCOPE, GameCookie::Flush::NOW);

    const auto bytes = Files::read(FileRoot::STORAGE, LOCAL_MANIFEST_FILE_PATH);
    if (bytes && int64_t(bytes->size()) > services::MobileFilesManager::MISSING_FILE_SIZE)
        for (const auto& [path, file] : StaticManifest::parse(*bytes).files)
            if (!_manifest.files.contains(path)) {
                Logger::logInfo(this, "Delete file: " + path);
                removeWithVersion(file);
            }
    startVerification();
}

// --- What is there already ---

void StaticUpdater::startVerification() {
    Logger::logInfo(this, "verification files in manifest...");
    Analytics::event(ANALYTIC_LOG_CATEGORY, "verify content");
    for (const auto& [path, file] : _manifest.files)
        _filesToVerify.push_back(file);
    if (_filesToVerify.empty())
        finishVerification();
    else
        _timer.start(VERIFICATION_PAUSE_MS, {this, &StaticUpdater::verifySome});
}

void StaticUpdater::verifySome() {
    const auto& loop = platform::Loop::current();
    const int64_t end = loop.now() + VERIFICATION_TURN_MS;
    do {
        StaticFileData file = std::move(_filesToVerify.back());
        _filesToVerify.pop_back();
        if (!isCurrent(file)) {
            removeWithVersion(file);
            _totalBytes += file.size;
            _filesToDownload.push_back(std::move(file));
        }
        _handlers.verificationProgress(++_verifiedCount, int(_manifest.files.size()));
    } while (!_filesToVerify.empty() && loop.now() < end);

    if (_filesToVerify.empty())
        finishVerification();
    else
        _timer.restart();
}

bool StaticUpdater::isCurrent(const StaticFileData& file) const {
    if (Files::size(FileRoot::STORAGE, file.path) != file.size)
        return false;
    const auto info = Files::read(FileRoot::STORAGE, file.infoPath());
    return info && !info->empty() && file.matchWithInfoString(*info);
}

void StaticUpdater::finishVerification() {
    Logger::logInfo(this, "Verification completed");
    _handlers.filesSizeCalcComplete(_totalBytes);
}

// --- What is missing ---

void StaticUpdater::continueUpdateContent() {
    if (_filesToDownload.empty()) {
        complete(false);
        return;
    }
    const std::string megabytes = platform::fixedText(double(_totalBytes) / 1'048'576, 2);
    Logger::logInfo(this, "download content " + megabytes + " MB");
    Analytics::event(ANALYTIC_LOG_CATEGORY, "download content", {{"MB", megabytes}});
    _handlers.downloadingProgress(0, _totalBytes);

    Logger::logInfo(this, "Download content...");
    _downloader = platform::create<StaticDownloader>(
        StaticDownloader::ProgressCallback(
            this, [this](int64_t bytes) { _handlers.downloadingProgress(bytes, _totalBytes); }),
        StaticDownloader::CompleteCallback(this, &StaticUpdater::complete));
    _downloader->startDownloadContent(std::exchange(_filesToDownload, {}));
}

void StaticUpdater::complete(bool hasError) {
    if (hasError) {
        finish(true);
        return;
    }
    // The mark "complete" must not be on the disk before the files are.
    _syncing = Files::syncLater(whileAlive([this] {
        rememberManifest();
        finish(false);
    }));
}

void StaticUpdater::finish(bool hasError) {
    const std::string seconds = platform::fixedText(double(platform::Loop::current().now() - _startTime) / 1000, 2);
    Logger::logInfo(this, "complete for " + seconds + " seconds, hasError: " + (hasError ? "true" : "false"));
    Analytics::event(ANALYTIC_LOG_CATEGORY, "complete", {{"time", seconds}});
    const auto complete = _handlers.downloadingComplete;
    complete();
}

void StaticUpdater::rememberManifest() {
    if (Files::write(LOCAL_MANIFEST_FILE_PATH, _manifest.text))
        GameCookie::setValue(SO_PROCESSED_MANIFEST_VERSION, _manifestVersion, SO_SCOPE, GameCookie::Flush::NOW);
}

void StaticUpdater::destroy() {
    if (_manifestLoader)
        _manifestLoader->dispose();
    _unpacking.reset();
    _syncing.reset();
    _timer.stop();
    if (_downloader)
        _downloader->dispose();
    _handlers = {};
}

} // namespace launcher
