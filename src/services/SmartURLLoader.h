#pragma once

#include "platform/HttpClient.h"
#include "platform/Loop.h"

namespace services {

/// One request to a web host. It tells one outcome, once, and ends itself; it needs no holder for that. `dispose()`
/// gives the request up, and nobody is told.
class SmartURLLoader : public platform::Object {
public:
    /// The relative address as it was given, and the answer to take.
    using CompleteCallback = platform::Callback<void(const std::string& relativeUrl, std::string& data)>;
    using FailCallback = platform::Callback<void(const std::string& relativeUrl)>;
    using ProgressHandler = platform::Callback<void(int64_t loaded, int64_t total)>;

    /// Fewer than 10 bytes are no file: as BINARY they count as a failure.
    enum class DataFormat { TEXT, BINARY };

    struct Options {
        DataFormat dataFormat = DataFormat::BINARY;
        bool useCache = true;
        int idleTimeoutMilliseconds = 0; ///< 0: 30 s.
        int64_t mostBytes = 0;           ///< 0: 32 MB.
        ProgressHandler progressHandler = {};
    };

    /// A request that the caller prepared; the answer is text.
    void load(platform::HttpRequest request);
    /// `baseUrl`/`relativeUrl`, or the relative address alone.
    void smartLoad(const std::string& baseUrl, const std::string& relativeUrl, const Options& options);
    void smartLoad(const std::string& baseUrl, const std::string& relativeUrl) { smartLoad(baseUrl, relativeUrl, {}); }

    const std::string& baseUrl() const { return _baseUrl; }
    const std::string& relativeUrl() const { return _relativeUrl; }
    /// What the host answered; 0 when it could not be asked, or did not prove who it is.
    int status() const { return _status; }

protected:
    explicit SmartURLLoader(CompleteCallback complete = {}, FailCallback fail = {})
        : _completeCallback(std::move(complete)), _failCallback(std::move(fail)) {}
    void destroy() override;

private:
    void send(platform::HttpRequest request, DataFormat format, const ProgressHandler& progress);
    void handleComplete(std::string& body);
    void handleFail();

    CompleteCallback _completeCallback;
    FailCallback _failCallback;
    std::string _baseUrl;
    std::string _relativeUrl;
    DataFormat _dataFormat = DataFormat::TEXT;
    int _status = 0;
    std::shared_ptr<platform::HttpCall> _call;
    platform::Loop::Registration _kept; ///< A running request needs no other holder.
};

} // namespace services
