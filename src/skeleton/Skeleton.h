#pragma once

#include "display/DisplayObject.h"
#include "display/Texture.h"
#include "skeleton/Player.h"

namespace skeleton {

class ClipShape;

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
/// A pose stays as long as nobody advances the time. Mirrored, faded and scaled it is like every display object. What
/// follows a bone asks for its place after each advance:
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
    /// What a slot draws, for comparing.
    struct ShownSlot {
        std::string slot;
        std::string picture;
        std::vector<display::Point> points; ///< The corners of a picture, the vertices of a mesh.
    };

    const SkeletonData& data() const { return *_data; }

    /// From its beginning. Events that stand there are told with the next advance, never inside this call. The handler
    /// is told once: after the first pass, or after the last one if the state ends. A later state takes its place. When
    /// there is no such state (false), the pose stays, and the handler is told with the next advance.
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
    /// From back to front.
    std::vector<ShownSlot> shownSlots() const;

    /// Round all that the slots hold now, also what is transparent.
    display::Rectangle bounds(const display::DisplayObject* target) const override;
    void render(display::Painter& painter) override;

protected:
    Skeleton(std::shared_ptr<const SkeletonData> data, display::TexturePtr texture)
        : _data(std::move(data)), _texture(std::move(texture)), _player(*_data) {}

private:
    void reportPassed(int64_t passesBefore, double timeBefore);
    bool reportEvents(double after, double until);
    void complete();

    /// Calls `show(slot, attachment, points)` for each that draws something, also in nested armatures.
    template <class Show>
    void forEachShown(const Player& player, const display::Matrix& place, const Show& show) const;

    void draw(display::Painter& painter, const Player& player);
    void drawPicture(display::Painter& painter, const Pose& pose, size_t slot, const Attachment& picture);
    void useDarkColor(display::Painter& painter, const std::array<float, 3>& color);
    void beginClip(display::Painter& painter, const Pose& pose, size_t slot);

    std::shared_ptr<const SkeletonData> _data;
    display::TexturePtr _texture;
    Player _player;
    std::shared_ptr<ClipShape> _clip;
    std::array<float, 3> _darkColor{}; ///< The one that the painter uses.
    bool _isPlaying = false;
    bool _isBeginTold = false; ///< The events at the state's beginning.
    int _statesPlayed = 0;
    platform::Callback<void()> _completeHandler;
    platform::Callback<void(const std::string&)> _eventHandler;
};

} // namespace skeleton
