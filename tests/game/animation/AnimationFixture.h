#pragma once

#include "game/animation/AnimationManager.h"
#include "platform/formats/Archive.h"
#include "platform/formats/Picture.h"
#include "services/files/MobileFilesManager.h"
#include "tests/display/DisplayFixture.h"
#include "tests/platform/support/TemporaryRoots.h"

namespace game::animation {

/// A stage, and archives in the storage as if they had been loaded.
class AnimationFixture : public display::DisplayFixture {
protected:
    using Entries = std::vector<platform::ZipArchive::Entry>;

    AnimationFixture() {
        services::MobileFilesManager::init();
        root = display->createRoot<display::Container>();
        display->start();
    }
    ~AnimationFixture() override { services::FilesManager::destroyInstance(); }

    /// Its link.
    static std::string store(const std::string& name, const std::string& bytes) {
        platform::Files::write(name, bytes);
        return linkTo(name);
    }
    static std::string store(const std::string& name, const Entries& entries) {
        return store(name, platform::writeZip(entries));
    }
    static std::string linkTo(const std::string& name) { return R"({"u":")" + name + R"(","v":1})"; }

    static std::string picture(int size = 8) {
        platform::Bitmap white(size, size);
        std::fill(white.pixels.begin(), white.pixels.end(), uint8_t(255));
        return platform::encodePng(white);
    }
    /// Ten white particles that stay at the emitter for a second each.
    static Entries particles() {
        return {{"particle.pex", R"(<config><maxParticles value="10"/><particleLifeSpan value="1"/>
            <startParticleSize value="20"/><finishParticleSize value="20"/><sourcePosition x="99" y="99"/>
            <blendFuncSource value="1"/><blendFuncDestination value="771"/></config>)"},
                {"texture.png", picture()}};
    }

    /// Lets all that is under way come to its end.
    void settle() { frames(10); }

    tests::TemporaryRoots roots;
    std::shared_ptr<display::Container> root;
    AnimationManager& manager = AnimationManager::getInstance();
};

} // namespace game::animation
