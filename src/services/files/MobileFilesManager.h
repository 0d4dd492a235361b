#pragma once

#include "platform/Files.h"
#include "services/files/FilesManager.h"

namespace services {

/// The file service of an installed client: files are read from the package and from the storage; what is missing
/// there is downloaded, stored and handed out.
class MobileFilesManager : public FilesManager {
public:
    /// A file this small, or smaller, counts as missing.
    static constexpr int64_t MISSING_FILE_SIZE = 10;

    /// Installs it as the file service, before anything asks for a file.
    static void init();
    static MobileFilesManager& getInstance();

    void loadClientFile(
        const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail = {}) override;
    void loadStaticFile(const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail = {},
        Urgency urgency = Urgency::NORMAL) override;

    /// The native path of a stored file, for players that open files themselves; the query counts for nothing. Empty
    /// when the path leaves the storage.
    std::string getFileFromStorage(const std::string& relativeUrl) const;

    /// For what turned out to be damaged: nobody would ever look at it again.
    static void removeFromStorage(const std::string& relativeUrl);
    /// What the start has brought is current whatever version is asked for. From now on it is only this one. False when
    /// another one is stored, or none.
    static bool nameStoredVersion(const std::string& relativeUrl);

    /// Brings those of them into the storage that are missing there, or are of another version, while nothing else is
    /// wanted.
    void fetchMissingFiles(std::vector<std::string> urls);

    /// Replaces the whole file in one step, on a worker. The handler hears nothing once the handle is given up.
    [[nodiscard]] platform::Loop::Registration writeFileToApplicationStorage(
        const std::string& relativeUrl, std::string bytes, platform::Callback<void(bool isWritten)> written);

protected:
    MobileFilesManager() = default;
    void destroy() override;

private:
    class AsyncFileReader;

    void requestStoredFile(platform::FileRoot root, const std::shared_ptr<FileRequestData>& request);
    void startNextReading();
    void finishReadFile(const std::shared_ptr<FileRequestData>& request, const FileBytes& bytes);

    LoadQueue<AsyncFileReader> _readings;
    platform::Loop::Registration _looking;
};

} // namespace services
