#include "launcher/statics/StaticDownloader.h"

#include <algorithm>

namespace launcher {

void StaticDownloader::startDownloadContent(std::vector<StaticFileData> files) {
    _files = std::move(files);
    const size_t count = std::min<size_t>(_files.size(), DOWNLOADING_WORKERS_COUNT);
    for (size_t i = 0; i < count; ++i) {
        _workers.push_back(platform::create<StaticFileDownloader>(
            StaticFileDownloader::CompleteCallback(this, &StaticDownloader::goToNextFile),
            StaticFileDownloader::ProgressCallback(
                this, [this](int64_t delta) { _progressCallback(_bytes += delta); })));
        startNextFile(*_workers.back());
    }
}

void StaticDownloader::startNextFile(StaticFileDownloader& worker) {
    const StaticFileData file = std::move(_files.back());
    _files.pop_back();
    worker.download(file);
}

void StaticDownloader::goToNextFile(StaticFileDownloader& worker) {
    _hasError |= worker.hasError();
    if (!_files.empty())
        startNextFile(worker);
    else if (std::ranges::all_of(_workers, [](const auto& each) { return each->done(); }))
        _completeCallback(_hasError);
}

void StaticDownloader::destroy() {
    for (const auto& worker : _workers)
        worker->dispose();
}

} // namespace launcher
