/*
 * Simulates one particle effect and hands it to the painter as textured quads. `start` takes a
 * block of particles from the pool; `advanceTime` then moves the living ones, adds those that are
 * due, and completes once the emission is over and nobody lives. The living fill the front of the
 * block, `_count` of them, and moving, birth and drawing rely on that. Places are stepped from
 * frame to frame, while size, colour and turn are worked out from the age in `render`.
 */
#include "particles/QuarnParticleSystem.h"

#include "display/Painter.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace particles {

using display::Vertex;
using EmitterType = SystemOptions::EmitterType;

namespace {

constexpr float SHORTEST_LIFE = 0.001f; // Nobody would see it, and changes in a second would have no bounds.
constexpr float SMALLEST_SIZE = 0.1f;
constexpr float SMALLEST_DISTANCE = 0.01f;

struct Direction {
    float cos;
    float sin;
};

/// From a table: every particle needs one in every frame.
Direction directionOf(float radians) {
    // A power of two, so that negative angles wrap: -0.01 radians gives step -3, which as an
    // unsigned number modulo 2048 is 2045, three steps back from 0.
    constexpr size_t COUNT = 2048;
    static const auto table = [] {
        std::array<Direction, COUNT> all;
        for (size_t i = 0; i < COUNT; ++i) {
            const double angle = double(i) * 2 * std::numbers::pi / COUNT;
            all[i] = {float(std::cos(angle)), float(std::sin(angle))};
        }
        return all;
    }();
    return table[size_t(int64_t(radians * float(COUNT / 2 / std::numbers::pi))) % COUNT];
}

// Shared by all systems. It stays odd, as an odd number times 16807 is odd again; from 0 it would
// never get away.
uint32_t randomState = 1;

uint32_t nextRandom() {
    return randomState = randomState * 16807 & 0x7FFFFFFF;
}

float vary(double value, double variance) {
    return float(value + variance * (double(nextRandom()) / (1 << 30) - 1));
}

Particle::Even between(float start, float end, float seconds) {
    return {start, (end - start) / seconds};
}

// Variances can push a share outside 0 to 1, and without the clamp it would spill into the
// neighbouring colour's byte. 0.5 becomes 128.
uint32_t byteOf(float share) {
    return uint32_t(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f);
}

} // namespace

void QuarnParticleSystem::initInstance() {
    // All in multiples of the first one's width: a size is what that measures across.
    const double unit = std::max(1.0, _options.frames.at(0)->width());
    for (const auto& texture : _options.frames) {
        Frame frame{float(texture->width() / unit / 2), float(texture->height() / unit / 2), {}};
        for (size_t i = 0; i < frame.corners.size(); ++i)
            frame.corners[i] = texture->toStorage(double(i % 2), double(i / 2));
        _frames.push_back(frame);
    }
    setTouchable(false);
}

void QuarnParticleSystem::destroy() {
    ParticlePool::giveBack(std::exchange(_particles, {}));
    _count = 0;
    _isCompleted = true;
    DisplayObject::destroy();
}

void QuarnParticleSystem::start() {
    if (isDisposed())
        return;
    if (_particles.empty())
        _particles = ParticlePool::take();
    _count = 0;
    _dueBirths = 0;
    // Infinity stays infinity however much `advanceTime` subtracts. A duration of 0 completes at
    // the next advance without a birth.
    _emissionSeconds = _options.duration < 0 ? std::numeric_limits<double>::infinity() : _options.duration;
    _isCompleted = false;
    changed();
}

void QuarnParticleSystem::stop() {
    _emissionSeconds = 0;
}

void QuarnParticleSystem::complete() {
    // Block and flag are settled before the event, so that a listener can call `start` again and
    // keep what that sets up.
    ParticlePool::giveBack(std::exchange(_particles, {}));
    _isCompleted = true;
    dispatchEventWith(COMPLETE);
}

// --- Time ---

void QuarnParticleSystem::advanceTime(double seconds) {
    if (_isCompleted)
        return;
    const bool wasVisible = _count > 0;
    // Before the births: `emit` moves each newborn by its own age, and this would move it a second
    // time in the same frame.
    advanceParticles(float(seconds));
    const bool isEmitting = _emissionSeconds > 0;
    if (isEmitting) {
        emit(seconds);
        _emissionSeconds -= seconds;
    }
    if (wasVisible || _count > 0)
        changed();
    if (!isEmitting && _count == 0)
        complete(); // Whoever hears of it may let go of us.
}

