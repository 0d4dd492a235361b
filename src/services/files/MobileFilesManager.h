#pragma once

#include "services/files/FilesManager.h"

namespace services {

/// The file service of an installed client: files are read from the package and from the storage; what is missing
/// there is downloaded, stored and handed out.
class MobileFilesManager : public FilesManager {
public:
    static constexpr int NUM_PARALLEL_READING = 2;
    /// A file this small, or smaller, counts as missing.
    static constexpr int64_t MISSING_FILE_SIZE = 10;

    /// Installs it as the file service, before anything asks for a file.
    static void init();
    static MobileFilesManager& getInstance();

    void loadClientFile(const std::string& url, const FileCompleteCallback& complete,
                        const FileFailCallback& fail) override;
    void loadStaticFile(const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail,
                        LoadOptions options) override;

    /// The native path of a stored file, for players that open files themselves; the query counts for nothing. Empty
    /// when the path leaves the storage.
    std::string getFileFromStorage(const std::string& relativeUrl) const;

    using WrittenCallback = platform::Callback<void(bool isWritten)>;
    /// Replaces the whole file in one step, on a worker.
    void writeFileToApplicationStorage(const std::string& relativeUrl, FileBytes bytes, WrittenCallback written);

private:
    struct Reading;
    MobileFilesManager() = default;
};

} // namespace services
