#pragma once

#include "game/assets/RemotePicture.h"
#include "toolkit/textures/TexturesManager.h"

#include <set>

namespace game::assets {

struct TextureOptions {
    bool isSaved = false;  ///< It stays for the life of the program.
    bool isUrgent = false; ///< Ahead of pictures that nobody waits for.
    bool isRepeated = false;
    /// Keeps it smooth when it is shown smaller, for a third more memory. Atlases always have them.
    bool hasMipMaps = true;
};

/// The textures of the whole game. Views ask for a picture by its key in the dictionary or by a link that a record
/// holds, and get a texture of its final size at once.
class GameTexturesManager : public toolkit::TexturesManager {
public:
    /// Takes the place of the toolkit's own.
    static GameTexturesManager& getInstance();

    /// An art of the dictionary, or a picture in one of the atlases, those of the language last. Red when there is
    /// none.
    display::TexturePtr getTextureByDicKey(const std::string& key, TextureOptions options = {});
    display::TexturePtr getTextureByDicLink(const std::string& link, TextureOptions options = {});
    static bool isDicLink(std::string_view text);
    /// A picture of which only the place is known. It has no size until it is in.
    display::TexturePtr getTextureByPath(const std::string& path);
    /// Of the atlas in which an art lies, in the form that this device takes; empty when it lies in none.
    std::string atlasUrlOf(const std::string& key) const;

protected:
    GameTexturesManager() = default;
    void initInstance() override;

private:
    void updateAtlases();
    display::TexturePtr errorTexture(const std::string& reason);
    RemoteAtlas* findAtlas(const RemoteAtlas::Place& place) const;
    display::TexturePtr storeRegion(
        const std::string& id, RemoteAtlas& atlas, const std::string& name, TextureOptions options);
    display::TexturePtr storePicture(const std::string& id, const std::string& url,
        std::shared_ptr<display::Texture> texture, TextureOptions options);

    std::map<std::string, std::shared_ptr<RemoteAtlas>> _atlases; ///< By folder.
    std::set<std::string> _loadedAlone;                           ///< Pictures that were in no atlas.
};

} // namespace game::assets
