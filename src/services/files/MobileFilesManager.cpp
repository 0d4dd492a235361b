#include "services/files/MobileFilesManager.h"

#include "corelib/Logger.h"
#include "services/Configuration.h"

namespace services {

using platform::FileRoot;
using platform::Files;

/// Reads one file as a whole, aside. Without bytes it is not usable.
class MobileFilesManager::AsyncFileReader : public platform::Object {
public:
    using FinishCallback =
        platform::Callback<void(const std::shared_ptr<FileRequestData>& request, const FileBytes& bytes)>;

    const std::shared_ptr<FileRequestData>& requestData() const { return _requestData; }

    void readFile(FinishCallback finish) {
        _finishCallback = std::move(finish);
        if (_root == FileRoot::STORAGE && !_requestData->version().empty())
            _reading = Files::readLater(_root, _requestData->versionPath(), {this, &AsyncFileReader::handleVersion});
        else
            readBytes();
    }

protected:
    AsyncFileReader(FileRoot root, std::shared_ptr<FileRequestData> requestData)
        : _root(root), _requestData(std::move(requestData)) {}
    void destroy() override { _reading.reset(); }

private:
    /// Files that the manifest lists have versions of its own, and are current before anybody asks for them.
    void handleVersion(std::optional<std::string>& stored) {
        if (stored && stored->starts_with("v=") && *stored != "v=" + _requestData->version())
            _finishCallback(_requestData, nullptr);
        else
            readBytes();
    }
    void readBytes() {
        _reading = Files::readLater(_root, _requestData->cleanUrl(), {this, &AsyncFileReader::handleBytes});
    }
    void handleBytes(std::optional<std::string>& bytes) {
        const bool isUsable = bytes && int64_t(bytes->size()) > MISSING_FILE_SIZE;
        _finishCallback(_requestData, isUsable ? std::make_shared<const std::string>(std::move(*bytes)) : nullptr);
    }

    FileRoot _root;
    std::shared_ptr<FileRequestData> _requestData;
    FinishCallback _finishCallback;
    platform::Loop::Registration _reading;
};

void MobileFilesManager::init() {
    getInstance();
}

MobileFilesManager& MobileFilesManager::getInstance() {
    auto mobile = std::dynamic_pointer_cast<MobileFilesManager>(instance());
    if (!mobile) {
        mobile = platform::create<MobileFilesManager>();
        setInstance(mobile);
    }
    return *mobile;
}

void MobileFilesManager::destroy() {
    _readings.disposeAll();
    FilesManager::destroy();
}

void MobileFilesManager::loadClientFile(
    const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail) {
    if (const auto request = newRequest("loadClientFile", "", url, complete, fail))
        requestStoredFile(FileRoot::APPLICATION, request, {.primarily = true});
}

void MobileFilesManager::loadStaticFile(
    const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail, LoadOptions options) {
    if (const auto request = newRequest("loadStaticFile", "", url, complete, fail))
        requestStoredFile(FileRoot::STORAGE, request, options);
}

std::string MobileFilesManager::getFileFromStorage(const std::string& relativeUrl) const {
    return Files::nativePath(FileRoot::STORAGE, FileRequestData::cleanUrl(relativeUrl));
}

platform::Loop::Registration MobileFilesManager::writeFileToApplicationStorage(
    const std::string& relativeUrl, std::string bytes, platform::Callback<void(bool isWritten)> written) {
    return Files::writeLater(FileRequestData::cleanUrl(relativeUrl), std::move(bytes), std::move(written));
}

void MobileFilesManager::requestStoredFile(
    FileRoot root, const std::shared_ptr<FileRequestData>& request, LoadOptions options) {
    const std::string cleanUrl = request->cleanUrl();
    if (!Files::isSafePath(cleanUrl)) {
        failLater(request);
        return;
    }
    if (const auto pending = _readings.find(cleanUrl))
        pending->requestData()->join(*request);
    else
        _readings.add(cleanUrl, platform::create<AsyncFileReader>(root, request), options.primarily);
    startNextReading();
}

void MobileFilesManager::startNextReading() {
    if (const auto reader = _readings.takeNext())
        reader->readFile({this, &MobileFilesManager::finishReadFile});
}

void MobileFilesManager::finishReadFile(const std::shared_ptr<FileRequestData>& request, const FileBytes& bytes) {
    _readings.finish(request->cleanUrl());
    startNextReading();
    if (bytes) {
        request->callCompleteCallbacks(bytes);
        return;
    }
    corelib::Logger::logWarning(this, "needs download file: " + request->relativeUrl());
    request->setBaseUrl(Configuration::getInstance().staticPath());
    request->isToBeStored = true;
    requestFileOfOurs(request, {.primarily = true});
}

} // namespace services
