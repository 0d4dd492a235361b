#pragma once

#include "platform/Loop.h"
#include "services/files/FileRequestData.h"

namespace services {

/// Downloads one file, with further tries once the internet is there. Without internet it waits as long as it takes.
/// It needs no holder while it runs.
class FileDownloader : public platform::Object {
public:
    /// Further tries after the first.
    static constexpr int NUM_LOADING_ATTEMPTS = 2;

    /// Comes once, before the request's own callbacks.
    using FinishCallback = platform::Callback<void(const std::string& cleanUrl)>;

    const std::shared_ptr<FileRequestData>& requestData() const { return _requestData; }
    void download(FinishCallback finish);

protected:
    explicit FileDownloader(std::shared_ptr<FileRequestData> requestData) : _requestData(std::move(requestData)) {}
    void destroy() override;

private:
    void tryToLoad();
    void waitForAccess();
    void handleComplete(const std::string& url, std::string& data);
    void handleFail();
    void handleAccessLost() { _attempts = 0; }
    void handleAccessRestored();
    void store(const FileBytes& bytes);
    /// Without bytes it has failed.
    void finish(const FileBytes& bytes);

    std::shared_ptr<FileRequestData> _requestData;
    FinishCallback _finishCallback;
    int _attempts = 0;
    std::shared_ptr<SmartURLLoader> _loader;
    platform::Loop::Registration _writing;
    platform::Loop::Registration _kept;
};

} // namespace services
