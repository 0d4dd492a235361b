#include "services/SmartURLLoader.h"

#include "services/Configuration.h"

namespace services {

void SmartURLLoader::load(platform::HttpRequest request) {
    send(std::move(request), DataFormat::TEXT, {});
}

void SmartURLLoader::smartLoad(const std::string& baseUrl, const std::string& relativeUrl, const Options& options) {
    _baseUrl = baseUrl;
    _relativeUrl = relativeUrl;
    send({.url = baseUrl.empty() ? relativeUrl : baseUrl + "/" + relativeUrl,
             .idleTimeoutMilliseconds = options.idleTimeoutMilliseconds,
             .mostBytes = options.mostBytes,
             .mustBeFresh = !options.useCache},
        options.dataFormat, options.progressHandler);
}

void SmartURLLoader::send(platform::HttpRequest request, DataFormat format, const ProgressHandler& progress) {
    if (isDisposed())
        return;
    if (request.url.starts_with("//"))
        request.url = Configuration::getInstance().protocol() + request.url;
    _dataFormat = format;
    _kept = platform::Loop::current().keep(shared_from_this());
    _call = platform::HttpClient::send(request, {
                                                    .completed = {this, &SmartURLLoader::handleComplete},
                                                    .failed = {this, &SmartURLLoader::handleFail},
                                                    .status = whileAlive([this](int status) { _status = status; }),
                                                    .progress = progress,
                                                });
}

void SmartURLLoader::handleComplete(std::string& body) {
    constexpr size_t LEAST_FILE_SIZE = 10;
    if (_dataFormat == DataFormat::BINARY && body.size() < LEAST_FILE_SIZE) {
        handleFail();
        return;
    }
    const auto complete = _completeCallback;
    dispose();
    complete(_relativeUrl, body);
}

void SmartURLLoader::handleFail() {
    const auto fail = _failCallback;
    dispose();
    fail(_relativeUrl);
}

void SmartURLLoader::destroy() {
    _call.reset();
    _completeCallback = {};
    _failCallback = {};
    _kept.reset();
}

} // namespace services
