#pragma once

#include "services/files/FileDownloader.h"
#include "services/files/LoadQueue.h"

namespace services {

/// The file service over the network: two downloads at a time, the urgent ones first, one download a file however many
/// ask for it. Lives as long as the program.
class FilesManager : public platform::Object, public IFilesManager {
public:
    /// The service that is installed; this one when none is.
    static IFilesManager& getInstance();
    /// Takes the installed service away. Whoever waits for a file hears that it does not come.
    static void destroyInstance();
    /// False from then on: a program that ends asks for nothing more.
    static bool isInstalled();

    bool isApplication() const override { return true; }
    void loadClientFile(
        const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail = {}) override;
    void loadStaticFile(const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail = {},
        Urgency urgency = Urgency::NORMAL) override;
    void loadExternalFile(const std::string& fullUrl, const FileCompleteCallback& complete,
        const FileFailCallback& fail = {}, Urgency urgency = Urgency::NORMAL) override;

protected:
    FilesManager();
    void destroy() override;
    static const std::shared_ptr<FilesManager>& instance();
    static void setInstance(std::shared_ptr<FilesManager> instance);

    /// Null, and a line in the log, when nobody asked for anything.
    std::shared_ptr<FileRequestData> newRequest(std::string_view operation, const std::string& baseUrl,
        const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail,
        Urgency urgency) const;
    /// Paths come from outside: those that leave their folder fail, and so does all as long as the base is unknown.
    void requestFileOfOurs(const std::shared_ptr<FileRequestData>& request);
    /// Joins the download that is under way for the same file, or begins one.
    void requestWebFile(const std::shared_ptr<FileRequestData>& request);
    static void failLater(const std::shared_ptr<FileRequestData>& request);

private:
    void startNextDownload();
    void handleFinish(const std::string& cleanUrl);

    LoadQueue<FileDownloader> _downloads;
};

} // namespace services
