#pragma once

#include "display/Display.h"
#include "display/TextField.h"
#include "game/animation/BaseAnimationProvider.h"
#include "skeleton/SkeletonData.h"

namespace gallery {

/// Plays an archive as the game does, one state after the other, and tells what it costs.
class AnimationStage : public platform::Object {
public:
    const std::vector<std::string>& states() const { return _animation->getStates(); }
    /// From its beginning. Particles have no states: they just begin anew.
    void play(size_t state);
    void playNext() { play(_state + 1 < states().size() ? _state + 1 : 0); }
    /// Of the state that plays; of particles some time to look at them.
    double seconds() const;

protected:
    /// Throws when the archive can't be played.
    AnimationStage(std::shared_ptr<display::Display> display, std::string name, std::string archive);
    void initInstance() override;
    void destroy() override;

private:
    void beginFrame();
    void endFrame();
    void describe();

    std::shared_ptr<display::Display> _display;
    std::string _name;
    std::string _archive;
    std::shared_ptr<game::animation::BaseAnimationProvider> _provider;
    std::shared_ptr<game::animation::IAnimation> _animation;
    std::shared_ptr<const skeleton::SkeletonData> _data; ///< Null: it is nothing but particles.
    std::shared_ptr<display::TextField> _text;
    size_t _state = 0;

    double _frameStart = 0; ///< Seconds of CPU, like the sum.
    double _spent = 0;
    int _frames = 0;
};

} // namespace gallery
