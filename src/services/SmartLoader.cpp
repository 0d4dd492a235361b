#include "services/SmartLoader.h"

#include "platform/Files.h"
#include "services/files/FilesManager.h"

namespace services {

std::shared_ptr<SmartLoader> SmartLoader::loadClientFile(
    const std::string& relativeUrl, CompleteCallback complete, FileFailCallback fail) {
    const auto loader = start(relativeUrl, std::move(complete), std::move(fail));
    auto& files = FilesManager::getInstance();
    if (!files.isApplication())
        files.loadClientFile(
            relativeUrl, {loader.get(), &SmartLoader::decodeShared}, {loader.get(), &SmartLoader::handleFail});
    else // An installed client has its own files at hand.
        loader->_work = platform::Files::readLater(
            platform::FileRoot::APPLICATION, relativeUrl, {loader.get(), &SmartLoader::handleFile});
    return loader;
}

std::shared_ptr<SmartLoader> SmartLoader::loadStaticFile(
    const std::string& relativeUrl, CompleteCallback complete, FileFailCallback fail, Urgency urgency) {
    const auto loader = start(relativeUrl, std::move(complete), std::move(fail));
    FilesManager::getInstance().loadStaticFile(
        relativeUrl, {loader.get(), &SmartLoader::decodeShared}, {loader.get(), &SmartLoader::handleFail}, urgency);
    return loader;
}

std::shared_ptr<SmartLoader> SmartLoader::loadExternalFile(
    const std::string& fullUrl, CompleteCallback complete, FileFailCallback fail, Urgency urgency) {
    const auto loader = start(fullUrl, std::move(complete), std::move(fail));
    FilesManager::getInstance().loadExternalFile(
        fullUrl, {loader.get(), &SmartLoader::decodeShared}, {loader.get(), &SmartLoader::handleFail}, urgency);
    return loader;
}

std::shared_ptr<SmartLoader> SmartLoader::start(
    const std::string& url, CompleteCallback complete, FileFailCallback fail) {
    auto loader = platform::create<SmartLoader>(url, std::move(complete), std::move(fail));
    loader->_kept = platform::Loop::current().keep(loader);
    return loader;
}

void SmartLoader::handleFile(std::optional<std::string>& bytes) {
    if (bytes)
        decode(std::move(*bytes));
    else
        handleFail();
}

void SmartLoader::decodeShared(const std::string&, const FileBytes& bytes) {
    decode(*bytes);
}

void SmartLoader::decode(std::string bytes) {
    _work = platform::decodePictureLater(std::move(bytes), {this, &SmartLoader::handleContent});
}

void SmartLoader::handleContent(std::optional<platform::Bitmap>& content) {
    if (!content) {
        handleFail();
        return;
    }
    const auto complete = _completeCallback;
    dispose();
    complete(_fileRelativeUrl, *content);
}

void SmartLoader::handleFail() {
    const auto fail = _failCallback;
    dispose();
    fail(_fileRelativeUrl);
}

void SmartLoader::destroy() {
    _work.reset();
    _completeCallback = {};
    _failCallback = {};
    _kept.reset();
}

} // namespace services
