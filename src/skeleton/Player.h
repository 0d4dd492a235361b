#pragma once

#include "skeleton/Pose.h"
#include "skeleton/SkeletonData.h"

namespace skeleton {

/// Plays the states of one armature, and of those that are nested in it.
class Player {
public:
    explicit Player(const SkeletonData& data, size_t armature = 0);

    /// From its beginning.
    void play(const State& state);
    /// False when it looks the same as before.
    bool advance(double seconds);

    const Armature& armature() const { return _armature; }
    const Pose& pose() const { return _pose; }
    /// Null until one is played.
    const State* state() const { return _state; }
    /// How often it has come to its end, and where it stands since.
    int64_t passes() const { return _passes; }
    double time() const { return _time; }

    /// The one that a slot shows now, or null.
    const Player* nested(size_t slot) const;

private:
    struct Nested {
        const Attachment* attachment;
        std::unique_ptr<Player> player;
        bool isShown = false;
        double action = -1; ///< The last one that it was given.
    };

    bool advanceNested(double seconds);
    const State* stateOf(const Nested& nested) const;
    double secondsSinceKey(size_t slot) const;

    const Armature& _armature;
    Pose _pose;
    std::vector<Nested> _nested;
    const State* _state = nullptr;
    double _elapsed = 0;
    int64_t _passes = 0;
    double _time = 0;
};

} // namespace skeleton
