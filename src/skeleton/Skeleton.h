#pragma once

#include "display/DisplayObject.h"
#include "display/Texture.h"
#include "skeleton/SkeletonData.h"

namespace skeleton {

/// Shows one character or effect and plays its states. Any number of them share their data and their page.
///
///     const auto atlas = Atlas::readText(archive["skeleton.atlas"]);    // Until here on a worker:
///     const auto data = SkeletonData::read(archive["skeleton.json"], atlas, page.width, page.height);
///
///     const auto hero = add<Skeleton>(data, texture);
///     hero->setEventHandler({this, &Duel::handleHeroEvent});
///     hero->playState("cast", {this, &Duel::handleCastEnd});            // Its first pose is there at once,
///     hero->advanceTime(seconds);                                       // the others come with time.
///
/// A pose stays as long as nobody advances the time. Mirrored, tinted, faded and scaled it is like every display
/// object. What follows a bone asks for its place after each advance:
///
///     for (size_t i = 0; i < data->bones().size(); ++i)
///         if (data->bones()[i].name == "$p:fire")
///             fire->setPosition(hero->bonePlace(i).x, hero->bonePlace(i).y);
class Skeleton : public display::DisplayObject {
public:
    /// In the skeleton's own coordinates.
    struct BonePlace {
        double x = 0;
        double y = 0;
        double rotation = 0; ///< Radians, clockwise.
    };
    /// From 0 to 1.
    struct SlotColor {
        float red = 1;
        float green = 1;
        float blue = 1;
        float alpha = 1;
    };

    const SkeletonData& data() const { return *_data; }

    /// From its beginning, with the events that stand there. The handler is told once: after the first pass, or after
    /// the last one if the state ends. A later state takes its place. When there is no such state (false), the pose
    /// stays, and the handler is told with the next advance.
    bool playState(std::string_view state, platform::Callback<void()> completeHandler = {});
    /// With the name of each event that the time passes.
    void setEventHandler(platform::Callback<void(const std::string& eventName)> handler) {
        _eventHandler = std::move(handler);
    }
    void advanceTime(double seconds);

    BonePlace bonePlace(size_t bone) const;
    /// As the states colour it, without the tint of its picture.
    SlotColor slotColor(size_t slot) const;
    /// Of what the slots hold now.
    int triangleCount() const;
    /// Multiplies all colours.
    void setColor(uint32_t rgb) { set(_color, rgb); }

    /// Round all that the slots hold now, also what is transparent.
    display::Rectangle bounds(const display::DisplayObject* target) const override;
    void render(display::Painter& painter) override;

protected:
    Skeleton(std::shared_ptr<const SkeletonData> data, display::TexturePtr texture)
        : _data(std::move(data)), _texture(std::move(texture)) {}

private:
    std::shared_ptr<const SkeletonData> _data;
    display::TexturePtr _texture;
    const SkeletonData::State* _state = nullptr; ///< Null: there was none of the name.
    double _time = 0;
    platform::Callback<void()> _completeHandler;
    platform::Callback<void(const std::string&)> _eventHandler;
    uint32_t _color = 0xFFFFFF;
};

} // namespace skeleton
