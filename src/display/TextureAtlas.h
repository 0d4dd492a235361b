#pragma once

#include "display/Texture.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace display {

/// Many pictures in one texture, found by name. The list of regions is XML or JSON, with the same members:
///
///     <TextureAtlas width="512" height="512">
///         <SubTexture name="coin" x="2" y="2" width="60" height="58" rotated="true"
///                     frameX="-2" frameY="-3" frameWidth="64" frameHeight="64"/>
///     {"SubTexture": [{"name": "coin", "x": 2, "y": "2", "width": 60, "height": 58}]}
///
/// A frame is the untrimmed picture; it counts only when both its sizes are above 0.
class TextureAtlas {
public:
    /// Regions can be used before the texture's pixels are in. Throws when the description is neither form.
    explicit TextureAtlas(TexturePtr texture, std::string_view description = {});

    const TexturePtr& texture() const { return _texture; }
    /// Null when there is none of this name. Some packers leave the pictures' extension: "coin" finds "coin.png" too.
    TexturePtr region(std::string_view name) const;
    /// In alphabetical order.
    std::vector<std::string> names(std::string_view prefix = {}) const;
    /// A later region replaces an earlier one of its name.
    void addRegion(const std::string& name, const Texture::Region& region);

private:
    void readXml(std::string_view description);
    void readJson(std::string_view description);

    TexturePtr _texture;
    std::map<std::string, TexturePtr, std::less<>> _regions;
};

} // namespace display
