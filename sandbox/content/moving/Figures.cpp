// Living figures, each from one painting: a mesh over it, bones in it.

#include "sandbox/content/moving/Light.h"
#include "sandbox/content/moving/Mesh.h"
#include "sandbox/content/moving/Plays.h"
#include "sandbox/content/paint/Noise.h"

#include <algorithm>
#include <cstdio>
#include <optional>
#include <stdexcept>

namespace sandbox::content {

namespace {

// Height on the screen: a painting 1080 high is scaled by 0.5.
constexpr double HEIGHT = 540;
constexpr double TRIANGLE = 27; ///< Side of the mesh's triangles, in pixels of the painting.

Point pointOf(const std::string& word) {
    Point point;
    if (std::sscanf(word.c_str(), "%lf,%lf", &point.x, &point.y) != 2)
        throw std::runtime_error("'" + word + "' should be a place as 120,80");
    return point;
}

std::vector<Point> pointsOf(const Words& words, size_t from, size_t atLeast) {
    std::vector<Point> points;
    for (size_t i = from; !words.text(i, "").empty(); ++i)
        points.push_back(pointOf(words.text(i)));
    if (points.size() < atLeast)
        throw std::runtime_error("'" + words.text(0) + "' needs " + std::to_string(atLeast) + " places");
    return points;
}

/// Where the painter's sheet ended the figure goes on in mist.
Picture withoutCuts(Picture picture) {
    const int width = picture.width();
    const int height = picture.height();
    // An edge counts as cut if more than 6 of its pixels are more than half opaque, so a few stray
    // ones do not make it fade.
    const auto isCut = [&](auto alphaAt, int length) {
        int shown = 0;
        for (int i = 0; i < length; ++i)
            shown += alphaAt(i) > 0.5f;
        return shown > 6;
    };
    // Judged before the loop below changes the pixels, as a faded border would no longer look cut.
    // The lower edge is not tested: it is faded in any case.
    const bool left = isCut([&](int i) { return picture.at(0, i).a; }, height);
    const bool right = isCut([&](int i) { return picture.at(width - 1, i).a; }, height);
    const bool top = isCut([&](int i) { return picture.at(i, 0).a; }, width);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float ragged = 26 * clouds(float(x) / 40, float(y) / 40, 3, 4);
            float rest = smooth(2, 34, float(height - 1 - y) - ragged + 12);
            // Multiplies into rest, so a corner fades by both its edges.
            const auto soften = [&rest, ragged](bool isSideCut, int away) {
                if (isSideCut)
                    rest *= smooth(0, 30, float(away) - ragged * 0.4f + 6);
            };
            soften(left, x);
            soften(right, width - 1 - x);
            soften(top, y);
            picture.at(x, y) = picture.at(x, y) * rest;
        }
    return picture;
}

/// Once, over the whole state: 0, then what the times say, then 0.
Track strike(const std::vector<std::pair<double, double>>& course, double amount) {
    // Body parts share a course and differ in amount: with -5, the parts 0, 1, 0.75, -0.12 and 0
    // give 0, -5, -3.75, 0.6 and 0 degrees. The zeros at both ends let the figure start from rest
    // and return to it.
    Track track;
    for (const auto& [time, part] : course)
        track.push_back({time, {part * amount}, SMOOTH});
    return track;
}

/// figure FORMAT PAINTING COLOUR, and below it
///     + spine HIPS CHEST NECK CROWN
///     + arm SHOULDER ELBOW HAND [what it holds...]   the one that casts first
///     + hangs BONE FROM TO...                        cloaks, hair, tails
///     + light PLACE                                  where its magic begins; else in its hand
/// Places are pixels of the painting. It stands on the origin, 540 high.
class Figure {
public:
    // Works through the lines in their order, so the spine has to come first: addSpine sets
    // _middle, which onScreen needs for the other places, and adds the chest that the arms hang
    // on. _scale has to be known before either.
    explicit Figure(const Script& script) : _format(script.words.text(0)), _colour(script.words.colour(2)) {
        _painting = withoutCuts(Paintings::load(script.words.text(1)));
        _scale = HEIGHT / _painting.height();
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
            else
                throw std::runtime_error("a figure has no '" + kind + "'");
        }
        if (_holds.empty())
            throw std::runtime_error("a figure needs a spine");
    }

