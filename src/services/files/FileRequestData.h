#pragma once

#include "corelib/URLUtil.h"
#include "services/SmartURLLoader.h"
#include "services/files/IFilesManager.h"

#include <optional>
#include <vector>

namespace services {

/// One file that is wanted, and all who want it. The path before "?" tells files apart.
class FileRequestData {
public:
    FileRequestData(std::string baseUrl, std::string relativeUrl);

    const std::string& baseUrl() const { return _baseUrl; }
    void setBaseUrl(std::string baseUrl) { _baseUrl = std::move(baseUrl); }
    const std::string& relativeUrl() const { return _relativeUrl; }
    std::string cleanUrl() const { return cleanUrl(_relativeUrl); }
    static std::string cleanUrl(const std::string& url) { return url.substr(0, url.find('?')); }
    void addVersion(const std::string& version) {
        _relativeUrl = corelib::URLUtil::addQueryVersion(_relativeUrl, version);
    }
    /// Of the query: "v=12".
    std::string version() const;
    /// Where the version of a stored file stands.
    std::string versionPath() const { return cleanUrl() + std::string(VERSION_EXTENSION); }
    static constexpr std::string_view VERSION_EXTENSION = ".meta";

    SmartURLLoader::ProgressHandler progressHandler;
    /// Bytes, where they are known beforehand: an answer of another length has failed.
    std::optional<int64_t> expectedSize;
    /// Once downloaded it is written into the storage, before anybody gets it: players open it there by its path.
    bool isToBeStored = false;
    Urgency urgency = Urgency::NORMAL;

    /// The same callback is held once.
    void addCompleteCallback(const FileCompleteCallback& callback);
    void addFailCallback(const FileFailCallback& callback);
    /// Takes over what another request for the same file wants, and how urgently.
    void join(const FileRequestData& other);

    void callCompleteCallbacks(const FileBytes& bytes);
    void callFailCallbacks();

private:
    std::string _baseUrl;
    std::string _relativeUrl;
    std::vector<FileCompleteCallback> _completeCallbacks;
    std::vector<FileFailCallback> _failCallbacks;
};

} // namespace services
