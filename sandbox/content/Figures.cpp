// Living figures, each from one painting.

#include "sandbox/content/moving/Body.h"
#include "sandbox/content/moving/Light.h"
#include "sandbox/content/moving/Particles.h"
#include "sandbox/content/paint/Noise.h"

namespace sandbox::content {

namespace {

/// When, and how much of the whole.
using Course = std::vector<std::pair<double, double>>;

Track strike(const Course& course, double amount) {
    Track track;
    for (const auto& [time, part] : course)
        track.push_back({time, {part * amount}});
    return track;
}

/// Breath goes through the whole body, and what hangs follows late.
void breathe(Puppet::State& state, const Body& body, double strength) {
    const double seconds = state.seconds;
    state.bones["hips"].turn = swing(seconds, {0.7 * strength});
    state.bones["chest"].turn = swing(seconds, {0.8 * strength}, 0.08);
    state.bones["chest"].scale = {
        {0, {1, 1}}, {seconds * 0.45, {1 + 0.013 * strength, 1 + 0.012 * strength}}, {seconds, {1, 1}}};
    state.bones["head"].turn = swing(seconds, {-1.3 * strength}, 0.14);
    for (const auto& arm : body.arms()) {
        state.bones[arm.upper].turn = swing(seconds, {1.3 * strength * arm.lift}, 0.12);
        state.bones[arm.lower].turn = swing(seconds, {1.8 * strength * arm.lift}, 0.2);
    }
    for (const auto& [bone, depth] : body.hangings())
        state.bones[bone].turn = swing(seconds, {(2.2 + depth) * strength}, 0.2 + 0.1 * depth);
}

/// A wing that the painter's sheet cut off on the left burns there, down to the hands: it ends in a ragged, glowing
/// rim.
Picture burning(Picture picture) {
    constexpr float REACH = 0.13f; ///< Of the width.
    constexpr float HANDS = 0.72f;
    const float width = float(picture.width()), height = float(picture.height());
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            const float flames = clouds(float(x) / height * 16, float(y) / height * 12, 3, 12);
            const float below = smooth(HANDS - 0.03f, HANDS, float(y) / height);
            const float rest = float(x) / width / REACH - (flames - 0.5f) * 1.3f - 0.5f + 3 * below;
            Colour& colour = picture.at(x, y);
            colour = mix(colour, rgb(0xFFD070, colour.a), 1 - smooth(0, 0.16f, rest));
            colour =
                mix(colour, rgb(0xFF6A20, colour.a), 0.6f * (1 - smooth(0.1f, 0.5f, rest))) * smooth(0, 0.05f, rest);
        }
    return picture;
}

/// figure FORMAT PAINTING SIZE COLOUR [burning]: one who fights. SIZE is that of a hundred of the painting's pixels on
/// the screen; the colour is that of its magic. The lines below are those of Body.h.
class Figure {
public:
    explicit Figure(const Script& script)
        : _format(script.words.text(0)), _colour(script.words.colour(3)),
          _isBurning(script.words.text(4, "") == "burning"),
          _body(script, script.words.text(1), script.words.number(2) / 100.0) {}

    Files make() {
        addMist(-95, -30, 1.3, 0.5);
        addMist(110, -26, 1.2, 0.5);
        _body.addTo(_puppet);
        if (_isBurning)
            _puppet.pictures["figure"] = burning(_puppet.pictures["figure"]);
        addMist(-90, -6, 1.5, 0.8);
        addMist(115, -4, 1.5, 0.8);
        addMist(5, 6, 1.4, 0.7);
        _puppet.pictures["mist"] = mist(280, 100, _colour, 3);
        addMagic();

        addIdle();
        addHit();
        addCast();
        return perform(_puppet, _format);
    }

private:
    void addMist(double x, double y, double size, double alpha) {
        const std::string name = "mist" + std::to_string(++_mists);
        _puppet.bones.push_back({name, "root", {x, y}, 0, 0});
        _puppet.slots.push_back({name, name, "mist", {x, y}, 0, {size, size}, {1, 1, 1, alpha}});
    }