    // addPictures has to run first, as it fills _mists, which addIdle uses. Each step adds to
    // _puppet, so make is meant for a single call.
    Files make() {
        addPictures();
        addIdle();
        addHit();
        addCast();
        return perform(_puppet, _format);
    }

private:
    // The lower edge comes to y = 0 and what is above it gets a negative y. With a scale of 0.5
    // and a middle of 400, the place 500,540 in a painting 1080 high becomes 50,-270.
    Point onScreen(Point place) const {
        return {(place.x - _middle) * _scale, (place.y - _painting.height()) * _scale};
    }

    // Returns the bone's index in the puppet's list, which the holds use as its number. Later
    // bones are appended, so these numbers stay right.
    size_t addBone(const std::string& name, const std::string& parent, Point from, Point to) {
        const Point way = (to - from) * _scale;
        _puppet.bones.push_back({name, parent, onScreen(from), way.angle(), way.length()});
        return _puppet.bones.size() - 1;
    }

    void addSpine(const std::vector<Point>& points) {
        const auto between = [&](size_t i, double part) { return points[i] + (points[i + 1] - points[i]) * part; };
        _middle = points[0].x;
        const double bottom = _painting.height();
        _holds.push_back({0, {{0, bottom}, {double(_painting.width()), bottom}}}); // The cut edge stands still.
        // The held points leave gaps around the joints, where the mesh can bend: the chest is held
        // up to 0.75 of its length, the head only from 0.4 of its own.
        _holds.push_back({addBone("hips", "root", points[0], points[1]), {points[0], between(0, 0.35)}});
        _holds.push_back({addBone("chest", "hips", points[1], points[2]), {points[1], between(1, 0.75)}});
        _holds.push_back({addBone("head", "chest", points[2], points[3]), {between(2, 0.4), points[3]}});
    }

    void addArm(const std::vector<Point>& points) {
        // The first arm has no number: its bones are arm and hand, the next ones arm2 and hand2.
        // addPictures counts on that when it hangs the light on hand.
        const std::string side = _arms.empty() ? "" : std::to_string(_arms.size() + 1);
        const Point upper = points[1] - points[0];
        _holds.push_back({addBone("arm" + side, "chest", points[0], points[1]),
                          {points[0] + upper * 0.35, points[0] + upper * 0.8}});
        std::vector<Point> firm(points.begin() + 2, points.end());
        firm.insert(firm.begin(), points[1] + (points[2] - points[1]) * 0.3);
        _holds.push_back({addBone("hand" + side, "arm" + side, points[1], points[2]), firm});
        _arms.push_back({side, onScreen(points[2]).x > onScreen(points[0]).x ? -1.0 : 1.0});
        // Only for the first arm, and only if no light line came before it; a later light line
        // still replaces this.
        if (_arms.size() == 1 && !_light)
            _light = onScreen(points[2]);
    }

    void addHanging(const std::string& parent, const std::vector<Point>& points) {
        std::string above = parent;
        // Four points make three bones, each the parent of the next, with depths 0, 1 and 2. The
        // number in the name counts on over several lines, so no two are alike.
        for (size_t i = 0; i + 1 < points.size(); ++i) {
            const std::string name = "hanging" + std::to_string(_hanging.size() + 1);
            const Point way = points[i + 1] - points[i];
            _holds.push_back(
                {addBone(name, above, points[i], points[i + 1]), {points[i] + way * 0.4, points[i] + way * 0.9}});
            _hanging.push_back({name, double(i)});
            above = name;
        }
    }

