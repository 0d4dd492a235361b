#pragma once

#include "display/DisplayObject.h"

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace game::animation {

/// One animation that can be played, of whatever kind. Who holds it puts its view into the tree, starts it and plays
/// its states:
///
///     addChild(_animation->getView());
///     _animation->start();
///     _animation->playState("cast", {this, &Hero::handleCastEnd});
///
/// Letting go of it ends it: its view leaves the tree, and no callback comes any more.
class IAnimation {
public:
    /// When time runs.
    enum class Runs { WHILE_SHOWN, ALWAYS };

    virtual ~IAnimation() = default;

    /// The archive that it was made from.
    virtual const std::string& id() const = 0;
    /// What kind of animation it is, for people.
    virtual std::string_view animationType() const = 0;

    /// In the order of the archive. Particles have none.
    virtual const std::vector<std::string>& getStates() const = 0;
    std::string firstState() const { return getStates().empty() ? std::string() : getStates().front(); }
    bool hasState(std::string_view state) const {
        return std::find(getStates().begin(), getStates().end(), state) != getStates().end();
    }

    virtual std::shared_ptr<display::DisplayObject> getView() = 0;
    /// Time runs, from the beginning of the first state. The callback of an earlier state is forgotten.
    virtual void start(Runs when = Runs::WHILE_SHOWN) = 0;
    /// The pose stays.
    virtual void stop() = 0;
    /// Plays the state over and over. The callback comes once, after the first pass, or with the next frame if there is
    /// no such state; a later state takes its place.
    virtual void playState(const std::string& state, platform::Callback<void()> completeCallback = {}) = 0;
    /// With the names of the events on the animation's time line.
    virtual void setEventCallback(platform::Callback<void(const std::string& eventName)> callback) = 0;
    void unsetEventCallback() { setEventCallback({}); }
    /// Of the present pose, in the view's coordinates.
    virtual display::Rectangle getAnimationBounds() const = 0;

    /// For the managers alone: whoever else holds an animation lets go of it.
    virtual void destroyAnimation() = 0;
};

/// Holds an animation. The last one that is gone gives it back.
using AnimationPtr = std::shared_ptr<IAnimation>;

} // namespace game::animation
