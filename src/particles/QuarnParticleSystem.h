#pragma once

#include "display/DisplayObject.h"
#include "particles/Particle.h"
#include "particles/SystemOptions.h"

#include <array>

namespace particles {

/// Shows one effect: an emitter that gives birth to particles, which fly, grow, turn, change their colour and vanish.
/// Its owner drives it with `advanceTime` once a frame.
class QuarnParticleSystem : public display::DisplayObject {
public:
    /// No births any more, and the last particle is gone.
    static constexpr std::string_view COMPLETE = "complete";
    static constexpr int CAPACITY_LIMIT = ParticlePool::CAPACITY_LIMIT;

    /// For looking at the game without any. They are born and die all the same.
    static void setAllShown(bool areShown);

    /// What particles are born with. Changes act on the next ones; on all: the emitter's type, gravity, and for those
    /// that circle the emitter its place.
    SystemOptions& options() { return _options; }
    /// Start and end; the variances stay.
    void setColor(const ColorArgb& color) { _options.startColor = _options.finishColor = color; }

    /// Emits, from nothing.
    void start();
    /// Emits no more: living particles play out.
    void stop();
    void advanceTime(double seconds);
    int numParticles() const { return _count; }
    /// Started, and not complete.
    bool isPlaying() const { return !_isCompleted; }

    /// It has no extent for layouts, and takes no touches.
    display::Rectangle bounds(const display::DisplayObject* target) const override;
    display::DisplayObject* hitTest(display::Point, bool) override { return nullptr; }
    void render(display::Painter& painter) override;

protected:
    explicit QuarnParticleSystem(const SystemOptions& options) : _options(options) {}
    void initInstance() override;
    void destroy() override;

private:
    struct Frame {
        float halfWidth;
        float halfHeight;
        std::array<display::Point, 4> corners; ///< In the picture.
    };

    void advanceParticles(float seconds);
    void emit(double seconds);
    bool initParticle(Particle& particle, float age) const;
    void advanceParticle(Particle& particle, float seconds) const;
    void complete();

    static inline bool _areAllShown = true;

    SystemOptions _options;
    std::vector<Frame> _frames;
    ParticlePool::Block _particles; ///< The first `_count` live.
    int _count = 0;
    double _emissionSeconds = 0; ///< Left of the emission.
    double _dueBirths = 0;       ///< 0 or below: parts of the wait for the next one.
    bool _isCompleted = true;
};

} // namespace particles
