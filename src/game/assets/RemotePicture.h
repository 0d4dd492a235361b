#pragma once

#include "display/Texture.h"
#include "display/TextureAtlas.h"

#include <string>
#include <vector>

namespace game::assets {

/// Fetches a picture of the static server into a texture, now and again after every lost context: no pixels are kept in
/// memory. The handler hears once that it is in, or that the first try has failed: others follow, and the texture is
/// filled as soon as one succeeds.
void loadInto(
    const display::TexturePtr& texture, const std::string& url, bool isUrgent, platform::Callback<void()> handler);
/// Somebody looks for them: those that did not come are asked for at once.
void hurryMissingPictures();

/// Many small pictures of one folder in one file. It is loaded when the first of them is asked for, and gone with the
/// last.
class RemoteAtlas : public platform::Object {
public:
    /// Where a picture would lie: "assets/common/coin.png" is "coin" in "assets/common/".
    struct Place {
        std::string folder;
        std::string name;
        static Place of(const std::string& path);
    };

    const std::string& url() const { return _url; }
    bool contains(const std::string& name) const { return _layout && _layout->region(name); }
    /// In, or it never will be.
    bool isLoaded() const { return _isLoaded; }
    /// Lives as long as anybody can still say that it is loaded.
    std::shared_ptr<void> loading() const { return _loading.lock(); }
    /// While it is being loaded, the handler waits to hear of this texture.
    using ReadyHandler = platform::Callback<void(const display::TexturePtr&)>;
    display::TexturePtr texture(const std::string& name, bool isUrgent, const ReadyHandler& handler);
    /// The host has another one in its place, with other pictures where these lie: what is shown of them comes back
    /// from memory.
    void giveWay();

protected:
    /// An unreadable description has no pictures.
    RemoteAtlas(std::string url, std::string description)
        : _url(std::move(url)), _description(std::move(description)) {}
    void initInstance() override;

private:
    void handleLoaded();

    std::string _url;
    std::string _description;
    std::unique_ptr<display::TextureAtlas> _layout; ///< Where they lie; its own texture stays empty.
    std::weak_ptr<const display::Texture> _whole;
    std::weak_ptr<int> _loading;
    std::vector<std::pair<std::weak_ptr<const display::Texture>, ReadyHandler>> _waiting;
    bool _isLoaded = false;
};

} // namespace game::assets