void QuarnParticleSystem::advanceParticles(float seconds) {
    for (int i = 0; i < _count;) {
        auto& particle = _particles[size_t(i)];
        if (particle.currentTime + seconds < particle.totalTime) {
            advanceParticle(particle, seconds);
            ++i;
        } else {
            // The last living one fills the gap, and `i` stays, since that one has not been moved
            // yet. This changes the order of drawing.
            particle = _particles[size_t(--_count)];
        }
    }
}

void QuarnParticleSystem::advanceParticle(Particle& p, float seconds) const {
    p.currentTime += seconds;
    if (_options.emitterType == EmitterType::RADIAL) {
        // Worked out afresh from the age and the emitter's present place, which overrides the
        // scattered birthplace. Angle 0 is left of the emitter: a radius of 100 gives `sourceX` -
        // 100.
        const auto [cos, sin] = directionOf(p.emitRotation.at(p.currentTime));
        const float radius = p.emitRadius.at(p.currentTime);
        p.x = float(_options.sourceX) - cos * radius;
        p.y = float(_options.sourceY) - sin * radius;
        return;
    }
    float forceX = float(_options.gravityX);
    float forceY = float(_options.gravityY);
    if (p.radialAcceleration != 0 || p.tangentialAcceleration != 0) {
        const float x = p.x - p.startX;
        const float y = p.y - p.startY;
        const float distance = std::max(std::sqrt(x * x + y * y), SMALLEST_DISTANCE);
        // The offset over the distance points outward, and its quarter turn (-y, x) is the
        // tangent. At offset (3, 4) an acceleration of 10 adds (6, 8) if radial and (-8, 6) if
        // tangential.
        forceX += (x * p.radialAcceleration - y * p.tangentialAcceleration) / distance;
        forceY += (y * p.radialAcceleration + x * p.tangentialAcceleration) / distance;
    }
    p.velocityX += forceX * seconds;
    p.velocityY += forceY * seconds;
    p.x += p.velocityX * seconds;
    p.y += p.velocityY * seconds;
}

// --- Births ---

void QuarnParticleSystem::emit(double seconds) {
    const double rate = _options.emissionRate.value_or(_options.defaultEmissionRate());
    if (rate <= 0)
        return;
    const int capacity = std::min(CAPACITY_LIMIT, _options.maxParticles);
    // After a long frame, most of those that were born in it are gone again.
    const double mostDue = rate * (_options.lifespan + std::abs(_options.lifespanVariance)) + 1;
    // At 50 a second and a life of 2 seconds, give or take 1, a frame of 10 seconds is cut from
    // 500 births to 151.
    _dueBirths = std::min(_dueBirths + rate * seconds, mostDue);
    // At 50 a second, a frame of 0.03 seconds makes 1.5 due: births aged 0.03 and 0.01 seconds,
    // and -0.5 is carried over, a wait of 0.01 seconds.
    while (_dueBirths > 0) {
        if (_count == capacity) {
            _dueBirths = 0; // Not made up for: they would all appear at once, far from the emitter.
            return;
        }
        // Each has flown since its own moment, or they would come in clouds, one a frame.
        const auto age = float(_dueBirths / rate);
        _dueBirths -= 1;
        auto& particle = _particles[size_t(_count)];
        if (initParticle(particle, age)) {
            advanceParticle(particle, age);
            ++_count;
        }
    }
}

