#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace game::assets {

/// A file on the static server as the dictionary and the news name it: {"u": path, "v": version, "w": width, "h":
/// height}. The path alone tells files apart.
struct AssetLink {
    std::string path;
    std::string version;
    int width = 0; ///< 0 when it is not told: the picture decides.
    int height = 0;

    /// Nothing when the text is no link.
    static std::optional<AssetLink> parse(std::string_view text);
    std::string url() const { return path + "?v=" + version; }
};

} // namespace game::assets
