/*
 * Writes a puppet and its packed pictures as three files: a JSON skeleton, a text that tells where
 * each picture lies, and the image itself. boneFormat calls describe for the text and an Exporter
 * for the JSON, which is built part by part from a puppet that is only read. Meshes refer to bones
 * by number, so the list of bones keeps the puppet's order. A puppet's places and angles are those
 * of the whole scene; here they become relative to a bone, with y and angles mirrored.
 */
#include "sandbox/content/moving/Formats.h"
#include "sandbox/content/moving/Json.h"

#include <functional>
#include <sstream>

namespace sandbox::content {

namespace {

// Two digits for each part, so a tint of four parts gives eight and a flash of three gives six. A
// part of 0.5 becomes 128, written 80. Without the clamp a part above 1 could need a third digit,
// for which the buffer has no room.
std::string hex(const std::vector<double>& colour) {
    std::string text;
    for (const double part : colour) {
        char two[3];
        std::snprintf(two, sizeof two, "%02x", unsigned(std::lround(std::clamp(part, 0.0, 1.0) * 255)));
        text += two;
    }
    return text;
}

/// There y grows upwards and angles turn the other way.
class Exporter {
public:
    // Keeps a reference, so the puppet has to outlive the exporter.
    Exporter(const Puppet& puppet) : _puppet(puppet) {}

    Json skeleton() const {
        Json file;
        file["skeleton"] = {{"version", "3.8.99"}, {"images", "./images/"}, {"audio", ""}};
        file["bones"] = bones();
        file["slots"] = slots();
        file["skins"] = Json::array({{{"name", "default"}, {"attachments", attachments()}}});
        for (const auto& state : _puppet.states)
            for (const auto& event : state.events)
                file["events"][event.name] = Json::object();
        for (const auto& state : _puppet.states)
            file["animations"][state.name] = animation(state);
        return file;
    }

private:
    Json bones() const {
        Json list = Json::array();
        for (const auto& bone : _puppet.bones) {
            Json record{{"name", bone.name}};
            if (!bone.parent.empty())
                record["parent"] = bone.parent;
            // The puppet's angles count from the scene, the file's from the parent and the other
            // way round: a bone at 30 under a parent at 10 gets -20.
            const Point place = _puppet.placeInParent(bone);
            set(record, "length", bone.length, 0);
            set(record, "rotation", _puppet.parentAngle(bone) - bone.angle, 0);
            set(record, "x", place.x, 0);
            set(record, "y", -place.y, 0);
            list.push_back(std::move(record));
        }
        return list;
    }

    Json slots() const {
        Json list = Json::array();
        for (const auto& slot : _puppet.slots) {
            Json record{{"name", slot.name}, {"bone", slot.bone}};
            if (const std::string tint = hex(slot.tint); tint != "ffffffff")
                record["color"] = tint;
            // Flash keys need a slot with a dark colour. Black adds nothing, so the slot looks as
            // usual while it does not flash.
            if (flashes(slot.name))
                record["dark"] = "000000";
            // Without this member the slot starts empty, until an attachment key names its
            // picture.
            if (slot.isShown && !slot.picture.empty())
                record["attachment"] = slot.picture;
            if (slot.isLight)
                record["blend"] = "additive";
            list.push_back(std::move(record));
        }
        return list;
    }

    bool flashes(const std::string& slot) const {
        return std::ranges::any_of(_puppet.states, [&slot](const auto& state) {
            const auto motion = state.slots.find(slot);
            return motion != state.slots.end() && !motion->second.flash.empty();
        });
    }

    Json attachments() const {
        Json all = Json::object();
        for (const auto& slot : _puppet.slots)
            if (!slot.picture.empty())
                all[slot.name][slot.picture] = slot.vertices.empty() ? region(slot) : mesh(slot);
        return all;
    }

    Json region(const Puppet::Slot& slot) const {
        const auto& bone = _puppet.bone(slot.bone);
        // From the scene to the bone's own axes: with a bone at 10,20 and an angle of 90, a slot
        // at 10,50 lies 30 along it, at 30,0.
        const Point place = (slot.place - bone.place).turned(-bone.angle);
        const Picture& picture = _puppet.pictures.at(slot.picture);
        Json record = Json::object();
        set(record, "x", place.x, 0);
        set(record, "y", -place.y, 0);
        set(record, "scaleX", slot.scale.x, 1);
        set(record, "scaleY", slot.scale.y, 1);
        set(record, "rotation", bone.angle - slot.angle, 0);
        record["width"] = picture.width();
        record["height"] = picture.height();
        return record;
    }

    Json mesh(const Puppet::Slot& slot) const {
        Json record{{"type", "mesh"}};
        Json uvs = Json::array();
        Json vertices = Json::array();
        for (const auto& vertex : slot.vertices) {
            uvs.push_back(rounded(vertex.inPicture.x));
            uvs.push_back(rounded(vertex.inPicture.y));
            // One flat list: the count of bones, then number, x, y and weight for each, so a
            // vertex on two bones takes nine values. The place is measured anew from each bone.
            vertices.push_back(vertex.bones.size());
            for (const auto& [number, weight] : vertex.bones) {
                const auto& bone = _puppet.bones[number];
                const Point place = (vertex.place - bone.place).turned(-bone.angle);
                for (const double value : {double(number), rounded(place.x), rounded(-place.y), rounded(weight)})
                    vertices.push_back(value);
            }
        }
        const Picture& picture = _puppet.pictures.at(slot.picture);
        record["uvs"] = uvs;
        record["triangles"] = slot.triangles;
        record["vertices"] = vertices;
        record["width"] = picture.width();
        record["height"] = picture.height();
        return record;
    }

