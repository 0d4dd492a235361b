// What flies, bursts and shines in a duel: pictures that come, move and go.

#include "sandbox/content/Plays.h"
#include "sandbox/content/moving/Light.h"
#include "sandbox/content/moving/Particles.h"
#include "sandbox/content/paint/Noise.h"

#include <algorithm>
#include <optional>
#include <sstream>
#include <stdexcept>

namespace sandbox::content {

namespace {

constexpr double TURN = 360;

struct Step {
    std::vector<double> values;
    std::optional<double> time{};
};

/// Steps parted by ">"; numbers parted by "," belong together, and "@" tells when.
std::vector<Step> courseOf(const std::string& text) {
    std::vector<Step> course;
    std::istringstream steps(text);
    for (std::string word; std::getline(steps, word, '>');) {
        Step& step = course.emplace_back();
        if (const size_t sign = word.find('@'); sign != std::string::npos)
            step.time = std::stod(word.substr(sign + 1));
        std::istringstream numbers(word);
        for (std::string number; std::getline(numbers, number, ',');)
            step.values.push_back(std::stod(number));
    }
    return course;
}

/// effect FORMAT, and below it its states, each followed by what is seen in it, from back to front:
///
///     + state NAME SECONDS [loops] [EVENT=SECONDS]
///     + PICTURE... | from=0.1 to=0.8 at=0,-200>0,-300 size=0.2>1.4 turn=0>90 alpha=0>1>0 ease=falls
///                    times=5 area=80,20 late=0.05 circles=130,26
///
/// Pictures are lights (glow, rays, wave and streak COLOUR, sign ICON COLOUR SIZE), mist COLOUR WIDTH HEIGHT, or any
/// recipe of a picture. Steps parted by ">" are spread evenly over the time between `from` and `to`; "1@0.3" says when.
/// Several `times` it is seen anywhere in an `area` around its place, each one `late` after the one before, or they
/// circle it. "particles" are those of Particles.h; after the bar stand `from`, `to`, `at`, "below" and "stays".
class Effect {
public:
    explicit Effect(const Script& script) : _format(script.words.text(0)) {
        for (const Words& line : script.parts) {
            if (line.text(0) == "state")
                addState(line);
            else
                addLayer(line);
        }
    }
    Files make() {
        for (auto& state : _puppet.states)
            if (!state.isLoop)
                state.seconds = std::max(state.seconds, _lastParticles[state.name]);
        return perform(_puppet, _format);
    }

private:
    using Wishes = std::map<std::string, std::string>;

    static std::pair<std::string, std::string> wishOf(const std::string& word) {
        const size_t sign = word.find('=');
        return {word.substr(0, sign), sign == std::string::npos ? "yes" : word.substr(sign + 1)};
    }

    void addState(const Words& line) {
        Puppet::State state{line.text(1), std::stod(line.text(2))};
        state.isLoop = false;
        for (size_t i = 3; !line.text(i, "").empty(); ++i) {
            const auto [name, value] = wishOf(line.text(i));
            if (name == "loops")
                state.isLoop = true;
            else
                state.events.push_back({std::stod(value), name});
        }
        _puppet.states.push_back(std::move(state));
    }

    void addLayer(const Words& line) {
        if (_puppet.states.empty())
            throw std::runtime_error("an effect begins with a state");
        std::vector<std::string> picture;
        size_t next = 0;
        for (; !line.text(next, "").empty() && line.text(next) != "|"; ++next)
            picture.push_back(line.text(next));
        Wishes wishes;
        for (++next; !line.text(next, "").empty(); ++next) {
            static const std::vector<std::string> KNOWN{"from", "to", "at", "size", "turn", "alpha", "ease", "times",
                "area", "late", "circles", "below", "stays"};
            const auto wish = wishOf(line.text(next));
            if (std::ranges::find(KNOWN, wish.first) == KNOWN.end())
                throw std::runtime_error("an effect knows no '" + wish.first + "'");
            wishes.insert(wish);
        }
        if (picture.at(0) == "particles")
            addParticles(picture, wishes);
        else
            addPictures(picture, wishes);
    }

