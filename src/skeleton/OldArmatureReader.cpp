/*
 * Translates the older shape of an armature into what the base reader works with. Bones with
 * places in the armature get places in their parent, and slots are sorted by depth. For a state,
 * the timelines are first copied and evened out; then the bones' keys are made relative where
 * needed and added, parents before children, since a child's keys are worked out from the pose
 * that the state gives so far. Displays, colors and draw orders come from the same copies. The
 * order of listSlots() must match that of the armature's slots.
 */
#include "skeleton/OldArmatureReader.h"

#include "platform/Error.h"
#include "skeleton/Pose.h"

#include <cmath>
#include <numbers>
#include <set>

namespace skeleton {

using display::Matrix;
using display::Point;

namespace {

/// A place in the armature as one in the parent: what the bone takes from there is taken off.
Json inParent(const Json& transform, const Matrix& parent, Bone::Way way, bool takesRotation, bool takesScale) {
    // Keeps the divisions below finite under a parent that is scaled to 0.
    constexpr double SMALLEST = 1e-6;
    const double scaleX = std::max(std::hypot(parent.a, parent.b), SMALLEST);
    const double scaleY = std::max(std::hypot(parent.c, parent.d), SMALLEST);
    // Each axis has an angle of its own, as a skewed parent turns them differently. Under a parent
    // turned by 90 degrees both are 90, and a child with skX and skY of 90 that takes the rotation
    // gets 0.
    const double angleX = std::atan2(parent.b, parent.a) * 180 / std::numbers::pi;
    const double angleY = std::atan2(-parent.c, parent.d) * 180 / std::numbers::pi;
    Point start{number(transform, "x"), number(transform, "y")};
    // Dividing the parent's axes by their lengths leaves its turn and its place. Under a parent at
    // the origin, scaled by 2, an x of 10 stays 10 here and becomes 5 in the branch below.
    if (way == Bone::Way::UNSCALED)
        start = (parent * Matrix::scaling(1 / scaleX, 1 / scaleY)).inverted().apply(start);
    else if (way == Bone::Way::THROUGH_PARENT)
        start = parent.inverted().apply(start);
    return {{"x", start.x}, {"y", start.y}, {"skX", number(transform, "skX") - (takesRotation ? angleY : 0)},
        {"skY", number(transform, "skY") - (takesRotation ? angleX : 0)},
        {"scX", number(transform, "scX", 1) / (takesScale ? scaleX : 1)},
        {"scY", number(transform, "scY", 1) / (takesScale ? scaleY : 1)}};
}

} // namespace

// --- Bones and slots ---

Json OldArmatureReader::setupOf(const Json& bone, int parent) {
    const auto& transform = member(bone, "transform");
    // Added before the early return, for roots too, because children look up their parent's place
    // by its bone number: this has to run once for each bone, in their order, parents first.
    _setupPlaces.push_back(readPlace(transform));
    if (!_isGlobal || parent < 0)
        return transform;
    return inParent(
        transform, _setupPlaces[size_t(parent)], wayOf(bone), flag(bone, "inheritRotation", true), inheritsScale(bone));
}

Bone::Way OldArmatureReader::wayOf(const Json& bone) const {
    const auto way = ArmatureFormatReader::wayOf(bone);
    // Scale is inherited only when the bone says so, so one without the field becomes UNSCALED
    // here. Ways other than THROUGH_PARENT stay.
    return way == Bone::Way::THROUGH_PARENT && !inheritsScale(bone) ? Bone::Way::UNSCALED : way;
}

Point OldArmatureReader::pivotOf(const Json& display, const Atlas::Region&) const {
    const auto& transform = member(display, "transform");
    return {number(transform, "pX"), number(transform, "pY")};
}

std::vector<const Json*> OldArmatureReader::listSlots() const {
    std::vector<const Json*> list;
    if (const auto& skins = member(_json, "skin"); skins.is_array() && !skins.empty())
        for (const auto& slot : group(skins[0], "slot"))
            list.push_back(&slot);
    // Stable, so that slots of the same depth keep the order of the file.
    std::stable_sort(
        list.begin(), list.end(), [](const Json* a, const Json* b) { return number(*a, "z") < number(*b, "z"); });
    return list;
}

// --- States ---

void OldArmatureReader::readState(const Json& json) {
    State state = beginState(json, number(json, "loop", 1));
    Timelines timelines = readTimelines(json);
    // Parents first: where they stand decides what their children's keys mean.
    for (size_t bone = 0; bone < _armature.bones.size(); ++bone) {
        const auto timeline = timelines.find(_armature.bones[bone].name);
        if (timeline == timelines.end())
            continue;
        // Has to come before addTransforms(), as it rewrites the copied frames in place.
        if (_isGlobal)
            makeRelative(state, timeline->second["frame"], bone);
        addTransforms(state, timeline->second, bone);
    }
    // A slot without a timeline is hidden in this state, not left as in the setup: its one key has
    // the index that readTimelines() gives to keys with "hide".
    static const Json hidden{{"frame", Json::array({Json{{"displayIndex", -1}}})}};
    for (size_t slot = 0; slot < _armature.slots.size(); ++slot) {
        const auto timeline = timelines.find(_armature.slots[slot].name);
        const auto& entry = timeline == timelines.end() ? hidden : timeline->second;
        addDisplays(state, entry, member(entry, "frame"), slot, "displayIndex");
        if (timeline != timelines.end())
            addColors(state, entry, member(entry, "frame"), slot, "colorTransform");
    }
    addDrawOrders(state, timelines);
    _armature.states.push_back(std::move(state));
}

/// Copies with the easing and the displays that each key really has.
OldArmatureReader::Timelines OldArmatureReader::readTimelines(const Json& state) {
    Timelines timelines;
    const bool isAutomatic = flag(state, "autoTween", true);
    // NAN marks a missing easing, because 0 is a value that the state may really have.
    const double common = number(state, "tweenEasing", NAN);
    for (const auto& timeline : group(state, "timeline")) {
        auto frames = Json::array();
        for (Json frame : group(timeline, "frame")) {
            if (!frame.is_object())
                continue;
            // The easing of the state goes before the key's own; with neither, the key gets 0.
            // Without autoTween the key keeps what it has.
            if (isAutomatic)
                frame["tweenEasing"] = std::isnan(common) ? number(frame, "tweenEasing") : common;
            if (flag(frame, "hide"))
                frame["displayIndex"] = -1;
            frames.push_back(std::move(frame));
        }
        timelines[text(timeline, "name")] = {{"frame", std::move(frames)}, {"scale", number(timeline, "scale", 1)},
            {"offset", number(timeline, "offset")}};
    }
    return timelines;
}

/// Keys with places in the armature become differences to the bone's setup in its parent.
void OldArmatureReader::makeRelative(const State& state, Json& frames, size_t number) {
    // Each key of a bone with a parent poses the whole armature, so the work is keys times bones,
    // summed over all states: with 1000 bones, 50,000 such keys are the most.
    constexpr size_t MOST_WORK = 50'000'000;
    const Bone& bone = _armature.bones[number];
    const double* setup = &_armature.setup[_armature.numberOfBone(number)];
    const auto inheritance = Inheritance(int(setup[BoneNumber::INHERITANCE]));
    const bool takesRotation = inheritance == Inheritance::ALL || inheritance == Inheritance::ROTATION ||
                               inheritance == Inheritance::UNMIRRORED_ROTATION;
    const bool takesScale = inheritance == Inheritance::ALL || inheritance == Inheritance::SCALE;
    Pose pose(_armature);
    double frame = 0;
    for (auto& key : frames) {
        Json transform = member(key, "transform");
        if (bone.parent >= 0) {
            _posedBones += _armature.bones.size();
            if (_posedBones > MOST_WORK)
                throw platform::Error("The armature is too large");
            pose.set(&state, frame * secondsPerFrame());
            transform = inParent(transform, pose.place(size_t(bone.parent)), bone.way, takesRotation, takesScale);
        }
        // The parameter "number" hides the function of that name, so the namespace has to be
        // written out.
        const auto difference = [&](const char* name, double own) { return skeleton::number(transform, name) - own; };
        const auto quotient = [&](const char* name, double own) {
            return own == 0 ? 1 : skeleton::number(transform, name, 1) / own;
        };
        // With a setup rotation of 30 and a shear of 10, a key with skX 45 and skY 30 gives 5 and
        // 0. Scales are factors: 3 with a setup of 2 gives 1.5, and a setup of 0 gives 1, as it
        // can't be divided by.
        key["transform"] = {{"x", difference("x", setup[BoneNumber::X])}, {"y", difference("y", setup[BoneNumber::Y])},
            {"skX", difference("skX", setup[BoneNumber::ROTATION] + setup[BoneNumber::SHEAR_Y])},
            {"skY", difference("skY", setup[BoneNumber::ROTATION])},
            {"scX", quotient("scX", setup[BoneNumber::SCALE_X])}, {"scY", quotient("scY", setup[BoneNumber::SCALE_Y])}};
        // A negative duration counts as 0, so that times never run backwards.
        frame += std::max(0.0, skeleton::number(key, "duration", 1));
    }
}

/// Each slot has a depth of its own at every key.
void OldArmatureReader::addDrawOrders(State& state, const Timelines& timelines) {
    const auto slots = listSlots();
    std::vector<double> depths;
    for (const auto* slot : slots)
        depths.push_back(number(*slot, "z"));
    // Keys of several slots at the same time meet in one entry and give one order, not one for
    // each slot.
    std::map<double, std::vector<std::pair<size_t, double>>> changes; // By time.
    for (size_t slot = 0; slot < slots.size(); ++slot) {
        const auto timeline = timelines.find(_armature.slots[slot].name);
        if (timeline == timelines.end())
            continue;
        double frame = 0;
        for (const auto& key : group(timeline->second, "frame")) {
            // The depths are still those of the skin here; they change only in the loop below.
            // With a depth of 3 there, a z of 2 means 2 when places are global, else 5.
            const double depth = _isGlobal ? number(key, "z", depths[slot]) : depths[slot] + number(key, "z");
            changes[frame * secondsPerFrame()].emplace_back(slot, depth);
            frame += std::max(0.0, number(key, "duration", 1));
        }
    }
    std::vector<uint16_t> order = _armature.setupOrder;
    for (const auto& [time, shifts] : changes) {
        for (const auto& [slot, depth] : shifts)
            depths[slot] = depth;
        // Sorted afresh from the setup order, so that equal depths fall back to it and not to the
        // order before. A depth lasts until its slot's next key: when 0, 1 and 2 become 1.5, 1 and
        // 2, the order is 1, 0, 2.
        auto next = _armature.setupOrder;
        std::stable_sort(next.begin(), next.end(), [&](size_t a, size_t b) { return depths[a] < depths[b]; });
        // Keys that leave the order as it was add nothing, and neither does a first one that
        // matches the setup.
        if (next != order)
            addDrawOrder(state, time, next);
        order = std::move(next);
    }
}

} // namespace skeleton
