#include "sandbox/content/moving/Formats.h"
#include "sandbox/content/moving/Json.h"

#include <functional>

namespace sandbox::content {

namespace {

constexpr int FRAME_RATE = 60;

Json transform(Point place, double angle, Point scale = {1, 1}) {
    Json record = Json::object();
    set(record, "x", place.x, 0);
    set(record, "y", place.y, 0);
    set(record, "skX", angle, 0);
    set(record, "skY", angle, 0);
    set(record, "scX", scale.x, 1);
    set(record, "scY", scale.y, 1);
    return record;
}

Json colour(const std::vector<double>& tint) {
    Json record = Json::object();
    const char* names[] = {"rM", "gM", "bM", "aM"};
    for (size_t i = 0; i < 4; ++i)
        if (const long percent = std::lround(tint[i] * 100); percent != 100)
            record[names[i]] = percent;
    return record;
}

/// A matrix as six numbers: both axes, then the origin.
Json pose(const Puppet::Bone& bone) {
    const Point axis = Point{1, 0}.turned(bone.angle);
    return Json::array({rounded(axis.x), rounded(axis.y), rounded(-axis.y), rounded(axis.x), rounded(bone.place.x),
        rounded(bone.place.y)});
}

class Exporter {
public:
    Exporter(const Puppet& puppet) : _puppet(puppet) {}

    Json skeleton() const {
        Json armature{{"type", "Armature"}, {"frameRate", FRAME_RATE}, {"name", "armature"}};
        armature["bone"] = bones();
        armature["slot"] = slots();
        armature["skin"] = Json::array({{{"name", ""}, {"slot", displays()}}});
        for (const auto& state : _puppet.states)
            armature["animation"].push_back(animation(state));
        if (!_puppet.states.empty())
            armature["defaultActions"] = Json::array({{{"gotoAndPlay", _puppet.states[0].name}}});
        return {{"frameRate", FRAME_RATE}, {"name", "skeleton"}, {"version", "5.5"}, {"compatibleVersion", "5.5"},
            {"armature", Json::array({armature})}};
    }

private:
    Json bones() const {
        Json list = Json::array();
        for (const auto& bone : _puppet.bones) {
            Json record{{"name", bone.name}};
            if (!bone.parent.empty())
                record["parent"] = bone.parent;
            const Point place = _puppet.placeInParent(bone);
            set(record, "length", bone.length, 0);
            record["transform"] = transform(place, bone.angle - _puppet.parentAngle(bone));
            list.push_back(std::move(record));
        }
        return list;
    }

    Json slots() const {
        Json list = Json::array();
        for (const auto& slot : _puppet.slots) {
            Json record{{"name", slot.name}, {"parent", slot.bone}};
            if (!slot.isShown)
                record["displayIndex"] = -1;
            if (slot.isLight)
                record["blendMode"] = "add";
            if (const auto tint = colour(slot.tint); !tint.empty())
                record["color"] = tint;
            list.push_back(std::move(record));
        }
        return list;
    }

    Json displays() const {
        Json list = Json::array();
        for (const auto& slot : _puppet.slots)
            if (!slot.picture.empty())
                list.push_back({{"name", slot.name},
                    {"display", Json::array({slot.vertices.empty() ? image(slot) : mesh(slot)})}});
        return list;
    }

    Json image(const Puppet::Slot& slot) const {
        const auto& bone = _puppet.bone(slot.bone);
        return {{"name", slot.picture}, {"transform", transform((slot.place - bone.place).turned(-bone.angle),
                                                          slot.angle - bone.angle, slot.scale)}};
    }

    Json mesh(const Puppet::Slot& slot) const {
        const Picture& picture = _puppet.pictures.at(slot.picture);
        Json record{{"type", "mesh"}, {"name", slot.picture}, {"width", picture.width()}, {"height", picture.height()}};
        std::map<size_t, bool> used;
        Json vertices = Json::array();
        Json uvs = Json::array();
        Json weights = Json::array();
        for (const auto& vertex : slot.vertices) {
            vertices.push_back(rounded(vertex.place.x));
            vertices.push_back(rounded(vertex.place.y));
            uvs.push_back(rounded(vertex.inPicture.x));
            uvs.push_back(rounded(vertex.inPicture.y));
            weights.push_back(vertex.bones.size());
            for (const auto& [number, weight] : vertex.bones) {
                used[number] = true;
                weights.push_back(number);
                weights.push_back(rounded(weight));
            }
        }
        Json poses = Json::array();
        for (const auto& [number, isUsed] : used) {
            poses.push_back(number);
            for (const auto& value : pose(_puppet.bones[number]))
                poses.push_back(value);
        }
        record["vertices"] = vertices;
        record["uvs"] = uvs;
        record["triangles"] = slot.triangles;
        record["weights"] = weights;
        record["slotPose"] = {1, 0, 0, 1, 0, 0};
        record["bonePose"] = poses;
        return record;
    }