    static std::string wish(const Wishes& wishes, const std::string& name, const std::string& usual) {
        const auto found = wishes.find(name);
        return found == wishes.end() ? usual : found->second;
    }

    /// The same picture is painted once, however often it is seen.
    std::string pictureOf(const std::vector<std::string>& words) {
        std::string all;
        for (const std::string& word : words)
            all += word + ' ';
        auto& name = _names[all];
        if (name.empty()) {
            name = words[0] + std::to_string(_names.size());
            const Words rest({words.begin() + 1, words.end()});
            _puppet.pictures[name] = isLight(words[0])    ? lightOf(words[0], rest)
                                     : words[0] == "mist" ? mist(rest.number(1), rest.number(2), rest.colour(0), 5)
                                                          : allRecipes().at(words[0]).paint(rest);
        }
        return name;
    }

    static bool isLight(const std::string& kind) {
        return kind == "glow" || kind == "rays" || kind == "wave" || kind == "streak" || kind == "sign";
    }

    /// Adds itself to what lies below. Others keep their colour on bright grounds.
    static bool shines(const std::string& kind) { return kind == "glow" || kind == "rays"; }

    static Picture lightOf(const std::string& kind, const Words& words) {
        if (kind == "sign")
            return sign(words.text(0), words.number(2), words.colour(1));
        const uint32_t colour = words.colour(0);
        return kind == "glow"   ? glow(128, colour)
               : kind == "rays" ? star(192, colour, 15)
               : kind == "wave" ? ring(192, colour)
                                : streak(256, colour);
    }

    void addPictures(const std::vector<std::string>& picture, const Wishes& wishes) {
        Puppet::State& state = _puppet.states.back();
        const double from = std::stod(wish(wishes, "from", "0"));
        const double to = std::stod(wish(wishes, "to", std::to_string(state.seconds)));
        const double late = std::stod(wish(wishes, "late", "0"));
        const auto area = courseOf(wish(wishes, "area", "0,0"))[0].values;
        const auto at = courseOf(wish(wishes, "at", "0,0"));
        const std::string easeName = wish(wishes, "ease", "soft");
        const Ease ease = easeName == "falls"   ? LEAVE
                          : easeName == "lands" ? ARRIVE
                          : easeName == "even"  ? LINEAR
                                                : SMOOTH;

        const int times = std::stoi(wish(wishes, "times", "1"));
        for (int i = 0; i < times; ++i) {
            const std::string name = "part" + std::to_string(_puppet.slots.size() + 1);
            const Point shift{(chance(i, 1, times) * 2 - 1) * area[0], (chance(i, 2, times) * 2 - 1) * area[1]};
            const Point place = Point{at[0].values[0], at[0].values[1]} + (times > 1 ? shift : Point{});
            _puppet.bones.push_back({name, "root", place, 0, 0});
            _puppet.slots.push_back(
                {name, name, pictureOf(picture), place, 0, {1, 1}, {1, 1, 1, 1}, shines(picture[0]), false});

            const double begin = std::min(from + late * i, state.seconds);
            const double end = std::min(to + late * i, state.seconds);
            const auto track = [&](const std::string& values, Ease way) {
                return spread(courseOf(values), begin, end, state.seconds, way);
            };
            auto& slot = state.slots[name];
            slot.shown = {{0, {begin > 0 ? 0.0 : 1.0}, STEP}};
            if (begin > 0)
                slot.shown.push_back({begin, {1}, STEP});
            if (end < state.seconds)
                slot.shown.push_back({end, {0}, STEP});
            slot.tint = track(wish(wishes, "alpha", "0>1>0.8>0"), SMOOTH);
            for (Key& key : slot.tint)
                key.values = {1, 1, 1, key.values[0]};
            auto& bone = state.bones[name];
            if (at.size() > 1) {
                bone.move = track(wish(wishes, "at", ""), ease);
                for (Key& key : bone.move)
                    key.values = {key.values[0] - at[0].values[0], key.values[1] - at[0].values[1]};
            }
            bone.scale = track(wish(wishes, "size", "1"), ease);
            for (Key& key : bone.scale)
                key.values.resize(2, key.values[0]);
            if (wishes.contains("circles"))
                circle(bone, courseOf(wishes.at("circles"))[0].values, double(i) / times, begin, end);
            bone.turn = withoutShortcuts(track(wish(wishes, "turn", "0"), ease));
        }
    }