    void addMagic() {
        _puppet.pictures["rays"] = star(160, _colour, 17);
        _puppet.pictures["glow"] = glow(128, _colour);
        _puppet.pictures["wave"] = ring(128, _colour);
        const Point place = _body.light();
        for (const char* name : {"glow", "rays", "wave"}) {
            _puppet.bones.push_back({name, _body.lightBone(), place, 0, 0});
            _puppet.slots.push_back({name, name, name, place, 0, {1, 1}, {1, 1, 1, 1}, true, false});
        }
        if (_format == "bones")
            _puppet.addCloud("sparks", _body.lightBone(), place,
                particles(Words({"star", "FFFFFF", "most=60", "life=0.7~0.3", "size=26~12>4", "speed=210~120",
                    "fall=0~160", "turn=0~180>90"})));
    }

    void addIdle() {
        Puppet::State state{"idle", 3.6};
        breathe(state, _body, 1);
        double way = 16;
        for (int i = 1; i <= _mists; ++i, way *= -1.1)
            state.bones["mist" + std::to_string(i)].move = swing(state.seconds, {way, std::abs(way) * -0.15});
        _puppet.states.push_back(std::move(state));
    }

    /// Arms and head follow the trunk. All of it as far as the painting bears it.
    void bend(Puppet::State& state, const std::map<std::string, double>& turns, const Course& trunk,
        const Course& others) const {
        const double share = _body.bearable(turns);
        for (const auto& [bone, angle] : turns)
            state.bones[bone].turn = strike(bone == "hips" || bone == "chest" ? trunk : others, angle * share);
    }

    /// Thrown back, with the head behind the body, and slowly up again.
    void addHit() {
        constexpr double SECONDS = 0.6;
        const Course blow{{0, 0}, {0.1, 1}, {0.22, 0.75}, {0.42, -0.12}, {SECONDS, 0}};
        const Course late{{0, 0}, {0.06, -0.4}, {0.17, 1}, {0.45, -0.2}, {SECONDS, 0}};
        Puppet::State state{"hit", SECONDS};
        state.isLoop = false;
        std::map<std::string, double> turns{{"hips", -5}, {"chest", -6}, {"head", -9}};
        for (const auto& arm : _body.arms()) {
            turns[arm.upper] = 8 * arm.lift;
            turns[arm.lower] = 10 * arm.lift;
        }
        for (const auto& [bone, depth] : _body.hangings())
            turns[bone] = 4.5 + 2 * depth;
        bend(state, turns, blow, late);
        // White for a blink where the format can do that, then red.
        auto& colours = state.slots["figure"];
        if (_format == "bones")
            colours.flash = {
                {0, {0.5, 0.46, 0.42}, ARRIVE}, {0.09, {0.3, 0.03, 0.03}}, {0.35, {0, 0, 0}}, {SECONDS, {0, 0, 0}}};
        else
            colours.tint = {
                {0, {1, 0.75, 0.7, 1}}, {0.1, {1, 0.56, 0.5, 1}}, {0.4, {1, 1, 1, 1}}, {SECONDS, {1, 1, 1, 1}}};
        _puppet.states.push_back(std::move(state));
    }

