#include "services/files/FileDownloader.h"

#include "corelib/Logger.h"
#include "platform/Files.h"
#include "platform/Guard.h"
#include "platform/Workers.h"
#include "services/InternetAccessTester.h"

namespace services {

using corelib::Logger;
using platform::Files;

namespace {

/// Milliseconds without a byte. The device may have gone to another network, where the next try succeeds at once; if
/// the line is slow, that has the usual time.
constexpr int FIRST_PATIENCE = 10'000;

/// A file without a version counts as current for ever, as those do that came with the program. So the former one goes
/// first, and the new one comes last: whenever the program is killed, what is there has its own version.
///
/// The manifest need not know the file: who asks for another version of it later finds that this one is old.
bool replace(const FileRequestData& request, const std::string& bytes) {
    Files::remove(request.cleanUrl());
    const std::string version = request.version();
    return (version.empty() || Files::write(request.versionPath(), "v=" + version)) &&
           Files::write(request.cleanUrl(), bytes);
}

} // namespace

void FileDownloader::download(FinishCallback finish) {
    if (isDisposed())
        return;
    _finishCallback = std::move(finish);
    _kept = platform::Loop::current().keep(shared_from_this());
    tryToLoad();
}

void FileDownloader::tryToLoad() {
    if (!InternetAccessTester::getInstance().isAvailable()) {
        waitForAccess();
        return;
    }
    ++_attempts;
    _loader = platform::create<SmartURLLoader>(SmartURLLoader::CompleteCallback(this, &FileDownloader::handleComplete),
        SmartURLLoader::FailCallback(this, &FileDownloader::handleFail));
    _loader->smartLoad(_requestData->baseUrl(), _requestData->relativeUrl(),
        {.useCache = false,
            .idleTimeoutMilliseconds = _attempts == 1 ? FIRST_PATIENCE : 0,
            .mostBytes = _requestData->expectedSize.value_or(0),
            .progressHandler = _requestData->progressHandler});
}

void FileDownloader::waitForAccess() {
    auto& tester = InternetAccessTester::getInstance();
    tester.addEventListener(
        InternetAccessTester::EVENT_INTERNET_ACCESS_LOST, {this, &FileDownloader::handleAccessLost});
    tester.addEventListener(
        InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED, {this, &FileDownloader::handleAccessRestored});
    tester.testInternetAccess();
}

void FileDownloader::handleAccessRestored() {
    auto& tester = InternetAccessTester::getInstance();
    tester.removeEventListener(
        InternetAccessTester::EVENT_INTERNET_ACCESS_LOST, {this, &FileDownloader::handleAccessLost});
    tester.removeEventListener(
        InternetAccessTester::EVENT_INTERNET_ACCESS_RESTORED, {this, &FileDownloader::handleAccessRestored});
    tryToLoad();
}

void FileDownloader::handleComplete(const std::string& url, std::string& data) {
    if (int64_t(data.size()) != _requestData->expectedSize.value_or(int64_t(data.size()))) {
        handleFail();
        return;
    }
    Logger::logInfo(this, "Downloaded file: " + url);
    const auto bytes = std::make_shared<const std::string>(std::move(data));
    if (_requestData->isToBeStored)
        store(bytes);
    else
        finish(bytes);
}

void FileDownloader::store(const FileBytes& bytes) {
    _writing = platform::Workers::run<bool>(
        [file = FileRequestData("", _requestData->relativeUrl()), bytes] { return replace(file, *bytes); },
        [this, bytes](bool isStored) {
            if (!isStored) // Who asked is served all the same.
                Logger::logError(this, "Can not store file: " + _requestData->cleanUrl());
            finish(bytes);
        },
        platform::Workers::Kind::LASTING);
}

void FileDownloader::handleFail() {
    Logger::logError(this, "Error while downloading file: " + _requestData->relativeUrl() +
                               ", num attempts: " + std::to_string(_attempts));
    if (_attempts <= NUM_LOADING_ATTEMPTS)
        waitForAccess();
    else
        finish(nullptr);
}

void FileDownloader::finish(const FileBytes& bytes) {
    const auto self = shared_from_this();
    const auto request = _requestData;
    const auto finish = _finishCallback;
    dispose();
    platform::Guard::run([&] { finish(request->cleanUrl()); });
    if (bytes)
        request->callCompleteCallbacks(bytes);
    else
        request->callFailCallbacks();
}

void FileDownloader::destroy() {
    if (_loader)
        _loader->dispose();
    _writing.reset();
    _finishCallback = {};
    _kept.reset();
}

} // namespace services
