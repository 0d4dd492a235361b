#pragma once

#include "display/BlendMode.h"
#include "display/Texture.h"
#include "particles/ColorArgb.h"

#include <algorithm>
#include <optional>
#include <string_view>
#include <vector>

namespace particles {

/// One effect as its configuration file (".pex") describes it. A variance is the most by which a value differs between
/// particles, up or down. Lengths are pixels, times seconds, angles radians (degrees in the file).
struct SystemOptions {
    /// How particles move: thrown out and drawn by forces, or in circles round the emitter.
    enum class EmitterType { GRAVITY, RADIAL };

    /// The atlas description tells the pictures in the texture, for effects whose particles change theirs. Throws when
    /// a text is no XML or asks for an unknown way of blending.
    static SystemOptions read(std::string_view xml, const display::TexturePtr& texture, std::string_view atlasXml = {});

    std::vector<display::TexturePtr> frames; ///< What a particle shows: one picture, or several in turn.
    bool isAnimated = false;                 ///< It passes through the frames during its life,
    int loops = 1;                           ///< so many times.
    bool randomStartFrames = false;

    EmitterType emitterType = EmitterType::GRAVITY;
    int maxParticles = 10;
    double duration = -1; ///< Of the emission; negative: without end.
    /// Births a second. Unset: as many as keep all places taken.
    std::optional<double> emissionRate;
    double defaultEmissionRate() const { return maxParticles / std::max(lifespan, SHORTEST_LIFESPAN); }

    double sourceX = 0; ///< Where the emitter is.
    double sourceY = 0;
    double sourceVarianceX = 0;
    double sourceVarianceY = 0;
    static constexpr double SHORTEST_LIFESPAN = 0.01;
    double lifespan = 1;
    double lifespanVariance = 0;

    double angle = 0; ///< In which direction they leave, clockwise from the right.
    double angleVariance = 0;
    /// They are turned into that direction too.
    bool emitAngleAlignedRotation = false;
    double rotationStart = 0;
    double rotationStartVariance = 0;
    double rotationEnd = 0;
    double rotationEndVariance = 0;

    double startParticleSize = 20; ///< The width.
    double startParticleSizeVariance = 0;
    double finishParticleSize = 20;
    double finishParticleSizeVariance = 0;

    // Those that are thrown.
    double speed = 50;
    double speedVariance = 0;
    double gravityX = 0;
    double gravityY = 0;
    double radialAcceleration = 0; ///< Away from the place of birth.
    double radialAccelerationVariance = 0;
    double tangentialAcceleration = 0; ///< Across that.
    double tangentialAccelerationVariance = 0;

    // Those that circle.
    double maxRadius = 100; ///< At birth.
    double maxRadiusVariance = 0;
    double minRadius = 0; ///< At the end.
    double minRadiusVariance = 0;
    double rotatePerSecond = 0;
    double rotatePerSecondVariance = 0;

    ColorArgb startColor;
    ColorArgb startColorVariance{0, 0, 0, 0};
    ColorArgb finishColor;
    ColorArgb finishColorVariance{0, 0, 0, 0};
    bool tinted = true; ///< Otherwise the picture is drawn as it is.

    // Shares of each life in which a particle grows from nothing, appears and vanishes.
    double spawnTime = 0;
    double fadeInTime = 0;
    double fadeOutTime = 0;

    display::BlendFactor blendFuncSource = display::BlendFactor::ONE;
    display::BlendFactor blendFuncDestination = display::BlendFactor::ONE_MINUS_SOURCE_ALPHA;
    /// What these factors mean for colours that carry their alpha already, on any target.
    display::BlendMode blendMode() const;
};

} // namespace particles
