#pragma once

#include "display/Texture.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace toolkit {

using display::Texture;
using display::TexturePtr;

/// Textures that several views share, by name. A texture lives as long as somebody holds it; what was asked for with
/// `isSaved` stays for the life of the program.
///
/// A texture exists at its final size at once; its picture may come later. Who wants to be shown whole waits for it.
class TexturesManager : public platform::Object {
public:
    static TexturesManager& getInstance();
    /// The game brings its own, once, before any view is made.
    static void setInstance(std::shared_ptr<TexturesManager> manager);

    /// Stands in for a texture that is missing or still to be chosen: 2 x 2, transparent.
    TexturePtr getEmpty();
    TexturePtr getTextureFromColor(int width, int height, uint32_t argb, bool isSaved = false);
    TexturePtr getTextureFromBitmap(const std::string& id, platform::Bitmap bitmap, bool isSaved = false);
    /// A region of another one; all of it without a region.
    TexturePtr getTextureFromTexture(const std::string& id, const TexturePtr& texture,
        const std::optional<display::Rectangle>& region = {}, bool isSaved = false);
    /// A picture that came with the program; null when there is none of this name.
    TexturePtr getTextureFromEmbeds(const std::string& embedId, bool isSaved = false);

    /// True also for textures that are not from here.
    bool isReady(const TexturePtr& texture) const;
    /// Calls on the next frame after the picture has come, the latest caller first; at once for a texture that is not
    /// from here.
    void addReadyCallback(const TexturePtr& texture, platform::Callback<void()> callback);

    /// One line for each, for the log.
    std::vector<std::string> statistics() const;

protected:
    TexturesManager() = default;

    /// What is known under a name, while it lives.
    TexturePtr find(const std::string& id, bool isSaved = false);
    /// `loading` lives as long as anybody can still say that the picture has come; without one it is not known.
    TexturePtr store(const std::string& id, TexturePtr texture, bool isReady, bool isSaved,
        const std::shared_ptr<void>& loading = nullptr);
    /// The picture has come, or never will: whoever waited goes on.
    void setReady(const TexturePtr& texture);

private:
    struct Entry {
        std::weak_ptr<const Texture> texture;
        TexturePtr saved;
        bool isReady = true;
        bool isCallScheduled = false;
        std::vector<platform::Callback<void()>> callbacks;
        double storedAt = 0; ///< On the application's frame clock.
        std::optional<std::weak_ptr<void>> loading = {};

        /// A program that ends takes along what it was loading; where another one begins in its process, it asks anew.
        bool isGivenUp() const { return !isReady && loading && loading->expired(); }
    };

    Entry* entryOf(const Texture* texture);
    void scheduleCallbacks(const std::string& id, Entry& entry);
    void runCallbacks(const std::string& id);
    void dropUnused();

    std::map<std::string, Entry> _storageById;
    std::map<const Texture*, std::string> _idsByTexture;
    size_t _dropUnusedAt = 0; ///< How many we may know before those that are gone leave the lists.
};

} // namespace toolkit
