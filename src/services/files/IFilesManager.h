#pragma once

#include "platform/Callback.h"

#include <memory>
#include <string>

namespace services {

/// Shared by all who asked for the file, and by workers that decode it.
using FileBytes = std::shared_ptr<const std::string>;
/// The address as it was asked for, with its query.
using FileCompleteCallback = platform::Callback<void(const std::string& url, const FileBytes& bytes)>;
using FileFailCallback = platform::Callback<void(const std::string& url)>;

/// Who is served first. What nobody waits for is lifted as soon as somebody asks for it more urgently.
enum class Urgency {
    FIRST, ///< Ahead of all others.
    NORMAL,
    PRELOAD, ///< It is likely to be needed.
    IDLE,    ///< When nothing else is wanted.
};

/// The one way to the bytes of a file. Exactly one of the two callbacks comes, on a later turn. A file that several ask
/// for at a time is fetched once.
class IFilesManager {
public:
    virtual ~IFilesManager() = default;

    /// True when the client is installed: its own files lie beside it.
    virtual bool isApplication() const = 0;
    virtual void loadClientFile(
        const std::string& url, const FileCompleteCallback& complete, const FileFailCallback& fail = {}) = 0;
    virtual void loadStaticFile(const std::string& url, const FileCompleteCallback& complete,
        const FileFailCallback& fail = {}, Urgency urgency = Urgency::NORMAL) = 0;
    virtual void loadExternalFile(const std::string& fullUrl, const FileCompleteCallback& complete,
        const FileFailCallback& fail = {}, Urgency urgency = Urgency::NORMAL) = 0;
};

} // namespace services
