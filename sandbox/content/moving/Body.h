#pragma once

#include "sandbox/content/Plays.h"
#include "sandbox/content/moving/Mesh.h"

namespace sandbox::content {

/// A place as "120,80".
Point pointOf(const std::string& word);

/// A painting with bones in it. The lines below a script's own tell where they lie, in pixels of the painting:
///
///     + spine HIPS CHEST NECK CROWN
///     + arm SHOULDER ELBOW HAND [what it holds...]   also legs and wings; the first one casts
///     + hangs BONE FROM TO...                        cloaks, hair, tails
///     + stands PLACE...                              feet; without it, the painting's lower edge stands still
///     + flies                                        instead: nothing does
///     + middle X                                     stands on the origin; else the middle of all that is painted
///     + light PLACE                                  where its magic begins; else in its hand
class Body {
public:
    /// `size` is that of one of its pixels on the screen. The middle of what stands still comes to `place`.
    Body(const Script& script, const std::string& painting, double size, Point place = {});

    /// The painting bends with its bones. Goes on top of what the puppet has by now.
    void addTo(Puppet& puppet) const;
    /// How much of these turns, in degrees by bone, the painting bears at once before it folds somewhere.
    double bearable(const std::map<std::string, double>& turns) const;

    struct Arm {
        std::string upper;
        std::string lower;
        double lift; ///< The direction of turning that raises it.
    };
    struct Hanging {
        std::string bone;
        double depth; ///< How many hang above it.
    };
    const std::vector<Arm>& arms() const { return _arms; }
    const std::vector<Hanging>& hangings() const { return _hangings; }
    Point light() const { return _light; }
    const std::string& lightBone() const { return _lightBone; }
    Point middle() const { return _bones[1].place; }
    bool isFlying() const { return _isFlying; }
    double facing() const { return _facing; } ///< 1 to the right, -1 to the left.

private:
    Point onScreen(Point place) const { return (place - _origin) * _size + _place; }
    void addBone(const std::string& name, const std::string& parent, Point from, Point to, std::vector<Point> held);
    void addSpine(const std::vector<Point>& points);
    void addArm(const std::vector<Point>& points);
    void addHanging(const std::string& parent, const std::vector<Point>& points);

    bool folds(const std::map<std::string, double>& turns, double share) const;

    Picture _painting;
    double _size;
    Point _place;
    Point _origin;                    ///< On the painting, what stands on the place.
    std::vector<Puppet::Bone> _bones; ///< They follow the root, which has the number 0.
    std::vector<Hold> _holds;
    Puppet::Slot _figure{"figure", "root", "figure"};
    std::vector<Arm> _arms;
    std::vector<Hanging> _hangings;
    Point _light;
    std::string _lightBone;
    bool _isFlying = false;
    double _facing = 1;
};

} // namespace sandbox::content
