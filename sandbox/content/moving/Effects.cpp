// What flies, bursts and shines in a duel.

#include "sandbox/content/moving/Light.h"
#include "sandbox/content/moving/Plays.h"
#include "sandbox/content/paint/Noise.h"

#include <numbers>

namespace sandbox::content {

namespace {

constexpr double TURN = 360;

/// Turns steadily, so many times. Keys stand close together, since the way between two of them is the shorter one.
Track spin(double seconds, double turns) {
    // Three steps or more for a full turn, so a step is 120 degrees at most and the shorter way is
    // the meant one. Half a turn gives 0, 90, 180. The lower bound of 1 keeps the divisions below
    // from zero when turns is 0.
    const int keys = std::max(1, int(std::ceil(std::abs(turns) * 3)));
    Track track;
    for (int i = 0; i <= keys; ++i)
        track.push_back({seconds * i / keys, {TURN * turns * i / keys}, LINEAR});
    return track;
}

/// A bone of its own for each picture, so that it can move, turn and grow.
void addLight(Puppet& puppet, const std::string& name, const std::string& picture, Point place = {}) {
    // Bone and slot share the name, so a state's bones[name] and slots[name] act on the same
    // picture.
    puppet.bones.push_back({name, "root", place, 0, 0});
    puppet.slots.push_back({name, name, picture, place, 0, {1, 1}, {1, 1, 1, 1}, true});
}

/// projectile FORMAT COLOUR: a spark that flies to where it counts.
Files projectile(const Script& script) {
    const uint32_t colour = script.words.colour(1);
    Puppet puppet;
    puppet.pictures = {{"glow", glow(96, colour)}, {"star", star(128, colour, 13)}, {"ring", ring(128, colour)}};
    addLight(puppet, "star", "star");
    addLight(puppet, "glow", "glow");
    addLight(puppet, "ring", "ring");
    // Means the ring, because it was added last. It stays hidden until collecting shows it.
    puppet.slots.back().isShown = false;

    Puppet::State moving{"moving", 0.6};
    moving.bones["star"].turn = spin(0.6, 0.5);
    // The first and last scale are alike, so the state can repeat without a jump.
    moving.bones["star"].scale = {{0, {0.7, 0.7}}, {0.3, {0.95, 0.95}}, {0.6, {0.7, 0.7}}};
    moving.bones["glow"].scale = {
        {0, {0.9, 0.9}}, {0.15, {0.7, 0.7}}, {0.3, {0.9, 0.9}}, {0.45, {0.7, 0.7}}, {0.6, {0.9, 0.9}}};

    Puppet::State collecting{"collecting", 0.45};
    collecting.isLoop = false;
    collecting.bones["star"].scale = {{0, {0.8, 0.8}, ARRIVE}, {0.45, {1.7, 1.7}}};
    collecting.bones["star"].turn = {{0, {0}, ARRIVE}, {0.45, {60}}};
    collecting.slots["star"].tint = {{0, {1, 1, 1, 1}}, {0.12, {1, 1, 1, 1}}, {0.45, {1, 1, 1, 0}}};
    collecting.bones["glow"].scale = {
        {0, {0.9, 0.9}, ARRIVE}, {0.1, {1.5, 1.5}}, {0.3, {0.1, 0.1}}, {0.45, {0.1, 0.1}}};
    collecting.slots["ring"].shown = {{0, {1}, STEP}, {0.45, {0}, STEP}};
    collecting.bones["ring"].scale = {{0, {0.2, 0.2}, ARRIVE}, {0.45, {1.1, 1.1}}};
    collecting.slots["ring"].tint = {{0, {1, 1, 1, 1}}, {0.45, {1, 1, 1, 0}}};
    puppet.states = {std::move(moving), std::move(collecting)};
    return perform(puppet, script.words.text(0));
}

/// shards FORMAT COLOUR GEM...: a stone of the field breaks into pieces. Behind the colour stands the recipe that
/// painted it.
Files shards(const Script& script) {
    constexpr double SECONDS = 0.7;
    constexpr int PIECES = 9;
    const uint32_t colour = script.words.colour(1);
    std::vector<std::string> words;
    for (size_t i = 3; !script.words.text(i, "").empty(); ++i)
        words.push_back(script.words.text(i));
    const Picture stone = allRecipes().at(script.words.text(2)).paint(Words(words));
    // Serves for both axes, so the stone has to be square.
    const double middle = stone.width() / 2.0;

    Puppet puppet;
    puppet.pictures = {{"glow", glow(128, colour)}, {"ring", ring(128, colour)}};
    Puppet::State state{"action", SECONDS};
    state.isLoop = false;
    for (int piece = 0; piece < PIECES; ++piece) {
        // Cut as a cake, each piece ragged and of its own size.
        const std::string name = "shard" + std::to_string(piece + 1);
        // Each border is drawn with the number of the piece that starts there, so one piece ends
        // where the next begins and no gap opens. The remainder makes the last piece end where the
        // first began, a full turn later.
        const double from = TURN * (piece + 0.5 * chance(piece, 1)) / PIECES;
        const double to = TURN * (piece + 1 + 0.5 * chance((piece + 1) % PIECES, 1)) / PIECES;
        Picture part = stone;
        Point centre;
        double weight = 0;
        for (int y = 0; y < part.height(); ++y)
            for (int x = 0; x < part.width(); ++x) {
                double angle = Point{x + 0.5 - middle, y + 0.5 - middle}.angle();
                // Brings the angle up into the piece's turn: for a piece from 330 to 368, a pixel
                // at 5 becomes 365 and stays.
                while (angle < from)
                    angle += TURN;
                if (angle > to)
                    part.at(x, y) = {};
                centre = centre + Point{x + 0.5, y + 0.5} * part.at(x, y).a;
                weight += part.at(x, y).a;
            }
        // The centre of mass, measured from the stone's middle. The bone stands there, so the
        // piece spins about itself. The max avoids a division by zero for a piece without pixels.
        centre = centre * (1 / std::max(weight, 1.0)) - Point{middle, middle};
        puppet.pictures[name] = part;
        puppet.bones.push_back({name, "root", centre, 0, 0});
        // The picture keeps the stone's full size and lies at the origin, so at the start the
        // pieces make up the whole stone.
        puppet.slots.push_back({name, name, name, {}, 0, {1, 1}, {1, 1, 1, 1}});

        // Outwards from the middle, with a length that varies: a draw of 0.5 gives 72.
        const Point way = centre * ((52 + 40 * chance(piece, 2)) / std::max(centre.length(), 1.0));
        auto& motion = state.bones[name];
        // First outwards and up by 10, then down: y grows downwards, so +70 is the fall.
        motion.move = {{0, {0, 0}, ARRIVE}, {0.3, {way.x, way.y - 10}, LEAVE}, {SECONDS, {way.x * 1.5, way.y + 70}}};
        // With draws from 0 to 1 this stays within 150 degrees either way, less than half a turn,
        // so two keys are enough.
        const double turn = 300 * (chance(piece, 3) - 0.5);
        motion.turn = {{0, {0}, LINEAR}, {SECONDS, {turn}}};
        motion.scale = {{0, {1, 1}}, {0.3, {0.9, 0.9}}, {SECONDS, {0.3, 0.3}}};
        state.slots[name].tint = {{0, {1, 1, 1, 1}}, {0.4, {1, 1, 1, 1}}, {SECONDS, {1, 1, 1, 0}}};
    }
    // Added after the pieces, so that the light lies over them.
    addLight(puppet, "glow", "glow");
    addLight(puppet, "ring", "ring");
    state.bones["glow"].scale = {{0, {0.5, 0.5}, ARRIVE}, {0.12, {1.3, 1.3}}, {SECONDS, {0.8, 0.8}}};
    state.slots["glow"].tint = {
        {0, {1, 1, 1, 1}}, {0.12, {1, 1, 1, 0.9}}, {0.35, {1, 1, 1, 0}}, {SECONDS, {1, 1, 1, 0}}};
    state.bones["ring"].scale = {{0, {0.2, 0.2}, ARRIVE}, {0.4, {1.1, 1.1}}, {SECONDS, {1.1, 1.1}}};
    state.slots["ring"].tint = {{0, {1, 1, 1, 0.9}}, {0.4, {1, 1, 1, 0}}, {SECONDS, {1, 1, 1, 0}}};
    puppet.states = {std::move(state)};
    return perform(puppet, script.words.text(0));
}

} // namespace

// Enters both plays under their names; an entry that already has such a name is replaced.
void addEffects(Plays& plays) {
    plays["projectile"] = {projectile};
    plays["shards"] = {shards};
}

} // namespace sandbox::content