    /// Draws back while the light gathers, then throws it forward.
    void addCast() {
        constexpr double SECONDS = 1.1;
        constexpr double ACTION = 0.48;
        const Course body{{0, 0}, {0.26, -0.5}, {ACTION, 1}, {0.66, 0.85}, {SECONDS, 0}};
        const Course late{{0, 0}, {0.32, -0.35}, {0.54, 1.1}, {0.7, 0.9}, {SECONDS, 0}};
        Puppet::State state{"cast", SECONDS};
        state.isLoop = false;
        std::map<std::string, double> turns{{"hips", 4}, {"chest", 5}, {"head", -4}};
        double share = 1;
        for (const auto& arm : _body.arms()) {
            turns[arm.upper] = 13 * arm.lift * share;
            turns[arm.lower] = 16 * arm.lift * share;
            share = 0.4; // The other hand only helps.
        }
        for (const auto& [bone, depth] : _body.hangings())
            turns[bone] = -6 - 3 * depth;
        bend(state, turns, body, late);

        const auto shine = [&](const char* name, Track scale, const Course& alpha) {
            state.bones[name].scale = std::move(scale);
            auto& slot = state.slots[name];
            slot.shown = {{0, {1}, STEP}, {SECONDS, {0}, STEP}};
            for (const auto& [time, value] : alpha)
                slot.tint.push_back({time, {1, 1, 1, value}});
        };
        shine("glow",
            {{0, {0.3, 0.3}}, {0.3, {1.3, 1.3}}, {0.4, {1, 1}, LEAVE}, {ACTION + 0.05, {2.5, 2.5}, ARRIVE},
                {SECONDS, {1.6, 1.6}}},
            {{0, 0}, {0.3, 0.8}, {ACTION, 0.9}, {0.6, 0.6}, {0.9, 0}, {SECONDS, 0}});
        shine("rays",
            {{0, {0.2, 0.2}}, {0.4, {0.7, 0.7}, LEAVE}, {ACTION + 0.06, {3.2, 3.2}, ARRIVE}, {SECONDS, {3.9, 3.9}}},
            {{0, 0}, {0.3, 0.5}, {ACTION, 1}, {0.62, 0.9}, {0.95, 0}, {SECONDS, 0}});
        shine("wave",
            {{0, {0.1, 0.1}, STEP}, {ACTION - 0.04, {0.3, 0.3}, ARRIVE}, {0.9, {3.6, 3.6}}, {SECONDS, {3.6, 3.6}}},
            {{0, 0}, {ACTION - 0.04, 0}, {ACTION, 0.55}, {0.8, 0}, {SECONDS, 0}});
        state.bones["rays"].turn = {{0, {0}, LINEAR}, {SECONDS, {140}, LINEAR}};
        if (_format == "bones")
            state.slots["emission:sparks"].tint = {{0, {1, 1, 1, 0}, STEP}, {ACTION - 0.05, {1, 1, 1, 1}, STEP},
                {ACTION + 0.17, {1, 1, 1, 0}, STEP}, {SECONDS, {1, 1, 1, 0}}};
        state.events = {{ACTION, "action"}};
        _puppet.states.push_back(std::move(state));
    }

    std::string _format;
    uint32_t _colour;
    bool _isBurning;
    Body _body;
    Puppet _puppet;
    int _mists = 0;
};

/// pet FORMAT PAINTING SIZE X,Y COLOUR: goes along with one who fights, whose feet are the origin. Awake it can help,
/// asleep it can't.
class Pet {
public:
    explicit Pet(const Script& script)
        : _format(script.words.text(0)), _place(pointOf(script.words.text(3))), _colour(script.words.colour(4)),
          _body(script, script.words.text(1), script.words.number(2) / 100.0, _place) {}

    Files make() {
        addLight("glow", 1.7);
        _body.addTo(_puppet);
        _puppet.pictures["glow"] = glow(128, _colour);
        _puppet.pictures["wave"] = ring(128, _colour);
        addLight("wave", 1);
        if (!_body.isFlying()) {
            _puppet.pictures["mist"] = mist(200, 60, _colour, 8);
            _puppet.bones.push_back({"mist", "root", _place + Point{0, 2}, 0, 0});
            _puppet.slots.push_back({"mist", "mist", "mist", _place + Point{0, 2}, 0, {1.1, 1}, {1, 1, 1, 0.8}});
        }

        addRest("active", _body.isFlying() ? 2.7 : 3.0, 0);
        addRest("inactive", 4.4, 1);
        addChange("active-inactive", 0, 1);
        addChange("inactive-active", 1, 0);
        return perform(_puppet, _format);
    }

private:
    static constexpr double SLEEPING[] = {0.52, 0.58, 0.78, 1};

