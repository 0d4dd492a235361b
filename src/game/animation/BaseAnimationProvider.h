#pragma once

#include "display/Texture.h"
#include "game/animation/IAnimation.h"
#include "particles/QuarnParticleSystem.h"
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
    /// False when a part of it had to be left out.
    bool isWhole() const { return _isWhole; }

protected:
    /// A configuration (".pex") and one picture.
    struct ParticleEffect {
        particles::SystemOptions options;
        size_t picture = 0;
    };

    BaseAnimationProvider(std::string animationId, display::BlockFormats formats)
        : _animationId(std::move(animationId)), _formats(formats) {}

    const std::string& animationId() const { return _animationId; }
    void complain(std::string text) { _complaints.push_back(std::move(text)); }
    void leaveOut(std::string complaint) {
        _isWhole = false;
        complain(std::move(complaint));
    }

    // On the worker. They throw when something is missing or damaged.

    static const std::string& contentOf(const platform::ZipArchive& archive, std::string_view name);
    /// Of the visible entries with this extension.
    static std::vector<std::string> namesOf(const platform::ZipArchive& archive, std::string_view extension);
    /// Gives its number, by which its texture is known later.
    size_t addPicture(display::PictureContent content);
    /// Without its extension: it lies there as pixels or as blocks.
    display::PictureContent readPicture(const platform::ZipArchive& archive, std::string_view name) const;
    ParticleEffect readParticles(const platform::ZipArchive& archive, const std::string& archiveName);

    // Back on the loop's thread.

    const display::TexturePtr& texture(size_t picture) const { return _pictures[picture].texture; }
    std::shared_ptr<particles::QuarnParticleSystem> createParticles(const ParticleEffect& effect) const;

private:
    static std::string lastOf(const platform::ZipArchive& archive, std::string_view extension);
    static std::string lastPictureOf(const platform::ZipArchive& archive);

    struct Picture {
        display::PictureContent content; ///< Until the texture has it.
        display::TexturePtr texture;
    };

    std::string _animationId;
    display::BlockFormats _formats; ///< That the GPU takes.
    std::vector<Picture> _pictures;
    std::vector<std::string> _complaints;
    bool _isWhole = true;
};

} // namespace game::animation
