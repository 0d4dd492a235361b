#include "launcher/preloader/PreloaderBitmapsManager.h"

#include "corelib/Logger.h"
#include "platform/Error.h"

namespace launcher {

using services::SmartLoader;

void PreloaderBitmapsManager::preload(std::vector<std::string> fileNames, platform::Callback<void()> complete) {
    if (_completeCallback)
        throw platform::Error("Unable preload while previous queue is not completed");
    _fileNames = std::move(fileNames);
    _completeCallback = std::move(complete);
    loadNext();
}

void PreloaderBitmapsManager::loadNext() {
    if (_fileNames.empty()) {
        std::exchange(_completeCallback, {})();
        return;
    }
    const std::string fileName = std::move(_fileNames.back());
    _fileNames.pop_back();
    _loader = SmartLoader::loadClientFile(fileName,
        {this,
            [this](const std::string& name, platform::Bitmap& bitmap) {
                _bitmaps[name] = display::Texture::fromBitmap(std::move(bitmap));
                loadNext();
            }},
        {this, [this](const std::string& name) {
             corelib::Logger::logError(this, "no picture: " + name);
             loadNext();
         }});
}

display::TexturePtr PreloaderBitmapsManager::getPreloadedBitmap(const std::string& fileName) const {
    const auto found = _bitmaps.find(fileName);
    return found == _bitmaps.end() ? nullptr : found->second;
}

void PreloaderBitmapsManager::destroy() {
    if (_loader)
        _loader->dispose();
    _bitmaps.clear();
}

} // namespace launcher