    /// Once around, smaller where it is far away.
    static void circle(
        Puppet::BoneMotion& bone, const std::vector<double>& radius, double start, double begin, double end) {
        constexpr int STEPS = 16;
        const double size = bone.scale.back().values[0];
        bone.move.clear();
        bone.scale.clear();
        for (int step = 0; step <= STEPS; ++step) {
            const Point at = Point{1, 0}.turned(TURN * (start + double(step) / STEPS));
            const double time = begin + (end - begin) * step / STEPS;
            bone.move.push_back({time, {at.x * radius[0], at.y * radius[1]}, LINEAR});
            const double near = size * (0.82 + 0.18 * at.y);
            bone.scale.push_back({time, {near, near}, LINEAR});
        }
    }

    static Track spread(const std::vector<Step>& steps, double begin, double end, double seconds, Ease ease) {
        Track track;
        for (size_t i = 0; i < steps.size(); ++i) {
            const double evenly = double(i) / double(std::max<size_t>(steps.size() - 1, 1));
            track.push_back({steps[i].time.value_or(begin + (end - begin) * evenly), steps[i].values, ease});
        }
        if (track.front().time > 0)
            track.insert(track.begin(), {0, track.front().values, STEP});
        if (track.back().time < seconds)
            track.push_back({seconds, track.back().values, STEP});
        return track;
    }

    /// Between two keys a bone turns the shorter way: long ways need keys in between.
    static Track withoutShortcuts(const Track& track) {
        Track result;
        for (size_t i = 0; i < track.size(); ++i) {
            result.push_back(track[i]);
            if (i + 1 == track.size())
                break;
            const Key& next = track[i + 1];
            const double way = next.values[0] - track[i].values[0];
            const int parts = int(std::abs(way) / (TURN / 3)) + 1;
            if (parts > 1)
                result.back().ease = LINEAR;
            for (int part = 1; part < parts; ++part)
                result.push_back({track[i].time + (next.time - track[i].time) * part / parts,
                    {track[i].values[0] + way * part / parts}, LINEAR});
        }
        return result;
    }

    void addParticles(const std::vector<std::string>& words, const Wishes& wishes) {
        Puppet::State& state = _puppet.states.back();
        const double from = std::stod(wish(wishes, "from", "0"));
        const double to = std::stod(wish(wishes, "to", std::to_string(state.seconds)));
        const auto at = courseOf(wish(wishes, "at", "0,0"))[0].values;
        // The same cloud in another state is the same one: it doesn't begin anew.
        std::string all = wish(wishes, "at", "");
        for (const std::string& word : words)
            all += ' ' + word;
        auto& name = _names[all];
        if (name.empty()) {
            name = "cloud" + std::to_string(_names.size());
            _puppet.addCloud(name, "root", {at[0], at[1]}, particles(Words(words), 1),
                {.isBelow = wishes.contains("below"), .isInWorld = wishes.contains("stays")});
        }
        Track& emission = state.slots["emission:" + name].tint;
        emission = {{0, {1, 1, 1, from > 0 ? 0.0 : 1.0}, STEP}};
        if (from > 0)
            emission.push_back({from, {1, 1, 1, 1}, STEP});
        if (to < state.seconds)
            emission.push_back({to, {1, 1, 1, 0}, STEP});
        // Whoever plays a state once takes it away at its end: not before the last of them is gone. Those that go on
        // belong to the next state too.
        if (wishes.contains("to"))
            _lastParticles[state.name] = std::max(_lastParticles[state.name], to + longestLife(Words(words)));
    }

