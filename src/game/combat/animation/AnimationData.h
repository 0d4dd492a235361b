#pragma once

#include "display/Geometry.h"
#include "game/combat/model/Position.h"
#include "platform/Callback.h"
#include "proto/combat.pb.h"

#include <optional>
#include <string>

namespace game::combat {

/// One thing that the animations controller shall show, and what to do when it has been seen.
class BaseAnimationData {
public:
    virtual ~BaseAnimationData() = default;

    bool showOnLeftPlayer = false;

    /// The steps that it went through, for the log.
    const std::string& source() const { return _source; }
    void addSourceStep(const std::string& step) { _source += "/" + step; }
    virtual std::string toString() const = 0;

protected:
    explicit BaseAnimationData(std::string source) : _source(std::move(source)) {}

private:
    std::string _source;
};

/// A spell that is cast.
class AnimationSpellData : public BaseAnimationData {
public:
    using CompleteCallback = platform::Callback<void(const AnimationSpellData&)>;

    AnimationSpellData(std::string source, CompleteCallback completed)
        : BaseAnimationData(std::move(source)), completeCallback(std::move(completed)) {}

    CompleteCallback completeCallback;
    proto::combat::SpellKey spellKey;

    std::string toString() const override;
};

/// An effect that happens to a player or to the field.
class AnimationEffectData : public BaseAnimationData {
public:
    /// With the point from which its changes come.
    using CompleteCallback = platform::Callback<void(const AnimationEffectData&, display::Point)>;

    AnimationEffectData(std::string source, CompleteCallback completed)
        : BaseAnimationData(std::move(source)), completeCallback(std::move(completed)) {}

    CompleteCallback completeCallback;
    proto::combat::EffectApplied effectApplied;
    bool bySpellCast = false;
    std::optional<Position> position; ///< The cell at which a field effect is aimed.

    std::string toString() const override;
};

} // namespace game::combat
