#pragma once

#include "launcher/statics/StaticFileDownloader.h"

#include <vector>

namespace launcher {

/// Fetches a list of files, two at a time. One that fails doesn't keep the others.
class StaticDownloader : public platform::Object {
public:
    static constexpr int DOWNLOADING_WORKERS_COUNT = 2;

    /// All bytes so far.
    using ProgressCallback = platform::Callback<void(int64_t bytes)>;
    using CompleteCallback = platform::Callback<void(bool hasError)>;

    /// The list is worked off from its end.
    void startDownloadContent(std::vector<StaticFileData> files);

protected:
    StaticDownloader(ProgressCallback progress, CompleteCallback complete)
        : _progressCallback(std::move(progress)), _completeCallback(std::move(complete)) {}
    void destroy() override;

private:
    void goToNextFile(StaticFileDownloader& worker);
    void startNextFile(StaticFileDownloader& worker);

    ProgressCallback _progressCallback;
    CompleteCallback _completeCallback;
    std::vector<StaticFileData> _files;
    std::vector<std::shared_ptr<StaticFileDownloader>> _workers;
    int64_t _bytes = 0;
    bool _hasError = false;
};

} // namespace launcher
