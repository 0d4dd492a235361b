#include "services/files/MobileFilesManager.h"

#include "corelib/Logger.h"
#include "platform/Workers.h"
#include "services/Configuration.h"

namespace services {

using platform::FileRoot;
using platform::Files;

namespace {

/// Files that the manifest lists have versions of its own, and are current before anybody asks for them.
bool isOtherVersion(const std::string& stored, const FileRequestData& request) {
    return stored.starts_with("v=") && stored != "v=" + request.version();
}

bool isStored(const std::string& url) {
    const FileRequestData request("", url);
    if (Files::size(FileRoot::STORAGE, request.cleanUrl()) <= MobileFilesManager::MISSING_FILE_SIZE)
        return false;
    const auto version = Files::read(FileRoot::STORAGE, request.versionPath());
    return !version || !isOtherVersion(*version, request);
}

} // namespace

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

private:
    void handleVersion(std::optional<std::string>& stored) {
        if (stored && isOtherVersion(*stored, *_requestData))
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
        destroyInstance(); // Somebody outlived the last program, and has asked for a file since.
        mobile = platform::create<MobileFilesManager>();
        setInstance(mobile);
    }
    return *mobile;
}

void MobileFilesManager::destroy() {
    _looking.reset();
    _readings.giveUpAll();
    FilesManager::destroy();
}

void MobileFilesManager::loadClientFile(
    const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail) {
    if (const auto request = newRequest("loadClientFile", "", url, complete, fail, Urgency::FIRST))
        requestStoredFile(FileRoot::APPLICATION, request);
}

void MobileFilesManager::loadStaticFile(
    const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail, Urgency urgency) {
    if (const auto request = newRequest("loadStaticFile", "", url, complete, fail, urgency))
        requestStoredFile(FileRoot::STORAGE, request);
}

std::string MobileFilesManager::getFileFromStorage(const std::string& relativeUrl) const {
    return Files::nativePath(FileRoot::STORAGE, FileRequestData::cleanUrl(relativeUrl));
}

void MobileFilesManager::removeFromStorage(const std::string& relativeUrl) {
    if (const std::string path = FileRequestData::cleanUrl(relativeUrl); Files::isSafePath(path))
        Files::remove(path);
}

bool MobileFilesManager::nameStoredVersion(const std::string& relativeUrl) {
    const FileRequestData request("", relativeUrl);
    if (!Files::exists(FileRoot::STORAGE, request.cleanUrl()))
        return false;
    const auto version = Files::read(FileRoot::STORAGE, request.versionPath());
    if (version && version->starts_with("v="))
        return !isOtherVersion(*version, request);
    Files::write(request.versionPath(), "v=" + request.version());
    return true;
}

platform::Loop::Registration MobileFilesManager::writeFileToApplicationStorage(
    const std::string& relativeUrl, std::string bytes, platform::Callback<void(bool isWritten)> written) {
    return Files::writeLater(FileRequestData::cleanUrl(relativeUrl), std::move(bytes), std::move(written));
}

void MobileFilesManager::fetchMissingFiles(std::vector<std::string> urls) {
    _looking = platform::Workers::run<std::vector<std::string>>(
        [urls = std::move(urls)]() mutable {
            std::erase_if(urls, isStored);
            return std::move(urls);
        },
        [this](const std::vector<std::string>& missing) {
            for (const auto& url : missing)
                loadStaticFile(url, {[] {}}, {}, Urgency::IDLE);
        });
}

void MobileFilesManager::requestStoredFile(FileRoot root, const std::shared_ptr<FileRequestData>& request) {
    if (!Files::isSafePath(request->cleanUrl())) {
        failLater(request);
        return;
    }
    // What lies here serves one version only, unlike what the host sends.
    _readings.add(request->relativeUrl(), request, [&] { return platform::create<AsyncFileReader>(root, request); });
    startNextReading();
}

void MobileFilesManager::startNextReading() {
    if (const auto reader = _readings.takeNext())
        reader->readFile({this, &MobileFilesManager::finishReadFile});
}

void MobileFilesManager::finishReadFile(const std::shared_ptr<FileRequestData>& request, const FileBytes& bytes) {
    _readings.finish(request->relativeUrl());
    startNextReading();
    if (bytes) {
        request->callCompleteCallbacks(bytes);
        return;
    }
    corelib::Logger::logWarning(this, "needs download file: " + request->relativeUrl());
    request->setBaseUrl(Configuration::getInstance().staticPath());
    request->isToBeStored = true;
    if (request->urgency == Urgency::NORMAL)
        request->urgency = Urgency::FIRST; // Somebody thought that it is here.
    requestFileOfOurs(request);
}

} // namespace services
