#pragma once

#include "launcher/statics/StaticFileData.h"
#include "services/files/FileDownloader.h"

namespace launcher {

/// Brings one file after another from the static server into the storage, each with its version beside it.
class StaticFileDownloader : public platform::Object {
public:
    using CompleteCallback = platform::Callback<void(StaticFileDownloader&)>;
    /// Bytes more than before; fewer when a download had to begin anew.
    using ProgressCallback = platform::Callback<void(int64_t delta)>;

    void download(const StaticFileData& file);
    /// Free for the next file.
    bool done() const { return _isDone; }
    bool hasError() const { return _hasError; }

protected:
    StaticFileDownloader(CompleteCallback complete, ProgressCallback progress)
        : _completeCallback(std::move(complete)), _progressCallback(std::move(progress)) {}
    void destroy() override;

private:
    void handleProgress(int64_t loaded);
    void handleBytes(const std::string& url, const services::FileBytes& bytes);
    void write(const std::string& path, const std::string& bytes, platform::Callback<void()> written);
    void finish(bool hasError);

    CompleteCallback _completeCallback;
    ProgressCallback _progressCallback;
    bool _isDone = true;
    bool _hasError = false;
    int64_t _received = 0;
    StaticFileData _file;
    std::shared_ptr<services::FileDownloader> _downloader;
    platform::Loop::Registration _writing;
};

} // namespace launcher