    void addPictures() {
        _puppet.pictures["figure"] = _painting;
        _puppet.pictures["mist"] = mist(190, 90, _colour, 3);
        _puppet.pictures["light"] = star(128, _colour, 17);

        // Bone and slot share the name, and _mists remembers it for drift.
        const auto addMist = [this](int number, Point place, double size, double alpha) {
            const std::string name = "mist" + std::to_string(number);
            _puppet.bones.push_back({name, "root", place, 0, 0});
            _puppet.slots.push_back({name, name, "mist", place, 0, {size, size}, {1, 1, 1, alpha}});
            _mists.push_back({name, alpha});
        };
        addMist(1, {-90, -34}, 1.25, 0.55);
        addMist(2, {100, -30}, 1.15, 0.55);

        // Slots lie over each other in the order they are added: two mists behind the figure,
        // three in front of it, the light on top.
        Puppet::Slot figure{"figure", "root", "figure", {}, 0, {1, 1}, {1, 1, 1, 1}};
        const Mesh mesh = Mesh::over(_painting, TRIANGLE);
        const auto pulls = weights(mesh, _holds);
        for (size_t i = 0; i < mesh.places.size(); ++i) {
            const Point place = mesh.places[i];
            figure.vertices.push_back(
                {onScreen(place), {place.x / _painting.width(), place.y / _painting.height()}, pulls[i]});
        }
        figure.triangles = mesh.triangles;
        _puppet.slots.push_back(std::move(figure));

        addMist(3, {-50, -12}, 1.35, 0.85);
        addMist(4, {70, -8}, 1.45, 0.8);
        addMist(5, {10, 2}, 1.3, 0.75);

        // Relies on _light, which an arm or a light line has set. The light rides on the first
        // hand, or on the chest if there are no arms, and stays hidden until addCast shows it.
        const std::string hand = _arms.empty() ? "chest" : "hand";
        _puppet.bones.push_back({"light", hand, *_light, 0, 0});
        _puppet.slots.push_back({"light", "light", "light", *_light, 0, {1, 1}, {1, 1, 1, 1}, true, false});
    }

    void addIdle() {
        constexpr double SECONDS = 3.6;
        Puppet::State state{"idle", SECONDS};
        state.bones["hips"].turn = swing(SECONDS, {0.7});
        state.bones["chest"].turn = swing(SECONDS, {0.8}, 0.08);
        // Breathing: largest at 1.62 seconds and back at 1 by the end, so the loop closes.
        state.bones["chest"].scale = {{0, {1, 1}}, {SECONDS * 0.45, {1.014, 1.012}}, {SECONDS, {1, 1}}};
        state.bones["head"].turn = swing(SECONDS, {-1.3}, 0.14);
        for (const auto& [side, up] : _arms) {
            state.bones["arm" + side].turn = swing(SECONDS, {1.3 * up}, 0.12);
            state.bones["hand" + side].turn = swing(SECONDS, {1.8 * up}, 0.2);
        }
        // The lower a piece hangs, the more it swings: 2.2 degrees at depth 0, 4.2 at depth 2.
        for (const auto& [name, depth] : _hanging)
            state.bones[name].turn = swing(SECONDS, {2.2 + depth}, 0.2 + 0.1 * depth);
        drift(state);
        _puppet.states.push_back(std::move(state));
    }

    void drift(Puppet::State& state) const {
        // Neighbours drift opposite ways, each a tenth farther than the last: 14, -15.4, 16.94.
        // The second value stays negative whichever side it is, -2.1 for the first.
        double way = 14;
        for (const auto& [name, alpha] : _mists) {
            state.bones[name].move = swing(state.seconds, {way, std::abs(way) * -0.15});
            way = -way * 1.1;
        }
    }

    /// Thrown back, with the head behind the body, and slowly up again.
    void addHit() {
        constexpr double SECONDS = 0.6;
        Puppet::State state{"hit", SECONDS};
        state.isLoop = false;
        const std::vector<std::pair<double, double>> body{{0, 0}, {0.1, 1}, {0.22, 0.75}, {0.42, -0.12}, {SECONDS, 0}};
        // Head, arms and hangings trail the body: they first go the other way, then peak at 0.17
        // seconds, after the body's 0.1.
        const std::vector<std::pair<double, double>> late{{0, 0}, {0.06, -0.4}, {0.17, 1}, {0.45, -0.2}, {SECONDS, 0}};
        state.bones["hips"].turn = strike(body, -5);
        state.bones["chest"].turn = strike(body, -6);
        state.bones["head"].turn = strike(late, -9);
        for (const auto& [side, up] : _arms) {
            state.bones["arm" + side].turn = strike(late, 8 * up);
            state.bones["hand" + side].turn = strike(late, 10 * up);
        }
        for (const auto& [name, depth] : _hanging)
            state.bones[name].turn = strike(late, 7 + 2 * depth);
        // White for a blink where the format can do that, then red.
        auto& colours = state.slots["figure"];
        // Only this format gets the flash track; the others get a tint that starts reddish. Either
        // is back to normal before the state ends, flash at 0.35 and tint at 0.4 seconds.
        if (_format == "bones")
            colours.flash = {
                {0, {0.75, 0.7, 0.65}, ARRIVE}, {0.09, {0.5, 0.05, 0.05}}, {0.35, {0, 0, 0}}, {SECONDS, {0, 0, 0}}};
        else
            colours.tint = {
                {0, {1, 0.55, 0.5, 1}}, {0.12, {1, 0.45, 0.4, 1}}, {0.4, {1, 1, 1, 1}}, {SECONDS, {1, 1, 1, 1}}};
        _puppet.states.push_back(std::move(state));
    }

