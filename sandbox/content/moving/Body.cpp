/*
 * Turns a painting and the lines of a script into bones with a bendable mesh over them. The
 * constructor reads the lines twice: first for what fixes the origin, then for the bones, because
 * addBone already converts places with onScreen. Each bone also leaves a hold, in pixels of the
 * painting, and the holds give the weights that tie the mesh to the bones. addTo hands bones,
 * picture and slot to a puppet, while bearable bends the same mesh on trial to find how far turns
 * can go.
 */
#include "sandbox/content/moving/Body.h"

#include "sandbox/content/paint/Painting.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>

namespace sandbox::content {

namespace {

constexpr double TRIANGLE = 27;    ///< Side of the mesh's triangles, in pixels of the painting.
constexpr double VIEW_SCALE = 1.4; ///< Most views show figures so much larger.
constexpr float RIM = 0.55f;

std::vector<Point> pointsOf(const Words& words, size_t from, size_t atLeast) {
    std::vector<Point> points;
    for (size_t i = from; !words.text(i, "").empty(); ++i)
        points.push_back(pointOf(words.text(i)));
    if (points.size() < atLeast)
        throw std::runtime_error("'" + words.text(0) + "' needs " + std::to_string(atLeast) + " places");
    return points;
}

Point between(Point from, Point to, double part) {
    return from + (to - from) * part;
}

} // namespace

Point pointOf(const std::string& word) {
    Point point;
    if (std::sscanf(word.c_str(), "%lf,%lf", &point.x, &point.y) != 2)
        throw std::runtime_error("'" + word + "' should be a place as 120,80");
    return point;
}

Body::Body(const Script& script, const std::string& painting, double size, Point place)
    : _painting(Painting::load(painting)), _size(size), _place(place) {
    const double bottom = _painting.height();
    _origin.x = Painting::shown(_painting).middleX();
    std::vector<std::vector<Point>> still{{{0, bottom}, {double(_painting.width()), bottom}}};
    for (const Words& part : script.parts) {
        const std::string& kind = part.text(0);
        if (kind == "middle") {
            _origin.x = part.number(1);
        } else if (kind == "stands") {
            still.clear();
            for (const Point foot : pointsOf(part, 1, 1))
                still.push_back({foot});
        } else if (kind == "flies") {
            still.clear();
            _isFlying = true;
        }
    }
    for (const auto& line : still) {
        _holds.push_back({0, line});
        // y grows downwards, so the largest is the lowest: feet at 80,400 and 120,420 give an
        // origin at 420. A flying body has no such holds and gets its origin in addSpine.
        _origin.y = std::max(_origin.y, line[0].y);
    }

    for (const Words& part : script.parts) {
        const std::string& kind = part.text(0);
        if (kind == "spine")
            addSpine(pointsOf(part, 1, 4));
        else if (kind == "arm")
            addArm(pointsOf(part, 1, 3));
        else if (kind == "hangs")
            addHanging(part.text(1), pointsOf(part, 2, 2));
        else if (kind == "light")
            _light = onScreen(pointsOf(part, 1, 1)[0]);
        else if (kind != "stands" && kind != "flies" && kind != "middle")
            throw std::runtime_error("a figure has no '" + kind + "'");
    }
    if (_bones.empty())
        throw std::runtime_error("a figure needs a spine");

    const Mesh mesh = Mesh::over(_painting, TRIANGLE);
    const auto pulls = weights(mesh, _holds);
    for (size_t i = 0; i < mesh.places.size(); ++i) {
        const Point at = mesh.places[i];
        // The place in the picture is a share of its width and height, so addTo may give the
        // puppet a picture of another size.
        _figure.vertices.push_back({onScreen(at), {at.x / _painting.width(), at.y / _painting.height()}, pulls[i]});
    }
    _figure.triangles = mesh.triangles;
}

void Body::addBone(const std::string& name, const std::string& parent, Point from, Point to, std::vector<Point> held) {
    const Point way = (to - from) * _size;
    _bones.push_back({name, parent, onScreen(from), way.angle(), way.length()});
    // After the push the size is the new bone's own number, as 0 is the root: the first bone gets
    // 1.
    _holds.push_back({_bones.size(), std::move(held)});
}

// The hips have to be the first bone and the chest the second, since middle() takes _bones[1].
void Body::addSpine(const std::vector<Point>& points) {
    const auto part = [&points](size_t i, double share) { return between(points[i], points[i + 1], share); };
    _facing = points[3].x > points[0].x ? 1 : -1;
    if (_isFlying)
        _origin = points[0];
    addBone("hips", "root", points[0], points[1], {points[0], part(0, 0.35)});
    addBone("chest", "hips", points[1], points[2], {points[1], part(1, 0.75)});
    addBone("head", "chest", points[2], points[3], {part(2, 0.4), points[3]});
}

// The first pair is named arm and hand, the next arm2 and hand2. A hand to the right of its
// shoulder needs a negative turn to rise, because y grows downwards.
void Body::addArm(const std::vector<Point>& points) {
    const std::string number = _arms.empty() ? "" : std::to_string(_arms.size() + 1);
    const Arm arm{"arm" + number, "hand" + number, points[2].x > points[0].x ? -1.0 : 1.0};
    addBone(arm.upper, "chest", points[0], points[1],
        {between(points[0], points[1], 0.35), between(points[0], points[1], 0.8)});
    std::vector<Point> held(points.begin() + 2, points.end());
    held.insert(held.begin(), between(points[1], points[2], 0.3));
    addBone(arm.lower, arm.upper, points[1], points[2], std::move(held));
    if (_arms.empty()) {
        _lightBone = arm.lower;
        _light = onScreen(points[2]);
    }
    _arms.push_back(arm);
}

void Body::addHanging(const std::string& parent, const std::vector<Point>& points) {
    std::string above = parent;
    // Each piece hangs on the one before: three points give two bones, with depths 0 and 1. The
    // numbers run on across several lines, which keeps the names apart.
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const std::string name = "hanging" + std::to_string(_hangings.size() + 1);
        addBone(name, above, points[i], points[i + 1],
            {between(points[i], points[i + 1], 0.4), between(points[i], points[i + 1], 0.9)});
        _hangings.push_back({name, double(i)});
        above = name;
    }
}

