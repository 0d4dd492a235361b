#pragma once

#include "platform/formats/Picture.h"
#include "services/files/IFilesManager.h"

namespace services {

/// Fetches one picture through the file service and decodes it aside. It tells one outcome, once, and needs no holder;
/// `dispose()` gives it up, and nobody is told.
class SmartLoader : public platform::Object {
public:
    /// The pixels are premultiplied and may be taken.
    using CompleteCallback = platform::Callback<void(const std::string& fileRelativeUrl, platform::Bitmap& content)>;

    /// A file that came with the application.
    static std::shared_ptr<SmartLoader> loadClientFile(
        const std::string& relativeUrl, CompleteCallback complete, FileFailCallback fail = {});
    static std::shared_ptr<SmartLoader> loadStaticFile(const std::string& relativeUrl, CompleteCallback complete,
        FileFailCallback fail = {}, Urgency urgency = Urgency::NORMAL);
    static std::shared_ptr<SmartLoader> loadExternalFile(const std::string& fullUrl, CompleteCallback complete,
        FileFailCallback fail = {}, Urgency urgency = Urgency::NORMAL);

    const std::string& fileRelativeUrl() const { return _fileRelativeUrl; }

protected:
    SmartLoader(std::string url, CompleteCallback complete, FileFailCallback fail)
        : _fileRelativeUrl(std::move(url)), _completeCallback(std::move(complete)), _failCallback(std::move(fail)) {}
    void destroy() override;

private:
    static std::shared_ptr<SmartLoader> start(const std::string& url, CompleteCallback complete, FileFailCallback fail);
    void handleFile(std::optional<std::string>& bytes);
    void decodeShared(const std::string& url, const FileBytes& bytes);
    void decode(std::string bytes);
    void handleContent(std::optional<platform::Bitmap>& content);
    void handleFail();

    std::string _fileRelativeUrl;
    CompleteCallback _completeCallback;
    FileFailCallback _failCallback;
    platform::Loop::Registration _work; ///< Reading or decoding.
    platform::Loop::Registration _kept; ///< A running load needs no other holder.
};

} // namespace services
