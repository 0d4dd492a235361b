#include "services/files/FilesManager.h"

#include "corelib/Logger.h"
#include "corelib/SingletonError.h"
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

bool FilesManager::isInstalled() {
    return installed() != nullptr;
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
    _downloads.giveUpAll();
}

void FilesManager::loadClientFile(
    const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail) {
    const auto& configuration = Configuration::getInstance();
    if (const auto request =
            newRequest("loadClientFile", configuration.clientPath(), url, complete, fail, Urgency::FIRST)) {
        request->addVersion(configuration.applicationVersion());
        requestFileOfOurs(request);
    }
}

void FilesManager::loadStaticFile(
    const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail, Urgency urgency) {
    if (const auto request =
            newRequest("loadStaticFile", Configuration::getInstance().staticPath(), url, complete, fail, urgency))
        requestFileOfOurs(request);
}

void FilesManager::loadExternalFile(
    const std::string& fullUrl, const FileCompleteCallback& complete, const FileFailCallback& fail, Urgency urgency) {
    if (const auto request = newRequest("loadExternalFile", "", fullUrl, complete, fail, urgency))
        requestWebFile(request);
}

std::shared_ptr<FileRequestData> FilesManager::newRequest(std::string_view operation, const std::string& baseUrl,
    const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail, Urgency urgency) const {
    if (url.empty() || !complete) {
        corelib::Logger::log(this,
            std::string(operation) + "() url: " + url + ", hasCallback: " + (complete ? "true" : "false"),
            corelib::LoggerMessageStatus::ERROR);
        return nullptr;
    }
    auto request = std::make_shared<FileRequestData>(baseUrl, url);
    request->addCompleteCallback(complete);
    request->addFailCallback(fail);
    request->urgency = urgency;
    return request;
}

void FilesManager::requestFileOfOurs(const std::shared_ptr<FileRequestData>& request) {
    if (request->baseUrl().empty() || !platform::Files::isSafePath(request->cleanUrl()))
        failLater(request);
    else
        requestWebFile(request);
}

void FilesManager::failLater(const std::shared_ptr<FileRequestData>& request) {
    corelib::Logger::logWarning(corelib::LogSource::ofClass<FilesManager>(), "refused: " + request->relativeUrl());
    platform::Loop::current().post([request] { request->callFailCallbacks(); });
}

void FilesManager::requestWebFile(const std::shared_ptr<FileRequestData>& request) {
    const std::string cleanUrl = request->cleanUrl();
    _downloads.add(cleanUrl, request, [&] { return platform::create<FileDownloader>(request); });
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
