#pragma once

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

    /// What has to happen to the bytes before anybody gets them; ends in `finish`.
    virtual void handleBytes(const FileBytes& bytes) { finish(bytes); }
    void finish(const FileBytes& bytes);

private:
    void tryToLoad();
    void handleComplete(const std::string& url, std::string& data);
    void handleFail();
    void handleAccessLost() { _attempts = 0; }
    void handleAccessRestored();
    void stopListening();

    std::shared_ptr<FileRequestData> _requestData;
    FinishCallback _finishCallback;
    int _attempts = 0;
    std::shared_ptr<SmartURLLoader> _loader;
    std::shared_ptr<Object> _self;
};

} // namespace services
