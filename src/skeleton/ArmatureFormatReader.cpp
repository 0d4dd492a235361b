#include "skeleton/ArmatureFormatReader.h"

#include "platform/Error.h"
#include "skeleton/Angle.h"

#include <cmath>
#include <numbers>
#include <numeric>

namespace skeleton {

using display::Matrix;
using display::Point;

namespace {

constexpr double PER_CENT = 0.01;

void readColor(const Json& json, double* color) {
    for (const char* channel : {"rM", "gM", "bM", "aM"})
        *color++ = number(json, channel, 100) * PER_CENT;
}

Matrix sixNumbers(const std::vector<double>& list, size_t first) {
    return {list[first], list[first + 1], list[first + 2], list[first + 3], list[first + 4], list[first + 5]};
}

/// What to call a display's picture, mesh or armature.
const std::string& pathOf(const Json& display) {
    const auto& path = text(display, "path");
    return path.empty() ? text(display, "name") : path;
}

/// The state that an action begins.
std::string actionOf(const Json& json) {
    for (const char* field : {"actions", "defaultActions"})
        for (const auto& action : group(json, field))
            if (const auto& state = text(action, "gotoAndPlay"); !state.empty())
                return state;
    return text(json, "action");
}

Easing readEasing(const Json& frame) {
    const auto& list = member(frame, "curve");
    if (list.is_array() && list.size() >= 4) {
        std::vector<double> points;
        for (const auto& value : list)
            points.push_back(toNumber(value));
        if (points.size() % 6 == 2) { // With both end points.
            points.erase(points.begin(), points.begin() + 2);
            points.resize(points.size() - 2);
        }
        Easing easing{Easing::Kind::CURVE};
        Point from;
        for (size_t i = 0; i + 3 < points.size(); i += 6) {
            const Point to = i + 5 < points.size() ? Point{points[i + 4], points[i + 5]} : Point{1, 1};
            easing.curves.push_back(Curve(from, {points[i], points[i + 1]}, {points[i + 2], points[i + 3]}, to));
            from = to;
        }
        return easing;
    }
    const double strength = std::clamp(number(frame, "tweenEasing", NAN), -1.0, 2.0);
    if (std::isnan(strength))
        return {Easing::Kind::HOLD};
    if (strength == 0)
        return {};
    if (strength > 1)
        return {Easing::Kind::WAVE, strength - 1};
    // A parabola: slow at the beginning when negative, at the end when positive.
    return {
        Easing::Kind::CURVE, 1, {Curve({0, 0}, {1.0 / 3, (1 + strength) / 3}, {2.0 / 3, (2 + strength) / 3}, {1, 1})}};
}

/// From one angle to the next: the short way round, or so many times in a direction.
double turnBetween(double from, double to, double clockwise) {
    double way = -wrapped(from - to);
    if (clockwise > 0)
        way += (way < 0 ? 360 : 0) + 360 * (clockwise - 1);
    if (clockwise < 0)
        way += (way > 0 ? -360 : 0) + 360 * (clockwise + 1);
    return way;
}

} // namespace

ArmatureFormatReader::ArmatureFormatReader(
    const Source& source, const Json& file, const Json& armature, FindArmature findArmature)
    : ArmatureReader(source), _json(armature), _findArmature(std::move(findArmature)) {
    constexpr double USUAL_FRAME_RATE = 24;
    _frameRate = number(armature, "frameRate");
    if (_frameRate <= 0)
        _frameRate = number(file, "frameRate", USUAL_FRAME_RATE);
    if (_frameRate <= 0)
        _frameRate = USUAL_FRAME_RATE;
}

Matrix ArmatureFormatReader::readPlace(const Json& transform) {
    const double x = number(transform, "skY") * std::numbers::pi / 180;
    const double y = number(transform, "skX") * std::numbers::pi / 180;
    const double scaleX = number(transform, "scX", 1), scaleY = number(transform, "scY", 1);
    return {std::cos(x) * scaleX, std::sin(x) * scaleX, -std::sin(y) * scaleY, std::cos(y) * scaleY,
        number(transform, "x"), number(transform, "y")};
}

Armature ArmatureFormatReader::read() {
    _armature.firstState = actionOf(_json);
    readBones();
    readSlots();
    readSkin();
    readConstraints();
    for (const auto& state : group(_json, "animation"))
        readState(state);
    return std::move(_armature);
}

// --- Bones and slots ---

/// Parents come first here, wherever they stand in the file.
void ArmatureFormatReader::readBones() {
    const auto& list = member(_json, "bone");
    if (!list.is_array() || list.empty())
        throw platform::Error("The armature has no bones");
    Names places;
    for (size_t i = 0; i < list.size(); ++i)
        places.emplace(text(list[i], "name"), i);
    constexpr size_t UNREAD = SIZE_MAX, WAITING = SIZE_MAX - 1;
    _boneNumbers.assign(list.size(), UNREAD);
    for (size_t i = 0; i < list.size(); ++i) {
        std::vector<size_t> waiting;
        for (int next = int(i); next >= 0 && _boneNumbers[size_t(next)] == UNREAD;
             next = find(places, text(list[size_t(next)], "parent"))) {
            _boneNumbers[size_t(next)] = WAITING;
            waiting.push_back(size_t(next));
        }
        for (; !waiting.empty(); waiting.pop_back()) {
            const auto& json = list[waiting.back()];
            const int parent = find(places, text(json, "parent"));
            const size_t number = parent < 0 ? UNREAD : _boneNumbers[size_t(parent)];
            _boneNumbers[waiting.back()] = _armature.bones.size();
            readBone(json, number < WAITING ? int(number) : -1);
        }
    }
}

Json ArmatureFormatReader::setupOf(const Json& bone, int) {
    return member(bone, "transform");
}

Bone::Way ArmatureFormatReader::wayOf(const Json& bone) const {
    return flag(bone, "inheritTranslation", true) ? Bone::Way::THROUGH_PARENT : Bone::Way::OWN;
}

void ArmatureFormatReader::readBone(const Json& json, int parent) {
    const bool hasRotation = flag(json, "inheritRotation", true), hasScale = inheritsScale(json);
    const auto inheritance = hasRotation && hasScale                 ? Inheritance::ALL
                             : hasScale                              ? Inheritance::SCALE
                             : !hasRotation                          ? Inheritance::NOTHING
                             : flag(json, "inheritReflection", true) ? Inheritance::ROTATION
                                                                     : Inheritance::UNMIRRORED_ROTATION;
    const Json transform = setupOf(json, parent);
    std::array<double, BoneNumber::COUNT> setup{};
    setup[BoneNumber::X] = number(transform, "x");
    setup[BoneNumber::Y] = number(transform, "y");
    setup[BoneNumber::SCALE_X] = number(transform, "scX", 1);
    setup[BoneNumber::SCALE_Y] = number(transform, "scY", 1);
    setup[BoneNumber::ROTATION] = number(transform, "skY");
    setup[BoneNumber::SHEAR_Y] = number(transform, "skX") - number(transform, "skY");
    setup[BoneNumber::MIRROR_X] = setup[BoneNumber::MIRROR_Y] = 1;
    setup[BoneNumber::INHERITANCE] = double(inheritance);
    addBone({text(json, "name"), parent, number(json, "length"), wayOf(json)}, setup);
}

std::vector<const Json*> ArmatureFormatReader::listSlots() const {
    std::vector<const Json*> list;
    for (const auto& slot : group(_json, "slot"))
        list.push_back(&slot);
    return list;
}

void ArmatureFormatReader::readSlots() {
    _slotList = listSlots();
    for (const auto* slotJson : _slotList) {
        const auto& json = *slotJson;
        Slot slot{text(json, "name")};
        const auto& blending = text(json, "blendMode");
        slot.blending = blending == "add"        ? Blending::ADD
                        : blending == "multiply" ? Blending::MULTIPLY
                        : blending == "screen"   ? Blending::SCREEN
                                                 : Blending::NORMAL;
        std::array<double, SlotNumber::COUNT> setup{};
        readColor(member(json, "color"), &setup[SlotNumber::RED]);
        setup[SlotNumber::ATTACHMENT] = setup[SlotNumber::ACTION] = -1;
        addSlot(std::move(slot), text(json, "parent"), setup);
    }
    finishSlots();
}

// --- Displays ---

void ArmatureFormatReader::readSkin() {
    _displays.resize(_armature.slots.size());
    const auto& skins = member(_json, "skin");
    if (!skins.is_array() || skins.empty())
        return;
    for (const auto& json : group(skins[0], "slot"))
        if (const int slot = find(_slots, text(json, "name")); slot >= 0 && _displays[size_t(slot)].empty())
            for (const auto& display : group(json, "display"))
                _displays[size_t(slot)].push_back(readDisplay(size_t(slot), display));
    for (size_t slot = 0; slot < _slotList.size(); ++slot)
        _armature.setup[_armature.numberOfSlot(slot) + SlotNumber::ATTACHMENT] =
            attachmentOf(slot, number(*_slotList[slot], "displayIndex"));
}

double ArmatureFormatReader::attachmentOf(size_t slot, double display) const {
    const auto& displays = _displays[slot];
    return display >= 0 && display < double(displays.size()) ? displays[size_t(display)] : -1;
}

/// The number of the attachment; -1 when it draws nothing.
double ArmatureFormatReader::readDisplay(size_t slot, const Json& json) {
    const auto& type = text(json, "type");
    Attachment attachment;
    attachment.slot = slot;
    attachment.name = pathOf(json);
    bool isGood = false;
    if (type == "mesh") {
        isGood = readMesh(attachment, slot, json);
    } else if (type == "armature") {
        attachment.kind = Attachment::Kind::ARMATURE;
        attachment.place = readPlace(member(json, "transform"));
        attachment.state = actionOf(json);
        if (attachment.state.empty())
            attachment.state = actionOf(*_slotList[slot]);
        const int armature = _findArmature(attachment.name);
        isGood = armature >= 0;
        if (!isGood)
            complain("There is no armature \"" + attachment.name + "\"");
        attachment.armature = size_t(std::max(0, armature));
    } else if (json.is_object() && (type.empty() || type == "image")) {
        isGood = readImage(attachment, slot, json);
    }
    if (!isGood)
        return -1;
    _armature.attachments.push_back(std::move(attachment));
    return double(_armature.attachments.size() - 1);
}

Point ArmatureFormatReader::pivotOf(const Json& display, const Atlas::Region& region) const {
    const auto& pivot = member(display, "pivot");
    return {number(pivot, "x", 0.5) * region.fullWidth, number(pivot, "y", 0.5) * region.fullHeight};
}

bool ArmatureFormatReader::readImage(Attachment& attachment, size_t slot, const Json& json) {
    const auto* region = findRegion(attachment.name);
    if (!region)
        return false;
    const Point pivot = pivotOf(json, *region);
    const Matrix place = readPlace(member(json, "transform")) * Matrix::translation(-pivot.x, -pivot.y);
    const auto addCorners = [&](double left, double top, double width, double height) {
        for (const Point corner : {Point{0, 0}, Point{1, 0}, Point{0, 1}, Point{1, 1}}) {
            addVertex(attachment, _armature.slots[slot].bone,
                place.apply({left + corner.x * width, top + corner.y * height}));
            addUv(attachment, *region, corner.x * region->width, corner.y * region->height);
        }
    };
    // The whole picture comes first: so large it is for whoever measures it. Only what trimming has left is drawn.
    addCorners(0, 0, region->fullWidth, region->fullHeight);
    if (region->width < region->fullWidth || region->height < region->fullHeight)
        addCorners(region->cutLeft, region->cutTop, region->width, region->height);
    const auto last = uint16_t(attachment.pullEnds.size() - 1);
    attachment.corners = {uint16_t(last - 3), uint16_t(last - 2), uint16_t(last - 1), last};
    attachment.triangleCount = 2;
    return true;
}

bool ArmatureFormatReader::readMesh(Attachment& attachment, size_t slot, const Json& json) {
    const auto* region = findRegion(attachment.name);
    if (!region)
        return false;
    const auto& name = text(json, "name");
    Deformed deformed{slot, _armature.slots[slot].name + '\n' + name};
    const Json* mesh = &json;
    if (const auto& share = text(json, "share"); !share.empty()) {
        const auto [keys, shared] = findMesh(share);
        mesh = shared;
        if (flag(json, "inheritDeform", true))
            deformed.keys = keys;
    }

    const auto vertices = numbers(member(*mesh, "vertices"));
    const auto uvs = numbers(member(*mesh, "uvs"));
    bool isGood = vertices.size() >= 2 && uvs.size() >= vertices.size();
    if (isGood && has(*mesh, "weights")) {
        isGood = readWeights(attachment, deformed, *mesh, vertices);
    } else if (isGood) {
        const Matrix place = readPlace(member(json, "transform"));
        for (size_t i = 0; i + 1 < vertices.size(); i += 2) {
            addVertex(attachment, _armature.slots[slot].bone, place.apply({vertices[i], vertices[i + 1]}));
            deformed.ways.push_back(place);
        }
    }
    if (!isGood || !addTriangles(attachment, member(*mesh, "triangles"))) {
        complain("The mesh \"" + name + "\" is damaged");
        return false;
    }
    for (size_t i = 0; i + 1 < vertices.size(); i += 2)
        addUv(attachment, *region, uvs[i] * region->width, uvs[i + 1] * region->height);
    deformed.pullEnds = attachment.pullEnds;
    attachment.deformation = int(_deformed.size());
    _deformed.push_back(std::move(deformed));
    return true;
}

/// The mesh was bound to its bones when they stood in a certain pose: from there each takes it along.
bool ArmatureFormatReader::readWeights(
    Attachment& attachment, Deformed& deformed, const Json& json, const std::vector<double>& vertices) {
    const auto slotPose = numbers(member(json, "slotPose"));
    const auto bonePose = numbers(member(json, "bonePose"));
    const auto weights = numbers(member(json, "weights"));
    const Matrix toArmature = slotPose.size() >= 6 ? sixNumbers(slotPose, 0) : Matrix();
    struct Bound {
        uint32_t bone;
        Matrix way;
    };
    std::unordered_map<double, Bound> bones; // By the place in the file.
    for (size_t i = 0; i + 6 < bonePose.size(); i += 7)
        if (bonePose[i] >= 0 && bonePose[i] < double(_boneNumbers.size()))
            bones[bonePose[i]] = {
                uint32_t(_boneNumbers[size_t(bonePose[i])]), sixNumbers(bonePose, i + 1).inverted() * toArmature};

    size_t next = 0;
    for (size_t i = 0; i + 1 < vertices.size(); i += 2) {
        if (next >= weights.size() || weights[next] < 0 || weights[next] * 2 > double(weights.size() - next - 1))
            return false;
        for (auto left = size_t(weights[next++]); left > 0; --left, next += 2) {
            const auto bound = bones.find(weights[next]);
            if (bound == bones.end())
                return false;
            const auto& [bone, way] = bound->second;
            const double weight = weights[next + 1];
            const Point inner = way.apply({vertices[i], vertices[i + 1]});
            attachment.pulls.push_back({float(inner.x * weight), float(inner.y * weight), float(weight), bone});
            deformed.ways.push_back(Matrix::scaling(weight, weight) * way);
        }
        attachment.pullEnds.push_back(uint32_t(attachment.pulls.size()));
    }
    makeRoom(attachment.pulls.size() + attachment.pullEnds.size());
    return true;
}

/// The mesh itself, and under which name the keys that bend it are kept.
std::pair<std::string, const Json*> ArmatureFormatReader::findMesh(const std::string& name) const {
    for (const auto& slot : group(member(_json, "skin")[0], "slot"))
        for (const auto& display : group(slot, "display"))
            if (text(display, "type") == "mesh" && text(display, "name") == name && !has(display, "share"))
                return {text(slot, "name") + '\n' + name, &display};
    return {"", &member({}, "")};
}

void ArmatureFormatReader::readConstraints() {
    for (const auto& json : group(_json, "ik")) {
        const auto& name = text(json, "name");
        const int bone = find(_bones, text(json, "bone")), target = find(_bones, text(json, "target"));
        if (bone < 0 || target < 0) {
            complain("The constraint \"" + name + "\" lacks its bones");
            continue;
        }
        Constraint constraint{Constraint::Kind::TURN, {size_t(bone)}, size_t(target)};
        const int parent = _armature.bones[size_t(bone)].parent;
        if (number(json, "chain") >= 1 && parent >= 0)
            constraint.bones.insert(constraint.bones.begin(), size_t(parent));
        _constraints.emplace(name, _armature.constraints.size());
        addConstraint(
            {number(json, "weight", 1), 0, flag(json, "bendPositive", true) ? 1.0 : -1.0}, std::move(constraint));
    }
}

// --- States ---

State ArmatureFormatReader::beginState(const Json& json, double passes) {
    const double slowness = number(json, "scale", 1);
    _secondsPerFrame = (slowness > 0 ? slowness : 1) / _frameRate;
    return {text(json, "name"), std::max(1.0, number(json, "duration", 1)) * _secondsPerFrame,
        int(std::clamp(passes, 0.0, 1e6))};
}

void ArmatureFormatReader::readState(const Json& json) {
    State state = beginState(json, number(json, "playTimes", 1));
    for (const auto& entry : group(json, "bone"))
        readBoneTimelines(state, entry);
    for (const auto& entry : group(json, "slot"))
        readSlotTimelines(state, entry);
    for (const auto& entry : group(json, "ik"))
        addIk(state, entry, "weight", "bendPositive");
    for (const auto& entry : group(json, "ffd"))
        addDeformation(state, entry);
    for (const auto& entry : group(json, "timeline"))
        readNumberedTimeline(state, entry);
    readDrawOrder(state, member(member(json, "zOrder"), "frame"));
    _armature.states.push_back(std::move(state));
}

void ArmatureFormatReader::readBoneTimelines(State& state, const Json& entry) {
    const int bone = find(_bones, text(entry, "name"));
    if (bone < 0)
        return;
    const auto pair = [](const Json& key) { return Point{number(key, "x"), number(key, "y")}; };
    const auto scales = [](const Json& key) { return Point{number(key, "x", 1), number(key, "y", 1)}; };
    const auto angles = [](const Json& key) { return Point{number(key, "rotate"), number(key, "skew")}; };
    addBoneFrames(state, entry, member(entry, "translateFrame"), size_t(bone), BoneNumber::X, pair);
    addBoneFrames(state, entry, member(entry, "scaleFrame"), size_t(bone), BoneNumber::SCALE_X, scales);
    addBoneFrames(state, entry, member(entry, "rotateFrame"), size_t(bone), BoneNumber::ROTATION, angles);
    addTransforms(state, entry, size_t(bone));
}

/// Frames that hold all of a bone.
void ArmatureFormatReader::addTransforms(State& state, const Json& entry, size_t bone) {
    const auto place = [](const Json& key) {
        const auto& transform = member(key, "transform");
        return Point{number(transform, "x"), number(transform, "y")};
    };
    const auto scales = [](const Json& key) {
        const auto& transform = member(key, "transform");
        return Point{number(transform, "scX", 1), number(transform, "scY", 1)};
    };
    const auto angles = [](const Json& key) {
        const auto& transform = member(key, "transform");
        return Point{number(transform, "skY"), number(transform, "skX") - number(transform, "skY")};
    };
    const auto& frames = member(entry, "frame");
    addBoneFrames(state, entry, frames, bone, BoneNumber::X, place);
    addBoneFrames(state, entry, frames, bone, BoneNumber::SCALE_X, scales);
    addBoneFrames(state, entry, frames, bone, BoneNumber::ROTATION, angles);
}

/// Each key has two numbers: what is added to the place or to the angles, or what multiplies the scales.
void ArmatureFormatReader::addBoneFrames(
    State& state, const Json& entry, const Json& frames, size_t bone, size_t number, const ReadPair& read) {
    const size_t first = _armature.numberOfBone(bone) + number;
    const double* setup = &_armature.setup[first];
    if (number == BoneNumber::ROTATION)
        addFrames(state, entry, frames, {first, 3, Frames::TURNED}, [&](const Json& key, double* to) {
            const auto [rotation, skew] = read(key);
            to[0] = setup[0] + rotation;
            to[1] = setup[1];
            to[2] = setup[2] + skew;
        });
    else
        addFrames(state, entry, frames, {first, 2}, [&](const Json& key, double* to) {
            const auto [x, y] = read(key);
            const bool isScale = number == BoneNumber::SCALE_X;
            to[0] = isScale ? setup[0] * x : setup[0] + x;
            to[1] = isScale ? setup[1] * y : setup[1] + y;
        });
}

void ArmatureFormatReader::readSlotTimelines(State& state, const Json& entry) {
    const int slot = find(_slots, text(entry, "name"));
    if (slot < 0)
        return;
    addDisplays(state, entry, member(entry, "displayFrame"), size_t(slot), "value");
    addColors(state, entry, member(entry, "colorFrame"), size_t(slot), "value");
    addDisplays(state, entry, member(entry, "frame"), size_t(slot), "displayIndex");
    addColors(state, entry, member(entry, "frame"), size_t(slot), "color");
}

void ArmatureFormatReader::addDisplays(
    State& state, const Json& entry, const Json& frames, size_t slot, const char* field) {
    addFrames(state, entry, frames, {_armature.numberOfSlot(slot) + SlotNumber::ATTACHMENT, 2, Frames::HELD},
        [&](const Json& key, double* to) {
            to[0] = attachmentOf(slot, number(key, field));
            to[1] = actionNumber(actionOf(key));
        });
}

/// A nested armature is told to play that state.
double ArmatureFormatReader::actionNumber(const std::string& state) {
    if (state.empty())
        return -1;
    const auto [known, isNew] = _actions.try_emplace(state, _armature.actions.size());
    if (isNew)
        _armature.actions.push_back(state);
    return double(known->second);
}

void ArmatureFormatReader::addColors(
    State& state, const Json& entry, const Json& frames, size_t slot, const char* field) {
    addFrames(state, entry, frames, {_armature.numberOfSlot(slot) + SlotNumber::RED, 4},
        [&](const Json& key, double* to) { readColor(member(key, field), to); });
}

void ArmatureFormatReader::addIk(State& state, const Json& entry, const char* mix, const char* bend) {
    const int constraint = find(_constraints, text(entry, "name"));
    if (constraint < 0)
        return;
    const size_t first = _armature.numberOfConstraint(size_t(constraint));
    const auto& frames = member(entry, "frame");
    addFrames(state, entry, frames, {first + ReachNumber::MIX, 1},
        [&](const Json& key, double* to) { *to = number(key, mix, 1); });
    addFrames(state, entry, frames, {first + ReachNumber::BEND, 1, Frames::HELD},
        [&](const Json& key, double* to) { *to = flag(key, bend, true) ? 1 : -1; });
}

void ArmatureFormatReader::addDeformation(State& state, const Json& entry) {
    const std::string name = text(entry, "slot") + '\n' + text(entry, "name");
    for (size_t i = 0; i < _deformed.size(); ++i) {
        const auto& mesh = _deformed[i];
        if (mesh.keys != name)
            continue;
        const auto& frames = member(entry, "frame");
        DeformTimeline timeline{mesh.slot, int(i), readFrames(state, entry, frames, {}, nullptr), {}};
        for (const auto& key : frames)
            timeline.shifts.push_back(readShift(mesh, key));
        if (timeline.keys.isEmpty())
            continue;
        if (timeline.keys.count() > timeline.shifts.size()) // It goes back to the beginning.
            timeline.shifts.push_back(timeline.shifts.front());
        state.deforms.push_back(std::move(timeline));
    }
}

DeformTimeline::Shift ArmatureFormatReader::readShift(const Deformed& mesh, const Json& key) {
    DeformTimeline::Shift shift;
    const auto offset = size_t(std::clamp(number(key, "offset"), 0.0, double(mesh.pullEnds.size() * 2)));
    auto list = numbers(member(key, "vertices"));
    if (offset % 2 == 1)
        list.insert(list.begin(), 0);
    list.resize((list.size() + 1) / 2 * 2);
    const size_t firstVertex = offset / 2;
    size_t pull = firstVertex == 0 ? 0 : mesh.pullEnds[firstVertex - 1];
    shift.first = pull * 2;
    for (size_t i = 0; i < list.size() && firstVertex + i / 2 < mesh.pullEnds.size(); i += 2)
        for (; pull < mesh.pullEnds[firstVertex + i / 2]; ++pull) {
            const auto& way = mesh.ways[pull];
            shift.numbers.push_back(float(way.a * list[i] + way.c * list[i + 1]));
            shift.numbers.push_back(float(way.b * list[i] + way.d * list[i + 1]));
        }
    makeRoom(shift.numbers.size());
    return shift;
}

void ArmatureFormatReader::readDrawOrder(State& state, const Json& frames) {
    double frame = 0;
    for (const auto& key : frames) {
        const auto list = numbers(member(key, "zOrder"));
        std::vector<SlotShift> shifts;
        for (size_t i = 0; i + 1 < list.size(); i += 2)
            shifts.push_back({int(std::clamp(list[i], -1.0, double(_armature.slots.size()))), list[i + 1]});
        addDrawOrder(state, frame * _secondsPerFrame, shifts);
        frame += std::max(0.0, number(key, "duration", 1));
    }
}

/// The latest files may hold some of a state's timelines in one list.
void ArmatureFormatReader::readNumberedTimeline(State& state, const Json& entry) {
    const auto& frames = member(entry, "frame");
    const int bone = find(_bones, text(entry, "name")), slot = find(_slots, text(entry, "name"));
    const auto addBone = [&](size_t numbers, double missing) {
        if (bone >= 0)
            addBoneFrames(state, entry, frames, size_t(bone), numbers, [missing](const Json& key) {
                return Point{number(key, "x", missing), number(key, "y", missing)};
            });
    };
    const double type = number(entry, "type");
    if (type == 11)
        addBone(BoneNumber::X, 0);
    else if (type == 12)
        addBone(BoneNumber::ROTATION, 0);
    else if (type == 13)
        addBone(BoneNumber::SCALE_X, 1);
    else if (type == 20 && slot >= 0)
        addDisplays(state, entry, frames, size_t(slot), "value");
    else if (type == 21 && slot >= 0)
        addColors(state, entry, frames, size_t(slot), "value");
    else if (type == 22)
        addDeformation(state, entry);
    else if (type == 24 && slot >= 0)
        addFrames(state, entry, frames, {_armature.numberOfSlot(size_t(slot)) + SlotNumber::ALPHA, 1},
            [](const Json& key, double* to) { *to = number(key, "value", 100) * PER_CENT; });
    else if (type == 30)
        addIk(state, entry, "y", "x");
}

// --- Frames ---

void ArmatureFormatReader::addFrames(
    State& state, const Json& entry, const Json& frames, const Frames& what, const ReadNumbers& read) {
    addKeys(state, what.firstNumber, readFrames(state, entry, frames, what, read));
}

Keys ArmatureFormatReader::readFrames(
    const State& state, const Json& entry, const Json& frames, const Frames& what, const ReadNumbers& read) const {
    Keys keys(what.width);
    std::vector<double> numbers(what.width), first, turned;
    double clockwise = 0;
    double frame = 0;
    const auto add = [&](double time, Easing easing) {
        // Angles go on from where the last key left them.
        if (what.kind == Frames::TURNED && !turned.empty())
            for (size_t i = 0; i < what.width; ++i)
                numbers[i] = turned[i] + turnBetween(turned[i], numbers[i], i == 0 ? clockwise : 0);
        turned = numbers;
        keys.add(time, numbers.data(), std::move(easing));
    };
    bool isEased = false;
    for (const auto& key : frames) {
        if (read)
            read(key, numbers.data());
        if (first.empty())
            first = numbers;
        auto easing = what.kind == Frames::HELD ? Easing{Easing::Kind::HOLD} : readEasing(key);
        isEased = easing.kind != Easing::Kind::HOLD;
        add(frame * _secondsPerFrame, std::move(easing));
        clockwise = number(key, "clockwise", number(key, "tweenRotate"));
        frame += std::max(0.0, number(key, "duration", 1));
    }
    if (isEased && state.passes != 1 && keys.count() > 1 && keys.time(keys.count() - 1) < state.duration) {
        numbers = first; // The state begins anew: the last key leads to the first.
        add(state.duration, {});
    }
    keys.setClock(number(entry, "scale", 1), number(entry, "offset") * state.duration, state.duration);
    return keys;
}

} // namespace skeleton