    static int frame(double time) { return int(std::lround(time * FRAME_RATE)); }

    /// Keys say how long they last, not when they begin.
    static Json keys(const Track& track, double seconds, const std::function<void(Json&, const Key&)>& write) {
        Json list = Json::array();
        for (size_t i = 0; i < track.size(); ++i) {
            const bool isLast = i + 1 == track.size();
            const Ease ease = track[i].ease;
            Json record = Json::object();
            record["duration"] = frame(isLast ? seconds : track[i + 1].time) - frame(track[i].time);
            if (isLast || ease.isStep()) {
            } else if (ease.isLinear()) {
                record["tweenEasing"] = 0;
            } else {
                record["curve"] = {rounded(ease.x1), rounded(ease.y1), rounded(ease.x2), rounded(ease.y2)};
            }
            write(record, track[i]);
            list.push_back(std::move(record));
        }
        return list;
    }

    Json animation(const Puppet::State& state) const {
        Json record{{"duration", frame(state.seconds)}, {"playTimes", state.isLoop ? 0 : 1}, {"name", state.name}};
        for (const auto& [name, motion] : state.bones) {
            const double parent = _puppet.parentAngle(_puppet.bone(name));
            Json timeline{{"name", name}};
            if (!motion.move.empty())
                timeline["translateFrame"] = keys(motion.move, state.seconds, [&](Json& key, const Key& from) {
                    const Point way = Point{from.values[0], from.values[1]}.turned(-parent);
                    set(key, "x", way.x, 0);
                    set(key, "y", way.y, 0);
                });
            if (!motion.turn.empty())
                timeline["rotateFrame"] = keys(motion.turn, state.seconds,
                    [](Json& key, const Key& from) { set(key, "rotate", from.values[0], 0); });
            if (!motion.scale.empty())
                timeline["scaleFrame"] = keys(motion.scale, state.seconds, [](Json& key, const Key& from) {
                    set(key, "x", from.values[0], 1);
                    set(key, "y", from.values[1], 1);
                });
            record["bone"].push_back(std::move(timeline));
        }
        for (const auto& [name, motion] : state.slots) {
            Json timeline{{"name", name}};
            if (!motion.shown.empty())
                timeline["displayFrame"] = keys(motion.shown, state.seconds, [](Json& key, const Key& from) {
                    if (from.values[0] <= 0)
                        key["value"] = -1;
                });
            if (!motion.tint.empty())
                timeline["colorFrame"] = keys(
                    motion.tint, state.seconds, [](Json& key, const Key& from) { key["value"] = colour(from.values); });
            record["slot"].push_back(std::move(timeline));
        }
        return record;
    }

    const Puppet& _puppet;
};

std::string describe(const Atlas& atlas) {
    Json list = Json::array();
    for (const auto& place : atlas.places)
        list.push_back({{"width", place.width}, {"y", place.y}, {"height", place.height}, {"name", place.name},
            {"x", place.x}, {"frameX", -place.cut.left}, {"frameY", -place.cut.top},
            {"frameWidth", place.cut.fullWidth}, {"frameHeight", place.cut.fullHeight}});
    return Json{{"width", atlas.picture.width()}, {"height", atlas.picture.height()}, {"imagePath", "texture.png"},
        {"name", "skeleton"}, {"SubTexture", list}}
        .dump();
}

} // namespace

Files armatureFormat(const Puppet& puppet, const Atlas& atlas) {
    return {{"skeleton.json", Exporter(puppet).skeleton().dump()}, {"texture.json", describe(atlas)},
        {"texture.png", atlas.picture.png()}};
}

} // namespace sandbox::content