    /// Hidden where no state shows it: a pet is touched wherever it has pictures.
    void addLight(const std::string& name, double size) {
        const Point middle = _body.middle();
        _puppet.bones.push_back({name, "root", middle, 0, 0});
        _puppet.slots.push_back({name, name, name, middle, 0, {size, size}, {1, 1, 1, 1}, true, false});
    }

    void shine(Puppet::State& state, const std::string& name, const Course& alpha) const {
        auto& slot = state.slots[name];
        slot.shown = {{0, {1}, STEP}, {state.seconds, {1}, STEP}};
        for (const auto& [time, value] : alpha)
            slot.tint.push_back({time, {1, 1, 1, value}});
    }

    /// How far a bone has sunk in sleep.
    std::map<std::string, double> sleep() const {
        std::map<std::string, double> angles{{"head", 15 * _body.facing()}, {"chest", 4 * _body.facing()}};
        for (const auto& [bone, depth] : _body.hangings())
            angles[bone] = -5 - 4 * depth;
        if (_body.isFlying())
            for (const auto& arm : _body.arms())
                angles[arm.upper] = -12 * arm.lift;
        return angles;
    }

    static std::vector<double> tint(double asleep) {
        std::vector<double> colour;
        for (const double dark : SLEEPING)
            colour.push_back(1 + (dark - 1) * asleep);
        return colour;
    }

    void addRest(const std::string& name, double seconds, double asleep) {
        Puppet::State state{name, seconds};
        breathe(state, _body, asleep > 0 ? 0.7 : 1.6);
        if (_body.isFlying()) {
            const double beat = asleep > 0 ? 7 : 16;
            for (const auto& arm : _body.arms()) {
                state.bones[arm.upper].turn = swing(seconds, {beat * arm.lift}, 0, 3);
                state.bones[arm.lower].turn = swing(seconds, {beat * 0.8 * arm.lift}, 0.15, 3);
            }
            state.bones["root"].move = swing(seconds, {0, beat * 0.35}, 0, 3);
        }
        for (const auto& [bone, angle] : sleep())
            for (Key& key : state.bones[bone].turn)
                key.values[0] += angle * asleep;
        state.slots["figure"].tint = {{0, tint(asleep)}, {seconds, tint(asleep)}};
        if (asleep == 0)
            shine(state, "glow", {{0, 0.5}, {seconds / 2, 0.9}, {seconds, 0.5}});
        _puppet.states.push_back(std::move(state));
    }

    void addChange(const std::string& name, double before, double after) {
        constexpr double SECONDS = 0.6;
        Puppet::State state{name, SECONDS};
        state.isLoop = false;
        for (const auto& [bone, angle] : sleep())
            state.bones[bone].turn = {
                {0, {angle * before}}, {0.35, {angle * (1.25 * after - 0.25 * before)}}, {SECONDS, {angle * after}}};
        state.slots["figure"].tint = {{0, tint(before)}, {SECONDS, tint(after)}};
        shine(state, "glow", {{0, 0.5 * (1 - before)}, {SECONDS, 0.5 * (1 - after)}});
        if (after == 0) { // Up with a leap.
            state.bones["chest"].move = {{0, {0, 0}, ARRIVE}, {0.2, {0, -9}}, {0.42, {0, 2}}, {SECONDS, {0, 0}}};
            state.bones["wave"].scale = {{0, {0.3, 0.3}, ARRIVE}, {0.5, {2.1, 2.1}}, {SECONDS, {2.1, 2.1}}};
            shine(state, "wave", {{0, 0.7}, {0.5, 0}, {SECONDS, 0}});
        }
        _puppet.states.push_back(std::move(state));
    }

    std::string _format;
    Point _place;
    uint32_t _colour;
    Body _body;
    Puppet _puppet;
};

} // namespace

void addFigures(Plays& plays) {
    plays["pet"] = {[](const Script& script) { return Pet(script).make(); }};
    plays["figure"] = {[](const Script& script) { return Figure(script).make(); }};
}

} // namespace sandbox::content
