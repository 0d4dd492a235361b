#pragma once

#include "display/Texture.h"
#include "services/SmartLoader.h"

#include <map>
#include <string>
#include <vector>

namespace launcher {

/// The pictures of the loading screen, from the application's own files.
class PreloaderBitmapsManager : public platform::Object {
public:
    static constexpr const char* BG = "assets/preloader/bg.jpg";
    static constexpr const char* BUTTON = "assets/preloader/button.png";

    /// What can't be loaded is left out: the screen works without it.
    void preloadAll(platform::Callback<void()> complete) { preload({BUTTON, BG}, std::move(complete)); }
    /// From the last to the first. Throws while an earlier list is being loaded.
    void preload(std::vector<std::string> fileNames, platform::Callback<void()> complete);

    /// Null when there is none.
    display::TexturePtr getPreloadedBitmap(const std::string& fileName) const;

protected:
    PreloaderBitmapsManager() = default;
    void destroy() override;

private:
    void loadNext();

    std::vector<std::string> _fileNames;
    platform::Callback<void()> _completeCallback;
    std::shared_ptr<services::SmartLoader> _loader;
    std::map<std::string, display::TexturePtr> _bitmaps;
};

} // namespace launcher
