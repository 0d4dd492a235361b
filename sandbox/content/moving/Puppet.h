#pragma once

#include "sandbox/content/moving/Motion.h"
#include "sandbox/content/paint/Picture.h"

#include <map>
#include <string>
#include <vector>

namespace sandbox::content {

/// A place on the screen: y grows downwards.
struct Point {
    double x = 0;
    double y = 0;

    Point operator+(Point o) const { return {x + o.x, y + o.y}; }
    Point operator-(Point o) const { return {x - o.x, y - o.y}; }
    Point operator*(double f) const { return {x * f, y * f}; }
    double length() const { return std::hypot(x, y); }
    double angle() const; ///< Of the way from the origin to here, in degrees, clockwise.
    Point turned(double degrees) const;
};

/// Where a bone's particles belong.
struct CloudPlace {
    bool isBelow = false;   ///< Behind all pictures.
    bool isInWorld = false; ///< They stay behind when the animation moves on.
};

/// A thing that moves: bones, the pictures that hang on them, and its states. Everything stands here as one sees it:
/// in places around the animation's origin and in angles on the screen, all bones in their setup pose. Both archive
/// formats are written from it.
struct Puppet {
    struct Bone {
        std::string name;
        std::string parent; ///< Stands before its children; none for the root.
        Point place;
        double angle = 0;
        double length = 0;
    };

    struct Vertex {
        Point place;
        Point inPicture;                ///< From 0 to 1.
        std::map<size_t, double> bones; ///< How much each pulls it; 1 together.
    };

    /// A picture in its place: a rectangle that its bone carries, or a mesh that many bones bend.
    struct Slot {
        std::string name;
        std::string bone;
        std::string picture;
        Point place{}; ///< Of the picture's middle.
        double angle = 0;
        Point scale{1, 1};
        std::vector<double> tint{1, 1, 1, 1};
        bool isLight = false; ///< Adds itself to what lies below.
        bool isShown = true;
        std::vector<Vertex> vertices{};
        std::vector<size_t> triangles{};
    };

    struct BoneMotion {
        Track turn;  ///< Degrees.
        Track move;  ///< On the screen.
        Track scale; ///< Along the bone, and across.
    };
    struct SlotMotion {
        Track tint;  ///< Red, green, blue, alpha.
        Track flash; ///< What black becomes: red, green, blue. Only one of the formats has it.
        Track shown; ///< 1 or 0.
    };
    struct Event {
        double time;
        std::string name;
    };
    struct State {
        std::string name;
        double seconds;
        std::map<std::string, BoneMotion> bones{};
        std::map<std::string, SlotMotion> slots{};
        std::vector<Event> events{};
        bool isLoop = true;
    };

    std::vector<Bone> bones{{"root", "", {}, 0, 0}};
    std::vector<Slot> slots{}; ///< From back to front.
    std::vector<State> states{};
    std::map<std::string, Picture> pictures{};
    std::map<std::string, std::map<std::string, std::string>> clouds{}; ///< Archives of particles.

    /// Particles that a bone carries. The slot "emission:" + name opens and closes them with its alpha; it begins
    /// closed. Only one of the formats has them.
    void addCloud(const std::string& name, const std::string& parent, Point place,
        std::map<std::string, std::string> archive, CloudPlace options = {});

    size_t boneNumber(const std::string& name) const;
    const Bone& bone(const std::string& name) const { return bones[boneNumber(name)]; }
    double parentAngle(const Bone& bone) const { return bone.parent.empty() ? 0 : this->bone(bone.parent).angle; }
    Point placeInParent(const Bone& bone) const;
};

} // namespace sandbox::content
