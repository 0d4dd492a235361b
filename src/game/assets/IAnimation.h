#pragma once

#include "display/DisplayObject.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace game::assets {

/// One animation that can be played, of whatever kind. Who holds it puts its view into the tree, starts it and plays
/// its states.
class IAnimation {
public:
    virtual ~IAnimation() = default;

    virtual const std::string& id() const = 0;
    virtual std::shared_ptr<display::DisplayObject> getView() = 0;

    /// Time runs: while the view is on the stage, or always.
    virtual void start(bool isAlways = false) = 0;
    virtual void stop() = 0;

    virtual std::vector<std::string> getStates() const = 0;
    /// The callback comes once, when the state has been played to its end; a later state takes its place.
    virtual void playState(const std::string& state, platform::Callback<void()> completeCallback = {}) = 0;
    /// With the names of the events on the animation's time line.
    virtual void setEventCallback(platform::Callback<void(const std::string& eventName)> callback) = 0;
    /// Of the present pose.
    virtual display::Rectangle getAnimationBounds() const = 0;
};

} // namespace game::assets