    std::string _format;
    Puppet _puppet;
    std::map<std::string, double> _lastParticles; ///< State to when they are gone.
    std::map<std::string, std::string> _names;    ///< Of pictures and clouds, by their words.
};

/// shards FORMAT COLOUR RECIPE...: a stone of the field, painted as that recipe says, breaks into pieces.
Files shards(const Script& script) {
    constexpr double SECONDS = 0.7;
    constexpr int PIECES = 9;
    const uint32_t colour = script.words.colour(1);
    std::vector<std::string> words;
    for (size_t i = 3; !script.words.text(i, "").empty(); ++i)
        words.push_back(script.words.text(i));
    const Picture stone = allRecipes().at(script.words.text(2)).paint(Words(words));
    const double middle = stone.width() / 2.0;
    const double unit = stone.width() / 70.0;

    Puppet puppet;
    puppet.pictures = {{"glow", glow(128, colour)}, {"wave", ring(128, colour)}};
    Puppet::State state{"break", SECONDS};
    state.isLoop = false;
    for (int piece = 0; piece < PIECES; ++piece) {
        // Cut as a cake, each piece of its own size.
        const std::string name = "shard" + std::to_string(piece + 1);
        const double from = TURN * (piece + 0.5 * chance(piece, 1)) / PIECES;
        const double to = TURN * (piece + 1 + 0.5 * chance((piece + 1) % PIECES, 1)) / PIECES;
        Picture part = stone;
        Point centre;
        double weight = 0;
        for (int y = 0; y < part.height(); ++y)
            for (int x = 0; x < part.width(); ++x) {
                double angle = Point{x + 0.5 - middle, y + 0.5 - middle}.angle();
                while (angle < from)
                    angle += TURN;
                if (angle > to)
                    part.at(x, y) = {};
                centre = centre + Point{x + 0.5, y + 0.5} * part.at(x, y).a;
                weight += part.at(x, y).a;
            }
        centre = centre * (1 / std::max(weight, 1.0)) - Point{middle, middle};
        puppet.pictures[name] = part;
        puppet.bones.push_back({name, "root", centre, 0, 0});
        puppet.slots.push_back({name, name, name, {}, 0, {1, 1}, {1, 1, 1, 1}});

        const Point way = centre * (unit * (52 + 40 * chance(piece, 2)) / std::max(centre.length(), 1.0));
        auto& motion = state.bones[name];
        motion.move = {
            {0, {0, 0}, ARRIVE}, {0.3, {way.x, way.y - 10 * unit}, LEAVE}, {SECONDS, {way.x * 1.5, way.y + 70 * unit}}};
        motion.turn = {{0, {0}, LINEAR}, {SECONDS, {300 * (chance(piece, 3) - 0.5)}}};
        motion.scale = {{0, {1, 1}}, {0.3, {0.9, 0.9}}, {SECONDS, {0.3, 0.3}}};
        state.slots[name].tint = {{0, {1, 1, 1, 1}}, {0.4, {1, 1, 1, 1}}, {SECONDS, {1, 1, 1, 0}}};
    }
    const auto flash = [&](const std::string& name, bool isLight, Track scale, Track alpha) {
        puppet.bones.push_back({name, "root", {}, 0, 0});
        puppet.slots.push_back({name, name, name, {}, 0, {1, 1}, {1, 1, 1, 1}, isLight});
        state.bones[name].scale = std::move(scale);
        state.slots[name].tint = std::move(alpha);
    };
    const auto large = [unit](double size) { return std::vector{size * unit, size * unit}; };
    flash("glow", true, {{0, large(0.5), ARRIVE}, {0.12, large(1.3)}, {SECONDS, large(0.8)}},
        {{0, {1, 1, 1, 1}}, {0.12, {1, 1, 1, 0.9}}, {0.35, {1, 1, 1, 0}}, {SECONDS, {1, 1, 1, 0}}});
    flash("wave", false, {{0, large(0.2), ARRIVE}, {0.4, large(1.1)}, {SECONDS, large(1.1)}},
        {{0, {1, 1, 1, 0.9}}, {0.4, {1, 1, 1, 0}}, {SECONDS, {1, 1, 1, 0}}});
    puppet.states = {std::move(state)};
    return perform(puppet, script.words.text(0));
}

} // namespace

void addEffects(Plays& plays) {
    plays["effect"] = {[](const Script& script) { return Effect(script).make(); }};
    plays["particles"] = {[](const Script& script) { return particles(script.words); }};
    plays["shards"] = {shards};
}

} // namespace sandbox::content
