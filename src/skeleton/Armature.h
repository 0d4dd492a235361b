#pragma once

#include "skeleton/Keys.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

namespace skeleton {

// All that states and constraints can change of an armature is one flat list of numbers. A pose begins as a copy of the
// setup's list, and every timeline overwrites some of it. Bones come first, slots next, constraints last, each with as
// many numbers as its kind has.

struct BoneNumber {
    enum : size_t {
        X,
        Y,
        SCALE_X,
        SCALE_Y,
        ROTATION, ///< Degrees, like the shears. From the X axis to the Y axis.
        SHEAR_X,
        SHEAR_Y,
        MIRROR_X, ///< -1 mirrors the finished bone, 1 doesn't.
        MIRROR_Y,
        INHERITANCE,
        COUNT,
    };
};

struct SlotNumber {
    enum : size_t {
        RED,
        GREEN,
        BLUE,
        ALPHA,
        DARK_RED, ///< What black becomes.
        DARK_GREEN,
        DARK_BLUE,
        ATTACHMENT, ///< -1: nothing.
        ACTION,     ///< The last one for the nested armature; -1: none.
        COUNT,
    };
};

/// Of constraints that reach for a bone,
struct ReachNumber {
    enum : size_t { MIX, SOFTNESS, BEND /* 1 or -1 */, COMPRESS, STRETCH, COUNT };
};

/// and of those that copy one.
struct CopyNumber {
    enum : size_t { ROTATION, X, Y, SCALE_X, SCALE_Y, SHEAR_Y, COUNT };
};

/// What a bone's axes take from its parent.
enum class Inheritance {
    ALL,
    NOTHING,
    SCALE,                ///< Not the rotation,
    UNMIRRORED_SCALE,     ///< nor the reflection.
    DIRECTION,            ///< Where it looks, but not how long it is.
    UNMIRRORED_DIRECTION, ///< Nor the reflection.
    ROTATION,             ///< The parent's angle alone, however it is stretched.
    UNMIRRORED_ROTATION,
};

struct Bone {
    /// How the way from the parent to the bone goes.
    enum class Way { THROUGH_PARENT, UNSCALED, OWN };

    std::string name;
    int parent = -1; ///< Stands before its children.
    double length = 0;
    Way way = Way::THROUGH_PARENT;
};

enum class Blending { NORMAL, ADD, MULTIPLY, SCREEN };

struct Slot {
    std::string name;
    size_t bone = 0;
    Blending blending = Blending::NORMAL;
};

/// A point that one or several bones hold. The pull of each is x, y in the bone, multiplied by the weight already.
struct Pull {
    float x;
    float y;
    float weight;
    uint32_t bone;
};

/// What a slot can show.
struct Attachment {
    enum class Kind { PICTURE, CLIP, ARMATURE };

    Kind kind = Kind::PICTURE;
    size_t slot = 0;
    std::string name; ///< Of the picture.
    std::array<float, 4> color{1, 1, 1, 1};

    std::vector<Pull> pulls;
    std::vector<uint32_t> pullEnds; ///< Of each vertex.
    std::vector<float> uvs;         ///< Of each vertex, 0 to 1 on the page.
    std::vector<uint16_t> corners;  ///< Of the quads: two triangles with a common side, or one with a double corner.
    int triangleCount = 0;
    int deformation = -1; ///< Which of the keys that move vertices are for it.

    size_t lastClippedSlot = 0;

    size_t armature = 0; ///< Its number in the file.
    display::Matrix place;
    std::string state; ///< What it plays. Empty: it knows by itself, or plays what its parent does.
};

/// Numbers that change with time.
struct Timeline {
    size_t firstNumber;
    Keys keys;
};

/// Vertices that move within their bones.
struct DeformTimeline {
    /// Added to the pulls, from `first` on (in numbers: x, y of each pull); the others stay.
    struct Shift {
        size_t first = 0;
        std::vector<float> numbers;
    };
    size_t slot;
    int deformation;
    Keys keys{0};
    std::vector<Shift> shifts; ///< One a key.
};

struct DrawOrderTimeline {
    Keys keys{0};
    std::vector<std::vector<uint16_t>> orders; ///< One a key.
};

struct TimedEvent {
    double time;
    std::string name;
};

struct State {
    std::string name;
    double duration = 0; ///< Seconds.
    int passes = 0;      ///< 0: without end.
    std::vector<Timeline> timelines{};
    std::vector<DeformTimeline> deforms{};
    DrawOrderTimeline drawOrder{};
    std::vector<TimedEvent> events{}; ///< By time.
};

/// Bends two bones, or turns one, toward a third; or copies what another bone does.
struct Constraint {
    enum class Kind {
        REACH, ///< The bone format's way: changes the numbers of its bones.
        TURN,  ///< The armature format's way: turns finished bones.
        COPY,
    };
    Kind kind = Kind::REACH;
    std::vector<size_t> bones{}; ///< The uppermost first.
    size_t target = 0;
    bool isUniform = false;

    // What COPY adds to the target's.
    std::array<double, BoneNumber::COUNT> offsets{};
    bool isLocal = false;
    bool isRelative = false;
};

/// One figure: its bones, what hangs on them, and how it moves. Checked while it is read: every index leads somewhere.
struct Armature {
    bool isUpward = false; ///< Y points up.
    std::vector<Bone> bones;
    std::vector<Slot> slots; ///< From back to front.
    std::vector<Attachment> attachments;
    std::vector<Constraint> constraints; ///< In the order in which they work.
    std::vector<double> setup;
    std::vector<uint16_t> setupOrder;
    int deformationCount = 0;
    std::vector<State> states;
    std::string firstState;           ///< When it is nested, unless its parent knows better.
    std::vector<std::string> actions; ///< The states that nested armatures are told to play.

    static constexpr size_t CONSTRAINT_NUMBERS = std::max<size_t>(ReachNumber::COUNT, CopyNumber::COUNT);

    size_t numberOfBone(size_t bone) const { return bone * BoneNumber::COUNT; }
    size_t numberOfSlot(size_t slot) const { return bones.size() * BoneNumber::COUNT + slot * SlotNumber::COUNT; }
    size_t numberOfConstraint(size_t constraint) const {
        return numberOfSlot(slots.size()) + constraint * CONSTRAINT_NUMBERS;
    }
};

} // namespace skeleton