    /// Draws back, then throws hand and light forward.
    void addCast() {
        constexpr double SECONDS = 1.1;
        // One moment for three things: the body's peak, the light at full alpha and the event.
        // They share this constant so that what the event sets off fits the throw.
        constexpr double ACTION = 0.48;
        Puppet::State state{"cast", SECONDS};
        state.isLoop = false;
        const std::vector<std::pair<double, double>> body{
            {0, 0}, {0.26, -0.5}, {ACTION, 1}, {0.66, 0.85}, {SECONDS, 0}};
        const std::vector<std::pair<double, double>> late{{0, 0}, {0.32, -0.35}, {0.54, 1.1}, {0.7, 0.9}, {SECONDS, 0}};
        state.bones["hips"].turn = strike(body, 4);
        state.bones["chest"].turn = strike(body, 5);
        state.bones["head"].turn = strike(late, -4);
        for (size_t i = 0; i < _arms.size(); ++i) {
            const auto& [side, up] = _arms[i];
            // The first arm moves fully, others at 0.4: at the peak of 1.1 the first hand turns by
            // 17.6 degrees, a second one by 7.04.
            const double share = i == 0 ? 1 : 0.4;
            state.bones["arm" + side].turn = strike(late, 13 * up * share);
            state.bones["hand" + side].turn = strike(late, 16 * up * share);
        }
        for (const auto& [name, depth] : _hanging)
            state.bones[name].turn = strike(late, -6 - 3 * depth);
        // Switched on and off while the tint's alpha is 0, so the light does not pop in or out.
        state.slots["light"].shown = {{0, {1}, STEP}, {SECONDS, {0}, STEP}};
        state.slots["light"].tint = {{0, {1, 1, 1, 0}},      {0.26, {1, 1, 1, 0.7}}, {ACTION, {1, 1, 1, 1}},
                                     {0.62, {1, 1, 1, 0.9}}, {0.95, {1, 1, 1, 0}},   {SECONDS, {1, 1, 1, 0}}};
        // Draws together from 0.8 to 0.6 before it bursts to 2.4, 0.04 seconds after the event.
        state.bones["light"].scale = {
            {0, {0.1, 0.1}}, {0.26, {0.8, 0.8}}, {0.36, {0.6, 0.6}, LEAVE}, {ACTION + 0.04, {2.4, 2.4}, ARRIVE},
            {0.95, {3, 3}},  {SECONDS, {3, 3}}};
        state.bones["light"].turn = {{0, {0}, LINEAR}, {SECONDS, {120}, LINEAR}};
        state.events = {{ACTION, "action"}};
        _puppet.states.push_back(std::move(state));
    }

    std::string _format;
    uint32_t _colour;
    Picture _painting;
    double _scale = 1;
    double _middle = 0; ///< Of the painting, where the figure stands.
    Puppet _puppet;
    std::vector<Hold> _holds;
    std::vector<std::pair<std::string, double>> _arms;    ///< Name's end, and the direction that lifts it.
    std::vector<std::pair<std::string, double>> _hanging; ///< And how many hang above.
    std::vector<std::pair<std::string, double>> _mists;   ///< And how dense.
    std::optional<Point> _light;
};

} // namespace

// Builds a new Figure for each script, since a figure gathers its bones and states in itself.
void addFigures(Plays& plays) {
    plays["figure"] = {[](const Script& script) { return Figure(script).make(); }};
}

} // namespace sandbox::content
