#pragma once

#include "game/animation/AnimationManager.h"
#include "platform/formats/Archive.h"
#include "platform/formats/Picture.h"
#include "services/AtfHelper.h"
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
        services::AtfHelper::getInstance().setCanUseAtfTextures(false); // Only plain files lie here.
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

    /// A white square of 40 pixels round the origin, in both formats. "idle" takes a second, "cast" half of it and
    /// tells of its "action" in the middle; "late" shows the square only after a while.
    static Entries bones() {
        return {{"skeleton.json", R"({"skeleton": {"version": "3.8.99"},
            "bones": [{"name": "root"}, {"name": "body", "parent": "root"}],
            "slots": [{"name": "body", "bone": "body", "attachment": "box"}],
            "skins": [{"name": "default", "attachments": {"body": {"box": {"width": 40, "height": 40}}}}],
            "events": {"action": {}},
            "animations": {
              "idle": {"bones": {"body": {"translate": [{}, {"time": 1, "x": 100}]}}},
              "cast": {"events": [{"time": 0.25, "name": "action"}], "bones": {"body": {"rotate": [{"time": 0.5}]}}},
              "late": {"slots": {"body": {"attachment": [{}, {"time": 0.5, "name": "box"}, {"time": 1, "name": "box"}]}}}
            }})"},
            {"skeleton.atlas",
                "\nskeleton.png\nsize: 8,8\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\nbox\n"
                "  rotate: false\n  xy: 0, 0\n  size: 8, 8\n  orig: 8, 8\n  offset: 0, 0\n  index: -1\n"},
            {"skeleton.png", picture()}};
    }
    static Entries armature() {
        return {{"skeleton.json", R"({"version": "5.5", "frameRate": 24, "armature": [{"name": "figure",
            "bone": [{"name": "body"}],
            "slot": [{"name": "body", "parent": "body"}],
            "skin": [{"slot": [{"name": "body", "display": [{"name": "box", "transform": {"scX": 5, "scY": 5}}]}]}],
            "animation": [
              {"name": "idle", "duration": 24, "playTimes": 0, "bone": [{"name": "body", "translateFrame":
                [{"duration": 24, "tweenEasing": 0}, {"duration": 0, "x": 100}]}]},
              {"name": "cast", "duration": 12, "playTimes": 0},
              {"name": "late", "duration": 24, "playTimes": 0, "slot": [{"name": "body", "displayFrame":
                [{"duration": 12, "value": -1}, {"duration": 12}]}]}]}]})"},
            {"texture.json", R"({"SubTexture": [{"name": "box", "x": 0, "y": 0, "width": 8, "height": 8}]})"},
            {"texture.png", picture()}};
    }

    /// Lets all that is under way come to its end.
    void settle() { frames(10); }

    tests::TemporaryRoots roots;
    std::shared_ptr<display::Container> root;
    AnimationManager& manager = AnimationManager::getInstance();
};

} // namespace game::animation
