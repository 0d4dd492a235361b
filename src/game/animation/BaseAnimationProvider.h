#pragma once

#include "display/Texture.h"
#include "game/animation/IAnimation.h"
#include "platform/formats/Archive.h"

namespace game::animation {

/// What one archive holds. It is read on a worker, where it touches nothing else; back on the loop's thread it makes
/// any number of animations, which share it.
class BaseAnimationProvider {
public:
    virtual ~BaseAnimationProvider() = default;

    /// Before the first animation. The handler is asked for the archive after each lost context.
    void makeTextures(const platform::Callback<void()>& restoreHandler);
    /// Takes the pictures out of the same archive, read once more.
    void restoreTextures(BaseAnimationProvider& again);

    virtual std::shared_ptr<IAnimation> create() = 0;

    /// What whoever made the archive should know of it.
    const std::vector<std::string>& complaints() const { return _complaints; }

protected:
    explicit BaseAnimationProvider(std::string animationId) : _animationId(std::move(animationId)) {}

    const std::string& animationId() const { return _animationId; }
    /// What file systems put into archives for themselves.
    static bool isHidden(std::string_view entryName) {
        return entryName.starts_with('.') || entryName.find("/.") != std::string_view::npos;
    }
    /// Null when there is no such entry, or an empty one.
    static const std::string* contentOf(const platform::ZipArchive& archive, std::string_view name);
    void complain(std::string text) { _complaints.push_back(std::move(text)); }

    /// Decodes a picture and gives its number, by which its texture is known later.
    size_t addPicture(const platform::ZipArchive& archive, std::string_view name, bool isPremultiplied = false);
    const platform::Bitmap& picture(size_t number) const { return _pictures[number].pixels; }
    const display::TexturePtr& texture(size_t number) const { return _pictures[number].texture; }

private:
    struct Picture {
        platform::Bitmap pixels; ///< Until the texture has them.
        display::TexturePtr texture;
    };

    std::string _animationId;
    std::vector<Picture> _pictures;
    std::vector<std::string> _complaints;
};

} // namespace game::animation
