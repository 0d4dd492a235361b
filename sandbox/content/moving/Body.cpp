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
        _held.push_back({"root", line});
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
}

void Body::addBone(const std::string& name, const std::string& parent, Point from, Point to, std::vector<Point> held) {
    const Point way = (to - from) * _size;
    _bones.push_back({name, parent, onScreen(from), way.angle(), way.length()});
    _held.push_back({name, std::move(held)});
}

void Body::addSpine(const std::vector<Point>& points) {
    const auto part = [&points](size_t i, double share) { return between(points[i], points[i + 1], share); };
    _facing = points[3].x > points[0].x ? 1 : -1;
    if (_isFlying)
        _origin = points[0];
    addBone("hips", "root", points[0], points[1], {points[0], part(0, 0.35)});
    addBone("chest", "hips", points[1], points[2], {points[1], part(1, 0.75)});
    addBone("head", "chest", points[2], points[3], {part(2, 0.4), points[3]});
}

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
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const std::string name = "hanging" + std::to_string(_hangings.size() + 1);
        addBone(name, above, points[i], points[i + 1],
                {between(points[i], points[i + 1], 0.4), between(points[i], points[i + 1], 0.9)});
        _hangings.push_back({name, double(i)});
        above = name;
    }
}

void Body::addTo(Puppet& puppet) const {
    puppet.bones.insert(puppet.bones.end(), _bones.begin(), _bones.end());
    const double enlargement = std::clamp(_size * VIEW_SCALE, 0.5, 2.0);
    const Picture large = enlargement > 1 ? Painting::enlarged(_painting, enlargement)
                                          : _painting.resized(int(_painting.width() * enlargement),
                                                              int(_painting.height() * enlargement));
    puppet.pictures["figure"] = Painting::withoutCuts(Painting::lit(large, RIM));

    std::vector<Hold> holds;
    for (const Held& held : _held)
        holds.push_back({puppet.boneNumber(held.bone), held.line});
    const Mesh mesh = Mesh::over(_painting, TRIANGLE);
    const auto pulls = weights(mesh, holds);
    Puppet::Slot figure{"figure", "root", "figure"};
    for (size_t i = 0; i < mesh.places.size(); ++i) {
        const Point place = mesh.places[i];
        figure.vertices.push_back(
            {onScreen(place), {place.x / _painting.width(), place.y / _painting.height()}, pulls[i]});
    }
    figure.triangles = mesh.triangles;
    puppet.slots.push_back(std::move(figure));
}

} // namespace sandbox::content
