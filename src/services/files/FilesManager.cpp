#include "services/files/FilesManager.h"

#include "corelib/Logger.h"
#include "corelib/SingletonError.h"
#include "corelib/URLUtil.h"
#include "platform/Files.h"
#include "services/Configuration.h"

namespace services {

namespace {

std::shared_ptr<FilesManager>& installed() {
    static std::shared_ptr<FilesManager> instance;
    return instance;
}

} // namespace

FilesManager::FilesManager() {
    if (installed())
        throw corelib::SingletonError();
}

IFilesManager& FilesManager::getInstance() {
    if (!installed())
        setInstance(platform::create<FilesManager>());
    return *installed();
}

const std::shared_ptr<FilesManager>& FilesManager::instance() {
    return installed();
}
void FilesManager::setInstance(std::shared_ptr<FilesManager> instance) {
    installed() = std::move(instance);
}

void FilesManager::destroyInstance() {
    if (const auto instance = std::exchange(installed(), nullptr))
        instance->dispose();
}

void FilesManager::destroy() {
    _downloads.disposeAll();
}

void FilesManager::loadClientFile(
    const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail) {
    const auto& configuration = Configuration::getInstance();
    if (const auto request = newRequest("loadClientFile", configuration.clientPath(), url, complete, fail)) {
        request->addVersion(configuration.applicationVersion());
        requestFileOfOurs(request, {.primarily = true});
    }
}

void FilesManager::loadStaticFile(
    const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail, LoadOptions options) {
    if (const auto request =
            newRequest("loadStaticFile", Configuration::getInstance().staticPath(), url, complete, fail))
        requestFileOfOurs(request, options);
}

void FilesManager::loadExternalFile(const std::string& fullUrl, const FileCompleteCallback& complete,
    const FileFailCallback& fail, LoadOptions options) {
    if (const auto request = newRequest("loadExternalFile", "", fullUrl, complete, fail))
        requestWebFile(request, options);
}

std::shared_ptr<FileRequestData> FilesManager::newRequest(std::string_view operation, const std::string& baseUrl,
    const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail) const {
    if (url.empty() || !complete) {
        corelib::Logger::log(this,
            std::string(operation) + "() url: " + url + ", hasCallback: " + (complete ? "true" : "false"),
            corelib::LoggerMessageStatus::ERROR);
        return nullptr;
    }
    auto request = std::make_shared<FileRequestData>(baseUrl, url);
    request->addCompleteCallback(complete);
    request->addFailCallback(fail);
    return request;
}

void FilesManager::requestFileOfOurs(const std::shared_ptr<FileRequestData>& request, LoadOptions options) {
    if (request->baseUrl().empty() || !platform::Files::isSafePath(request->cleanUrl()))
        failLater(request);
    else
        requestWebFile(request, options);
}

void FilesManager::failLater(const std::shared_ptr<FileRequestData>& request) {
    corelib::Logger::logWarning(corelib::LogSource::ofClass<FilesManager>(), "refused: " + request->relativeUrl());
    platform::Loop::current().post([request] { request->callFailCallbacks(); });
}

void FilesManager::requestWebFile(const std::shared_ptr<FileRequestData>& request, LoadOptions options) {
    const std::string cleanUrl = request->cleanUrl();
    if (const auto pending = _downloads.find(cleanUrl))
        pending->requestData()->join(*request);
    else
        _downloads.add(cleanUrl, platform::create<FileDownloader>(request), options.primarily);
    startNextDownload();
}

void FilesManager::startNextDownload() {
    if (const auto downloader = _downloads.takeNext())
        downloader->download({this, &FilesManager::handleFinish});
}

void FilesManager::handleFinish(const std::string& cleanUrl) {
    _downloads.finish(cleanUrl);
    startNextDownload();
}

} // namespace services
