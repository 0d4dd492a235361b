#pragma once

#include "display/Texture.h"

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace toolkit {

/// Files that travel with the program, in its folder "assets/": needed before anything is downloaded. Each is asked for
/// by its path there, and only those that were registered are given out.
class EmbedsController : public platform::Object {
public:
    static EmbedsController& getInstance();

    void registerFiles(const std::vector<std::string>& paths) { _paths.insert(paths.begin(), paths.end()); }

    /// At its final size at once; the handler hears when the picture is in, or that it never will be. Null when there
    /// is no such picture: then the handler has heard of it already.
    display::TexturePtr loadTexture(const std::string& path, platform::Callback<void(bool isLoaded)> handler);
    /// For the few views that are drawn without the GPU.
    using BitmapHandler = platform::Callback<void(std::optional<platform::Bitmap>&)>;
    void loadBitmap(const std::string& path, BitmapHandler handler);
    std::optional<std::string> loadRawBytesData(const std::string& path);

protected:
    EmbedsController() = default;

private:
    void check(const std::string& path) const;
    void loadInto(const std::shared_ptr<display::TextureStorage>& storage, const std::string& path,
        platform::Callback<void(bool isLoaded)> handler);
    void decode(const std::string& path, std::string bytes, BitmapHandler handler);

    std::set<std::string> _paths;
};

} // namespace toolkit