/// False when its life would be over at this age.
bool QuarnParticleSystem::initParticle(Particle& p, float age) const {
    const auto& o = _options;
    const float life = vary(o.lifespan, std::min(o.lifespanVariance, o.lifespan));
    if (life <= std::max(age, SHORTEST_LIFE))
        return false;
    p.currentTime = 0;
    p.totalTime = life;

    // The emitter itself, not the scattered birthplace: radial and tangential forces are measured
    // from here.
    p.startX = float(o.sourceX);
    p.startY = float(o.sourceY);
    p.x = vary(o.sourceX, o.sourceVarianceX);
    p.y = vary(o.sourceY, o.sourceVarianceY);
    const float angle = vary(o.angle, o.angleVariance);
    const float speed = vary(o.speed, o.speedVariance);
    const auto [cos, sin] = directionOf(angle);
    p.velocityX = speed * cos;
    p.velocityY = speed * sin;
    p.radialAcceleration = vary(o.radialAcceleration, o.radialAccelerationVariance);
    p.tangentialAcceleration = vary(o.tangentialAcceleration, o.tangentialAccelerationVariance);
    p.emitRadius = between(vary(o.maxRadius, o.maxRadiusVariance), vary(o.minRadius, o.minRadiusVariance), life);
    p.emitRotation = {vary(o.angle, o.angleVariance), vary(o.rotatePerSecond, o.rotatePerSecondVariance)};

    p.size = between(std::max(SMALLEST_SIZE, vary(o.startParticleSize, o.startParticleSizeVariance)),
        std::max(SMALLEST_SIZE, vary(o.finishParticleSize, o.finishParticleSizeVariance)), life);
    const float turned = o.emitAngleAlignedRotation ? angle : 0;
    p.rotation = between(turned + vary(o.rotationStart, o.rotationStartVariance),
        turned + vary(o.rotationEnd, o.rotationEndVariance), life);
    const auto color = [&](float ColorArgb::*share) {
        return between(vary(o.startColor.*share, o.startColorVariance.*share),
            vary(o.finishColor.*share, o.finishColorVariance.*share), life);
    };
    p.red = color(&ColorArgb::red);
    p.green = color(&ColorArgb::green);
    p.blue = color(&ColorArgb::blue);
    p.alpha = color(&ColorArgb::alpha);
    // Rounding to float can lift the quotient to 1 and so the result to the number of frames; the
    // modulo in `render` brings that back to 0.
    p.frame = o.randomStartFrames ? float(nextRandom()) / 0x80000000 * float(_frames.size()) : 0;
    return true;
}

// --- The picture ---

display::Rectangle QuarnParticleSystem::bounds(const display::DisplayObject* target) const {
    const auto matrix = matrixTo(target ? target : this);
    return {matrix.tx, matrix.ty, 0, 0};
}

void QuarnParticleSystem::setAllShown(bool areShown) {
    _areAllShown = areShown;
    allChanged();
}

void QuarnParticleSystem::render(display::Painter& painter) {
    if (!_areAllShown)
        return;
    static std::array<Vertex, size_t(CAPACITY_LIMIT) * 4> corners;
    // A share of 0.1 in a time of 0.2 gives 0.5. With a time of 0 the division is not reached.
    const auto appearing = [](float share, double time) { return share < time ? share / float(time) : 1.0f; };
    // 4 pictures twice over give 7: counted from 0, a particle at half its life is at 3.5 and
    // shows number 3; at 0.6 of it, 4.2 wraps to number 0.
    const float passedFrames = _options.isAnimated ? float(_options.loops) * float(_frames.size()) - 1 : 0;
    Vertex* out = corners.data();
    for (int i = 0; i < _count; ++i) {
        const auto& p = _particles[size_t(i)];
        const float time = p.currentTime;
        const float share = time / p.totalTime;
        const auto& frame = _frames[size_t(p.frame + share * passedFrames) % _frames.size()];
        const float size = p.size.at(time) * appearing(share, _options.spawnTime);
        const float halfWidth = size * frame.halfWidth;
        const float halfHeight = size * frame.halfHeight;
        const auto [cos, sin] = directionOf(p.rotation.at(time));
        const float acrossX = cos * halfWidth, acrossY = sin * halfWidth;
        const float downX = -sin * halfHeight, downY = cos * halfHeight;

        // Untinted pictures keep full alpha, so the fade times do nothing for them; `spawnTime`
        // still does.
        uint32_t rgba = 0xFFFFFFFF;
        if (_options.tinted) {
            const float alpha =
                p.alpha.at(time) * appearing(share, _options.fadeInTime) * appearing(1 - share, _options.fadeOutTime);
            rgba = byteOf(p.red.at(time)) | byteOf(p.green.at(time)) << 8 | byteOf(p.blue.at(time)) << 16 |
                   byteOf(alpha) << 24;
        }
        const auto corner = [&](float x, float y, const display::Point& source) {
            *out++ = {x, y, float(source.x), float(source.y), rgba};
        };
        corner(p.x - acrossX - downX, p.y - acrossY - downY, frame.corners[0]);
        corner(p.x + acrossX - downX, p.y + acrossY - downY, frame.corners[1]);
        corner(p.x - acrossX + downX, p.y - acrossY + downY, frame.corners[2]);
        corner(p.x + acrossX + downX, p.y + acrossY + downY, frame.corners[3]);
    }
    painter.setBlendMode(_options.blendMode());
    // One call with one storage, so all frames must lie in the same one.
    painter.addQuads(_options.frames.front()->storage().get(), corners.data(), size_t(_count));
}

} // namespace particles