void Body::addTo(Puppet& puppet) const {
    // Right behind the root, so that the bone numbers in _figure's vertices, which count from 1,
    // hold in the puppet too. Its root has to be there by now; other bones move back.
    puppet.bones.insert(puppet.bones.begin() + 1, _bones.begin(), _bones.end());
    // At size 0.5 the picture is shrunk to 0.7, at size 1 enlarged to 1.4, and from about 1.43 on
    // it stays at 2.
    const double enlargement = std::clamp(_size * VIEW_SCALE, 0.5, 2.0);
    const Picture large = enlargement > 1 ? Painting::enlarged(_painting, enlargement)
                                          : _painting.resized(int(_painting.width() * enlargement),
                                                int(_painting.height() * enlargement));
    puppet.pictures["figure"] = Painting::withoutCuts(Painting::lit(large, RIM));
    puppet.slots.push_back(_figure);
}

// Tries the full turns, then a tenth less each time: if 1 and 0.9 fold and 0.8 does not, the
// answer is 0.8. At the lower end it gives up and returns a share it has not tried.
double Body::bearable(const std::map<std::string, double>& turns) const {
    constexpr double LEAST = 0.2;
    double share = 1;
    while (share > LEAST && folds(turns, share))
        share -= 0.1;
    return share;
}

bool Body::folds(const std::map<std::string, double>& turns, double share) const {
    constexpr double FLAT = 0.2; ///< So much of its area a triangle has to keep.
    constexpr float SEEN = 0.4f;

    struct Pose {
        Point place;
        double turn;
    };
    std::vector<Pose> poses{{{}, 0}};
    const Puppet::Bone root{"root", "", {}, 0, 0};
    const auto boneOf = [&](size_t number) -> const Puppet::Bone& { return number ? _bones[number - 1] : root; };
    for (const auto& bone : _bones) {
        size_t parent = 0;
        // A parent has to stand before its children in _bones; the search has no other end.
        while (boneOf(parent).name != bone.parent)
            ++parent;
        const auto turn = turns.find(bone.name);
        // Turns add up down the chain: hips by 10 and chest by 5 turn the chest by 15 at full
        // share. Only the change from rest counts, so the bones' own angles are left out.
        poses.push_back({poses[parent].place + (bone.place - boneOf(parent).place).turned(poses[parent].turn),
            poses[parent].turn + (turn == turns.end() ? 0 : turn->second * share)});
    }

    std::vector<Point> bent;
    for (const auto& vertex : _figure.vertices) {
        Point place;
        for (const auto& [bone, weight] : vertex.bones)
            place = place + (poses[bone].place + (vertex.place - boneOf(bone).place).turned(poses[bone].turn)) * weight;
        bent.push_back(place);
    }
    const auto area = [](Point a, Point b, Point c) { return (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y); };
    for (size_t i = 0; i < _figure.triangles.size(); i += 3) {
        const size_t corners[] = {_figure.triangles[i], _figure.triangles[i + 1], _figure.triangles[i + 2]};
        const auto* vertices = _figure.vertices.data();
        const Point middle =
            (vertices[corners[0]].inPicture + vertices[corners[1]].inPicture + vertices[corners[2]].inPicture) *
            (1 / 3.0);
        if (_painting.at(int(middle.x * _painting.width()), int(middle.y * _painting.height())).a < SEEN)
            continue;
        const double before = area(vertices[corners[0]].place, vertices[corners[1]].place, vertices[corners[2]].place);
        // The areas have signs, so a triangle turned inside out gives a negative share and counts
        // as folded.
        if (area(bent[corners[0]], bent[corners[1]], bent[corners[2]]) / before < FLAT)
            return true;
    }
    return false;
}

} // namespace sandbox::content
