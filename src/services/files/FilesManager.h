#pragma once

#include "services/files/FileDownloader.h"

#include <deque>
#include <map>

namespace services {

/// The file service over the network: two downloads at a time, the urgent ones first, one download a file however many
/// ask for it.
class FilesManager : public platform::Object, public IFilesManager {
public:
    static constexpr int NUM_PARALLEL_LOADING = 2;

    /// The service that is installed; this one when none is.
    static IFilesManager& getInstance();
    /// Takes the installed service away; running loads are given up.
    static void destroyInstance();

    bool isApplication() const override;
    void loadClientFile(const std::string& url, const FileCompleteCallback& complete,
                        const FileFailCallback& fail) override;
    void loadStaticFile(const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail,
                        LoadOptions options) override;
    void loadExternalFile(const std::string& fullUrl, const FileCompleteCallback& complete,
                          const FileFailCallback& fail, LoadOptions options) override;

protected:
    FilesManager();
    static void setInstance(std::shared_ptr<FilesManager> instance);

    /// False, and a line in the log, when nothing could come of it.
    bool canLoad(std::string_view operation, const std::string& url, const FileCompleteCallback& complete) const;
    void requestWebFile(const std::string& base, const std::string& relativeUrl, const FileCompleteCallback& complete,
                        const FileFailCallback& fail, LoadOptions options);
    /// Joins the download that is under way for the same file, or queues this one.
    void requestWebFileByData(const std::shared_ptr<FileDownloader>& downloader, LoadOptions options);

private:
    void startNextDownload();
    void handleFinish(const std::string& cleanUrl);

    std::map<std::string, std::shared_ptr<FileDownloader>> _downloadersByCleanUrl;
    std::deque<std::shared_ptr<FileDownloader>> _priorityQueue;
    std::deque<std::shared_ptr<FileDownloader>> _normalQueue;
    int _parallelDownloadersNum = 0;
};

} // namespace services
