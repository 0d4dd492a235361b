#pragma once

#include "launcher/statics/StaticDownloader.h"
#include "platform/Timer.h"
#include "services/SmartURLLoader.h"

namespace launcher {

/// Brings the static content in the storage up to date with the server's manifest. An unchanged manifest costs nothing;
/// otherwise only what is missing or outdated is fetched, also after the program was killed in the middle of it.
/// Used once; lives until it tells that it is complete.
class StaticUpdater : public platform::Object {
public:
    static constexpr int REQUEST_RETRY_DELAY_MS = 1000;
    static constexpr std::string_view LOCAL_MANIFEST_FILE_PATH = "content_manifest";
    static constexpr std::string_view ANALYTIC_LOG_CATEGORY = "sync static";
    /// In the stored settings: the manifest that was processed without an error.
    static constexpr std::string_view SO_SCOPE = "mobile";
    static constexpr std::string_view SO_PROCESSED_MANIFEST_VERSION = "processedManifestVersion";

    struct Handlers {
        platform::Callback<void(int countDone, int countTotal)> verificationProgress;
        /// Now it waits for `continueUpdateContent`, so that the player can be asked.
        platform::Callback<void(int64_t totalBytes)> filesSizeCalcComplete;
        platform::Callback<void(int64_t doneBytes, int64_t totalBytes)> downloadingProgress;
        /// Exactly once, with or without errors; inside the call when there is nothing to do.
        platform::Callback<void()> downloadingComplete;
    };
    /// The address is relative to the static server; "v=" in it is followed by the manifest's version.
    void syncStatics(const std::string& relativeManifestUrl, Handlers handlers);
    void continueUpdateContent();

protected:
    StaticUpdater() = default;
    void destroy() override;

private:
    void requestManifest();
    void handleArchive(std::string& archive);
    void retryManifest(const std::string& address);
    void checkManifest();
    void startVerification();
    void verifySome();
    bool isCurrent(const StaticFileData& file) const;
    void finishVerification();
    void complete(bool hasError);
    void finish(bool hasError);
    void rememberManifest();

    Handlers _handlers;
    std::string _manifestUrl;
    std::string _manifestVersion;
    int _manifestTryCount = 0;
    int64_t _startTime = 0;
    StaticManifest _manifest;

    std::vector<StaticFileData> _filesToVerify;
    int _verifiedCount = 0;
    std::vector<StaticFileData> _filesToDownload;
    int64_t _totalBytes = 0;

    std::shared_ptr<services::SmartURLLoader> _manifestLoader;
    platform::Loop::Registration _unpacking;
    platform::Loop::Registration _syncing;
    platform::Timer _timer;
    std::shared_ptr<StaticDownloader> _downloader;
};

} // namespace launcher