    /// The keys of a track, each with its own members; `write` fills them in.
    static Json keys(const Track& track, const std::function<void(Json&, const Key&)>& write) {
        Json list = Json::array();
        for (const Key& key : track) {
            Json record = Json::object();
            set(record, "time", key.time, 0);
            write(record, key);
            // A curve shapes the way to the next key, so the last one gets none. Comparing
            // addresses works because key refers into the track itself.
            if (&key == &track.back()) {
            } else if (key.ease.isStep()) {
                record["curve"] = "stepped";
            } else if (!key.ease.isLinear()) {
                record["curve"] = rounded(key.ease.x1);
                set(record, "c2", key.ease.y1, 0);
                set(record, "c3", key.ease.x2, 1);
                set(record, "c4", key.ease.y2, 1);
            }
            list.push_back(std::move(record));
        }
        return list;
    }

    Json animation(const Puppet::State& state) const {
        Json record = Json::object();
        double last = 0;
        const auto add = [&](const char* group, const std::string& name, const char* timeline, const Track& track,
                             const std::function<void(Json&, const Key&)>& write) {
            // Left before record is touched, as the brackets below would create the group. An
            // empty track also has no last key to read the time from.
            if (track.empty())
                return;
            record[group][name][timeline] = keys(track, write);
            last = std::max(last, track.back().time);
        };
        for (const auto& [name, motion] : state.slots) {
            // A slot that a state names has to be in the puppet, as the keys below read its
            // picture and tint through this.
            const auto slot = std::ranges::find(_puppet.slots, name, &Puppet::Slot::name);
            add("slots", name, "attachment", motion.shown, [&](Json& key, const Key& from) {
                key["name"] = from.values[0] > 0 ? Json(slot->picture) : Json(nullptr);
            });
            add("slots", name, "color", motion.tint,
                [](Json& key, const Key& from) { key["color"] = hex(from.values); });
            // These keys carry both colours, so the slot's own tint is repeated in each as the
            // light one.
            add("slots", name, "twoColor", motion.flash, [&](Json& key, const Key& from) {
                key["light"] = hex(slot->tint);
                key["dark"] = hex(from.values);
            });
        }
        for (const auto& [name, motion] : state.bones) {
            const double parent = _puppet.parentAngle(_puppet.bone(name));
            add("bones", name, "rotate", motion.turn,
                [](Json& key, const Key& from) { set(key, "angle", -from.values[0], 0); });
            add("bones", name, "translate", motion.move, [parent](Json& key, const Key& from) {
                // Moves are given along the scene's axes, the file wants the parent's: under a
                // parent at 90, a move of 0,10 becomes 10,0.
                const Point way = Point{from.values[0], from.values[1]}.turned(-parent);
                set(key, "x", way.x, 0);
                set(key, "y", -way.y, 0);
            });
            add("bones", name, "scale", motion.scale, [](Json& key, const Key& from) {
                set(key, "x", from.values[0], 1);
                set(key, "y", from.values[1], 1);
            });
        }
        // A state of 0.6 seconds whose latest key stands at 0.45 would end too early, so the first
        // bone gets two keys without values, at 0 and 0.6. The tolerance keeps tiny rounding
        // differences from adding them.
        if (last < state.seconds - 1e-6) // The last key ends the state.
            add("bones", _puppet.bones[0].name, "shear", {{0, {}, LINEAR}, {state.seconds, {}, LINEAR}},
                [](Json&, const Key&) {});
        for (const auto& event : state.events)
            record["events"].push_back({{"time", rounded(event.time)}, {"name", event.name}});
        return record;
    }

    const Puppet& _puppet;
};

std::string describe(const Atlas& atlas) {
    std::ostringstream text;
    text << "\nskeleton.png\nsize: " << atlas.picture.width() << "," << atlas.picture.height()
         << "\nformat: RGBA8888\nfilter: Linear,Linear\nrepeat: none\n";
    // The offset is taken from the uncut picture: with a full height of 100, a cut 10 from the top
    // and 60 high leaves 30.
    for (const auto& place : atlas.places)
        text << place.name << "\n  rotate: false\n  xy: " << place.x << ", " << place.y << "\n  size: " << place.width
             << ", " << place.height << "\n  orig: " << place.cut.fullWidth << ", " << place.cut.fullHeight
             << "\n  offset: " << place.cut.left << ", "
             << place.cut.fullHeight - place.cut.top - place.height // From below.
             << "\n  index: -1\n";
    return text.str();
}

} // namespace

// The name skeleton.png also stands in the text from describe, so the two have to change together.
Files boneFormat(const Puppet& puppet, const Atlas& atlas) {
    return {{"skeleton.atlas", describe(atlas)}, {"skeleton.json", Exporter(puppet).skeleton().dump()},
        {"skeleton.png", atlas.picture.png()}};
}

} // namespace sandbox::content
