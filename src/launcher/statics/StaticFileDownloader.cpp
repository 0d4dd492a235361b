#include "launcher/statics/StaticFileDownloader.h"

#include "corelib/Logger.h"
#include "services/Configuration.h"
#include "services/files/MobileFilesManager.h"

namespace launcher {

using corelib::Logger;
using services::FileBytes;
using services::FileRequestData;

void StaticFileDownloader::download(const StaticFileData& file) {
    _file = file;
    _isDone = false;
    _received = 0;

    const auto request =
        std::make_shared<FileRequestData>(services::Configuration::getInstance().staticPath(), file.path);
    request->addVersion(file.version);
    if (file.size > 0)
        request->expectedSize = file.size;
    request->progressHandler = {this, &StaticFileDownloader::handleProgress};
    request->addCompleteCallback({this, &StaticFileDownloader::handleBytes});
    request->addFailCallback({this, [this] { finish(true); }});
    _downloader = platform::create<services::FileDownloader>(request);
    _downloader->download({});
}

void StaticFileDownloader::handleProgress(int64_t loaded) {
    const int64_t delta = loaded - std::exchange(_received, loaded);
    if (delta != 0)
        _progressCallback(delta);
}

void StaticFileDownloader::handleBytes(const std::string&, const FileBytes& bytes) {
    handleProgress(int64_t(bytes->size()));
    // The version comes last: it vouches for a file that is there.
    write(_file.path, *bytes, whileAlive([this] {
        write(_file.infoPath(), _file.version, {this, [this] { finish(false); }});
    }));
}

void StaticFileDownloader::write(
    const std::string& path, const std::string& bytes, platform::Callback<void()> written) {
    _writing = services::MobileFilesManager::getInstance().writeFileToApplicationStorage(
        path, bytes, whileAlive([this, path, written](bool isWritten) {
            if (isWritten) {
                written();
                return;
            }
            Logger::logError(this, "Can not store file: " + path);
            finish(true);
        }));
}

void StaticFileDownloader::finish(bool hasError) {
    _hasError = hasError;
    _isDone = true;
    _completeCallback(*this);
}

void StaticFileDownloader::destroy() {
    if (_downloader)
        _downloader->dispose();
    _writing.reset();
}

} // namespace launcher
