#include "skeleton/BoneFormatReader.h"

#include "platform/Error.h"
#include "platform/formats/NumberText.h"
#include "skeleton/Angle.h"

#include <charconv>
#include <cmath>
#include <numbers>

namespace skeleton {

using display::Point;

namespace {

const std::string DEFAULT_SKIN = "default";

/// "rrggbbaa" or "rrggbb", as shares from 0 to 1. What is no colour is white.
std::array<double, 4> readColor(const std::string& text) {
    std::array<double, 4> color{1, 1, 1, 1};
    for (size_t i = 0; i < color.size() && i * 2 + 2 <= text.size(); ++i) {
        unsigned byte = 255;
        std::from_chars(text.data() + i * 2, text.data() + i * 2 + 2, byte, 16);
        color[i] = byte / 255.0;
    }
    return color;
}

Inheritance readInheritance(const Json& bone) {
    static const std::map<std::string, Inheritance, std::less<>> names{
        {"onlyTranslation", Inheritance::NOTHING},
        {"noRotationOrReflection", Inheritance::UNMIRRORED_SCALE},
        {"noScale", Inheritance::DIRECTION},
        {"noScaleOrReflection", Inheritance::UNMIRRORED_DIRECTION},
    };
    for (const char* field : {"transform", "inherit"})
        if (const auto known = names.find(text(bone, field)); known != names.end())
            return known->second;
    const bool hasRotation = flag(bone, "inheritRotation", true), hasScale = flag(bone, "inheritScale", true);
    return hasRotation && hasScale ? Inheritance::ALL
           : hasRotation           ? Inheritance::DIRECTION
           : hasScale              ? Inheritance::UNMIRRORED_SCALE
                                   : Inheritance::NOTHING;
}

double sign(bool isNegative) {
    return isNegative ? -1 : 1;
}

/// Of a constraint, or of a key: what is missing is whole.
std::vector<double> mixOf(const Json& json) {
    const double move = number(json, "translateMix", number(json, "mixX", 1));
    const double scale = number(json, "scaleMix", number(json, "mixScaleX", 1));
    return {number(json, "rotateMix", number(json, "mixRotate", 1)), move, number(json, "mixY", move), scale,
        number(json, "mixScaleY", scale), number(json, "shearMix", number(json, "mixShearY", 1))};
}

/// Of any key of a state, however deep it stands.
double lastTime(const Json& json, int depth = 0) {
    constexpr int DEEPEST_KEY = 8;
    double last = std::max(0.0, number(json, "time"));
    if (json.is_structured() && depth < DEEPEST_KEY)
        for (const auto& inner : json)
            last = std::max(last, lastTime(inner, depth + 1));
    return last;
}

/// The name of a picture; of a sequence that of the one in the setup pose.
std::string regionName(const Json& attachment, const std::string& key) {
    std::string name = text(attachment, "path");
    if (name.empty())
        name = text(attachment, "name");
    if (name.empty())
        name = key;
    if (const auto& sequence = member(attachment, "sequence"); sequence.is_object()) {
        constexpr double MOST_DIGITS = 10;
        const auto shown = std::to_string(std::lround(number(sequence, "start", 1) + number(sequence, "setup")));
        const auto digits = size_t(std::clamp(number(sequence, "digits"), 0.0, MOST_DIGITS));
        name += std::string(digits - std::min(digits, shown.size()), '0') + shown;
    }
    return name;
}

} // namespace

Armature BoneFormatReader::read() {
    _armature.isUpward = true;
    readVersion();
    readBones();
    readSlots();
    readAttachments();
    readConstraints();
    for (const auto& [name, json] : group(_file, "animations").items())
        readState(name, json);
    return std::move(_armature);
}

void BoneFormatReader::readVersion() {
    for (const auto& value : group(_file, "skeleton")) {
        if (!value.is_string())
            continue;
        const auto& text = value.get_ref<const std::string&>();
        const size_t point = text.find_first_not_of("0123456789");
        if (point == 0 || point >= text.size() - 1 || text[point] != '.' || !std::isdigit(uint8_t(text[point + 1])))
            continue;
        const double version = platform::parseNumber(text);
        _isSince4 = version >= 4;
        if (version >= 4.3)
            complain("Version " + text + " is newer than what is known here");
    }
}

// --- Bones and slots ---

void BoneFormatReader::readBones() {
    for (const auto& json : group(_file, "bones")) {
        Bone bone{text(json, "name"), find(_bones, text(json, "parent")), number(json, "length")};
        if (bone.parent < 0 && !_armature.bones.empty()) {
            complain("The bone \"" + bone.name + "\" has no parent before it");
            bone.parent = 0;
        }
        std::array<double, BoneNumber::COUNT> setup{};
        setup[BoneNumber::X] = number(json, "x");
        setup[BoneNumber::Y] = number(json, "y");
        setup[BoneNumber::SCALE_X] = number(json, "scaleX", 1);
        setup[BoneNumber::SCALE_Y] = number(json, "scaleY", 1);
        setup[BoneNumber::ROTATION] = number(json, "rotation");
        setup[BoneNumber::SHEAR_X] = number(json, "shearX");
        setup[BoneNumber::SHEAR_Y] = number(json, "shearY");
        setup[BoneNumber::MIRROR_X] = sign(flag(json, "flipX"));
        setup[BoneNumber::MIRROR_Y] = sign(flag(json, "flipY"));
        setup[BoneNumber::INHERITANCE] = double(readInheritance(json));
        addBone(std::move(bone), setup);
    }
    if (_armature.bones.empty())
        throw platform::Error("The skeleton has no bones");
}

void BoneFormatReader::readSlots() {
    for (const auto& json : group(_file, "slots")) {
        Slot slot{text(json, "name")};
        const auto& blending = text(json, "blend");
        slot.blending = blending == "additive" || flag(json, "additive") ? Blending::ADD
                        : blending == "multiply"                         ? Blending::MULTIPLY
                        : blending == "screen"                           ? Blending::SCREEN
                                                                         : Blending::NORMAL;
        const auto color = readColor(text(json, "color"));
        const auto dark = has(json, "dark") ? readColor(text(json, "dark")) : std::array<double, 4>();
        std::array<double, SlotNumber::COUNT> setup{};
        std::copy(color.begin(), color.end(), &setup[SlotNumber::RED]);
        std::copy_n(dark.begin(), 3, &setup[SlotNumber::DARK_RED]);
        setup[SlotNumber::ATTACHMENT] = setup[SlotNumber::ACTION] = -1;
        addSlot(std::move(slot), text(json, "bone"), setup);
    }
    finishSlots();
}

// --- Attachments ---

const Json& BoneFormatReader::attachmentsOf(const std::string& skin) const {
    const auto& skins = member(_file, "skins");
    if (skins.is_object())
        return member(skins, skin);
    for (const auto& json : skins)
        if (text(json, "name") == skin)
            return member(json, "attachments");
    return member(skins, skin); // There is none.
}

void BoneFormatReader::readAttachments() {
    for (const auto& [slotName, attachments] : attachmentsOf(DEFAULT_SKIN).items()) {
        const int slot = find(_slots, slotName);
        if (slot >= 0 && attachments.is_object())
            for (const auto& [key, json] : attachments.items())
                readAttachment(size_t(slot), key, json);
    }
    size_t slot = 0;
    for (const auto& json : group(_file, "slots")) {
        if (const auto shown = _attachments.find({slot, text(json, "attachment")}); shown != _attachments.end())
            _armature.setup[_armature.numberOfSlot(slot) + SlotNumber::ATTACHMENT] = double(shown->second);
        ++slot;
    }
}

void BoneFormatReader::readAttachment(size_t slot, const std::string& key, const Json& json) {
    const auto& type = text(json, "type");
    Attachment attachment;
    attachment.slot = slot;
    attachment.name = regionName(json, key);
    const auto color = readColor(text(json, "color"));
    std::copy(color.begin(), color.end(), attachment.color.begin());
    bool isGood = false;
    if (type.empty() || type == "region") {
        isGood = readRegion(attachment, slot, json);
    } else if (type.ends_with("mesh")) {
        isGood = readMesh(attachment, slot, key, json);
    } else if (type == "clipping") {
        attachment.kind = Attachment::Kind::CLIP;
        const int end = find(_slots, text(json, "end"));
        attachment.lastClippedSlot = end < 0 ? _armature.slots.size() : size_t(end);
        isGood = readVertices(attachment, slot, json, size_t(std::max(0.0, number(json, "vertexCount"))));
    }
    if (!isGood)
        return;
    _attachments.emplace(std::pair(slot, key), _armature.attachments.size());
    _armature.attachments.push_back(std::move(attachment));
}

bool BoneFormatReader::readRegion(Attachment& attachment, size_t slot, const Json& json) {
    const auto* region = findRegion(attachment.name);
    if (!region)
        return false;
    const double width = number(json, "width", region->fullWidth), height = number(json, "height", region->fullHeight);
    const double scaleX = number(json, "scaleX", 1), scaleY = number(json, "scaleY", 1);
    const double turn = number(json, "rotation") * std::numbers::pi / 180;
    const display::Matrix place{std::cos(turn) * scaleX, std::sin(turn) * scaleX, -std::sin(turn) * scaleY,
        std::cos(turn) * scaleY, number(json, "x"), number(json, "y")};
    for (const Point corner : {Point{0, 0}, Point{1, 0}, Point{0, 1}, Point{1, 1}}) {
        const double x = corner.x * region->width, y = corner.y * region->height;
        addVertex(attachment, _armature.slots[slot].bone,
            place.apply({((region->cutLeft + x) / region->fullWidth - 0.5) * width,
                (0.5 - (region->cutTop + y) / region->fullHeight) * height}));
        addUv(attachment, *region, x, y);
    }
    attachment.corners = {0, 1, 2, 3};
    attachment.triangleCount = 2;
    return true;
}

bool BoneFormatReader::readMesh(Attachment& attachment, size_t slot, const std::string& key, const Json& json) {
    const auto* region = findRegion(attachment.name);
    if (!region)
        return false;
    const auto& slotName = _armature.slots[slot].name;
    std::string deformation = DEFAULT_SKIN + '\n' + slotName + '\n' + key;
    const Json* mesh = &json;
    if (const auto& parent = text(json, "parent"); !parent.empty()) {
        const auto& skin = has(json, "skin") ? text(json, "skin") : DEFAULT_SKIN;
        mesh = &member(member(attachmentsOf(skin), slotName), parent);
        if (flag(json, "deform", true) && flag(json, "timelines", true))
            deformation = skin + '\n' + slotName + '\n' + parent;
    }
    const auto uvs = numbers(member(*mesh, "uvs"));
    if (uvs.size() < 2 || !readVertices(attachment, slot, *mesh, uvs.size() / 2) ||
        !addTriangles(attachment, member(*mesh, "triangles"))) {
        complain("The mesh \"" + key + "\" of the slot \"" + slotName + "\" is damaged");
        return false;
    }
    for (size_t i = 0; i + 1 < uvs.size(); i += 2)
        addUv(attachment, *region, uvs[i] * region->fullWidth - region->cutLeft,
            uvs[i + 1] * region->fullHeight - region->cutTop);
    const auto [known, isNew] = _deformations.try_emplace(deformation, int(_deformed.size()));
    if (isNew)
        _deformed.push_back(_armature.attachments.size());
    attachment.deformation = known->second;
    return true;
}

/// Plain ones are x, y in the slot's bone; of others each names its bones.
bool BoneFormatReader::readVertices(Attachment& attachment, size_t slot, const Json& json, size_t count) {
    const auto list = numbers(member(json, "vertices"));
    if (list.size() == count * 2) {
        for (size_t i = 0; i < list.size(); i += 2)
            addVertex(attachment, _armature.slots[slot].bone, {list[i], list[i + 1]});
        return count > 0;
    }
    size_t next = 0;
    for (size_t vertex = 0; vertex < count; ++vertex) {
        if (next >= list.size() || list[next] < 0 || list[next] * 4 > double(list.size() - next - 1))
            return false;
        for (auto left = size_t(list[next++]); left > 0; --left, next += 4) {
            const double bone = list[next], weight = list[next + 3];
            if (bone < 0 || bone >= double(_armature.bones.size()))
                return false;
            attachment.pulls.push_back(
                {float(list[next + 1] * weight), float(list[next + 2] * weight), float(weight), uint32_t(bone)});
        }
        attachment.pullEnds.push_back(uint32_t(attachment.pulls.size()));
    }
    makeRoom(attachment.pulls.size() + count);
    return count > 0;
}

// --- Constraints ---

void BoneFormatReader::readConstraints() {
    struct Entry {
        const Json* json;
        bool isIk;
    };
    std::vector<Entry> entries;
    for (const auto& json : group(_file, "ik"))
        entries.push_back({&json, true});
    for (const auto& json : group(_file, "transform"))
        entries.push_back({&json, false});
    std::stable_sort(entries.begin(), entries.end(),
        [](const Entry& a, const Entry& b) { return number(*a.json, "order") < number(*b.json, "order"); });
    for (const auto& [json, isIk] : entries)
        if (!flag(*json, "skin"))
            isIk ? readIk(*json) : readTransform(*json);
    for (const char* unknown : {"path", "physics"})
        if (!member(_file, unknown).empty())
            complain("Constraints of the kind \"" + std::string(unknown) + "\" are left out");
}

void BoneFormatReader::readIk(const Json& json) {
    Constraint constraint;
    constraint.isUniform = flag(json, "uniform");
    addNamedConstraint(json, std::move(constraint),
        {number(json, "mix", 1), number(json, "softness"), sign(!flag(json, "bendPositive", true)),
            double(flag(json, "compress")), double(flag(json, "stretch"))});
}

void BoneFormatReader::readTransform(const Json& json) {
    Constraint constraint{Constraint::Kind::COPY};
    constraint.isLocal = flag(json, "local");
    constraint.isRelative = flag(json, "relative");
    auto& offsets = constraint.offsets;
    offsets[BoneNumber::ROTATION] = number(json, "rotation");
    offsets[BoneNumber::X] = number(json, "x");
    offsets[BoneNumber::Y] = number(json, "y");
    offsets[BoneNumber::SCALE_X] = number(json, "scaleX");
    offsets[BoneNumber::SCALE_Y] = number(json, "scaleY");
    offsets[BoneNumber::SHEAR_Y] = number(json, "shearY");
    addNamedConstraint(json, std::move(constraint), mixOf(json));
}

void BoneFormatReader::addNamedConstraint(const Json& json, Constraint constraint, const std::vector<double>& setup) {
    const bool isIk = constraint.kind == Constraint::Kind::REACH;
    const auto& name = text(json, "name");
    const int target = find(_bones, text(json, "target"));
    bool isGood = target >= 0;
    for (const auto& bone : group(json, "bones")) {
        const int number = bone.is_string() ? find(_bones, bone.get_ref<const std::string&>()) : -1;
        isGood &= number >= 0;
        constraint.bones.push_back(size_t(std::max(0, number)));
    }
    const auto& bones = constraint.bones;
    isGood &= !bones.empty();
    if (isIk)
        isGood &= bones.size() == 1 || (bones.size() == 2 && _armature.bones[bones[1]].parent == int(bones[0]));
    if (!isGood) {
        complain("The constraint \"" + name + "\" lacks its bones");
        return;
    }
    constraint.target = size_t(target);
    (isIk ? _ikConstraints : _transformConstraints).emplace(name, _armature.constraints.size());
    addConstraint(setup, std::move(constraint));
}

// --- States ---

void BoneFormatReader::readState(const std::string& name, const Json& json) {
    State state{name, lastTime(json)};
    for (const auto& [bone, timelines] : group(json, "bones").items())
        if (const int number = find(_bones, bone); number >= 0)
            readBoneTimelines(state, size_t(number), timelines);
    for (const auto& [slot, timelines] : group(json, "slots").items())
        if (const int number = find(_slots, slot); number >= 0)
            readSlotTimelines(state, size_t(number), timelines);
    readConstraintTimelines(state, json);
    for (const char* field : {"deform", "ffd", "attachments"})
        readDeforms(state, member(json, field));
    for (const char* field : {"drawOrder", "draworder"})
        readDrawOrder(state, member(json, field));
    for (const auto& key : group(json, "events"))
        state.events.push_back({std::max(0.0, number(key, "time")), text(key, "name")});
    std::stable_sort(
        state.events.begin(), state.events.end(), [](const auto& a, const auto& b) { return a.time < b.time; });
    _armature.states.push_back(std::move(state));
}

void BoneFormatReader::readBoneTimelines(State& state, size_t bone, const Json& json) {
    const size_t first = _armature.numberOfBone(bone);
    const auto added = [&](const char* name, size_t number) {
        return Field{name, 0, {1, _armature.setup[first + number]}};
    };
    const auto multiplied = [&](const char* name, size_t number) {
        return Field{name, 1, {_armature.setup[first + number], 0}};
    };
    const auto add = [&](const char* timeline, size_t number, const std::vector<Field>& fields) {
        addTimeline(state, member(json, timeline), first + number, fields);
    };
    Field angle = added(_isSince4 ? "value" : "angle", BoneNumber::ROTATION);
    angle.scale.isAngle = !_isSince4;
    add("rotate", BoneNumber::ROTATION, {angle});
    add("translate", BoneNumber::X, {added("x", BoneNumber::X), added("y", BoneNumber::Y)});
    add("translatex", BoneNumber::X, {added("value", BoneNumber::X)});
    add("translatey", BoneNumber::Y, {added("value", BoneNumber::Y)});
    add("scale", BoneNumber::SCALE_X, {multiplied("x", BoneNumber::SCALE_X), multiplied("y", BoneNumber::SCALE_Y)});
    add("scalex", BoneNumber::SCALE_X, {multiplied("value", BoneNumber::SCALE_X)});
    add("scaley", BoneNumber::SCALE_Y, {multiplied("value", BoneNumber::SCALE_Y)});
    add("shear", BoneNumber::SHEAR_X, {added("x", BoneNumber::SHEAR_X), added("y", BoneNumber::SHEAR_Y)});
    add("shearx", BoneNumber::SHEAR_X, {added("value", BoneNumber::SHEAR_X)});
    add("sheary", BoneNumber::SHEAR_Y, {added("value", BoneNumber::SHEAR_Y)});

    const auto hold = [&](const char* timeline, size_t number, const auto& read) {
        addHeldTimeline(state, member(json, timeline), first + number, 1, read);
    };
    hold("flipX", BoneNumber::MIRROR_X, [](const Json& key, double* to) { *to = sign(flag(key, "x")); });
    hold("flipY", BoneNumber::MIRROR_Y, [](const Json& key, double* to) { *to = sign(flag(key, "y")); });
    hold("inherit", BoneNumber::INHERITANCE, [](const Json& key, double* to) { *to = double(readInheritance(key)); });
}

void BoneFormatReader::readSlotTimelines(State& state, size_t slot, const Json& json) {
    const size_t first = _armature.numberOfSlot(slot);
    addHeldTimeline(
        state, member(json, "attachment"), first + SlotNumber::ATTACHMENT, 1, [&](const Json& key, double* to) {
            const auto shown = _attachments.find({slot, text(key, "name")});
            *to = shown == _attachments.end() ? -1 : double(shown->second);
        });
    const auto addColor = [&](const char* timeline, size_t number, const char* field, size_t width,
                              size_t firstCurve = 0) {
        addColorTimeline(state, member(json, timeline), first + number, field, width, firstCurve);
    };
    addColor("color", SlotNumber::RED, "color", 4);
    addColor("rgba", SlotNumber::RED, "color", 4);
    addColor("rgb", SlotNumber::RED, "color", 3);
    for (const char* twoColors : {"twoColor", "rgba2"}) {
        addColor(twoColors, SlotNumber::RED, "light", 4);
        addColor(twoColors, SlotNumber::DARK_RED, "dark", 3, 4);
    }
    addColor("rgb2", SlotNumber::RED, "light", 3);
    addColor("rgb2", SlotNumber::DARK_RED, "dark", 3, 3);
    addTimeline(state, member(json, "alpha"), first + SlotNumber::ALPHA, {{"value"}});
}

void BoneFormatReader::readConstraintTimelines(State& state, const Json& json) {
    for (const auto& [name, keys] : group(json, "ik").items()) {
        const int constraint = find(_ikConstraints, name);
        if (constraint < 0)
            continue;
        const size_t first = _armature.numberOfConstraint(size_t(constraint));
        addTimeline(state, keys, first + ReachNumber::MIX, {{"mix", 1}, {"softness"}});
        addHeldTimeline(state, keys, first + ReachNumber::BEND, 3, [](const Json& key, double* to) {
            to[0] = sign(!flag(key, "bendPositive", true));
            to[1] = flag(key, "compress");
            to[2] = flag(key, "stretch");
        });
    }
    for (const auto& [name, keys] : group(json, "transform").items())
        if (const int constraint = find(_transformConstraints, name); constraint >= 0)
            addKeys(state, _armature.numberOfConstraint(size_t(constraint)),
                readKeys(keys, std::vector<Scale>(CopyNumber::COUNT), [](const Json& key, double* to) {
                    const auto mix = mixOf(key);
                    std::copy(mix.begin(), mix.end(), to);
                }));
}

void BoneFormatReader::readDeforms(State& state, const Json& skins) {
    for (const auto& [skin, slots] : skins.items())
        for (const auto& [slotName, attachments] : slots.items()) {
            const int slot = find(_slots, slotName);
            for (const auto& [key, timelines] : attachments.items()) {
                const auto known = _deformations.find(skin + '\n' + slotName + '\n' + key);
                if (slot >= 0 && known != _deformations.end())
                    readDeform(state, size_t(slot), known->second,
                        timelines.is_array() ? timelines : member(timelines, "deform"));
            }
        }
}

void BoneFormatReader::readDeform(State& state, size_t slot, int deformation, const Json& list) {
    const auto& pulls = _armature.attachments[_deformed[size_t(deformation)]].pulls;
    DeformTimeline timeline{slot, deformation, readKeys(list, {}, [](const Json&, double*) {}), {}};
    for (const auto& key : list) {
        DeformTimeline::Shift shift;
        const double first = number(key, "offset");
        if (first >= 0 && first < double(pulls.size() * 2))
            shift.first = size_t(first);
        for (const double value : numbers(member(key, "vertices"))) {
            const size_t pull = (shift.first + shift.numbers.size()) / 2;
            if (pull < pulls.size())
                shift.numbers.push_back(float(value * pulls[pull].weight));
        }
        timeline.shifts.push_back(std::move(shift));
    }
    if (!timeline.keys.isEmpty())
        state.deforms.push_back(std::move(timeline));
}

void BoneFormatReader::readDrawOrder(State& state, const Json& list) {
    for (const auto& key : list) {
        std::vector<SlotShift> shifts;
        for (const auto& entry : group(key, "offsets"))
            shifts.push_back({find(_slots, text(entry, "slot")), number(entry, "offset")});
        addDrawOrder(state, number(key, "time"), shifts);
    }
}

// --- Keys ---

void BoneFormatReader::addTimeline(
    State& state, const Json& keys, size_t firstNumber, const std::vector<Field>& fields) {
    std::vector<Scale> scales;
    for (const auto& field : fields)
        scales.push_back(field.scale);
    addKeys(state, firstNumber, readKeys(keys, scales, [&](const Json& key, double* to) {
        for (const auto& field : fields)
            *to++ = number(key, field.name, field.missing);
    }));
}

void BoneFormatReader::addHeldTimeline(
    State& state, const Json& list, size_t firstNumber, size_t width, const ReadNumbers& read) {
    Keys keys(width);
    std::vector<double> numbers(width);
    for (const auto& key : list) {
        read(key, numbers.data());
        keys.add(number(key, "time"), numbers.data(), {Easing::Kind::HOLD});
    }
    addKeys(state, firstNumber, std::move(keys));
}

void BoneFormatReader::addColorTimeline(
    State& state, const Json& keys, size_t firstNumber, const char* field, size_t width, size_t firstCurve) {
    addKeys(state, firstNumber,
        readKeys(
            keys, std::vector<Scale>(width),
            [&](const Json& key, double* to) { std::copy_n(readColor(text(key, field)).begin(), width, to); },
            firstCurve));
}

Keys BoneFormatReader::readKeys(
    const Json& list, const std::vector<Scale>& scales, const ReadNumbers& read, size_t firstCurve) const {
    const size_t width = scales.size();
    Keys keys(width);
    if (!list.is_array())
        return keys;
    std::vector<double> all(list.size() * width);
    for (size_t i = 0; i < list.size(); ++i) {
        double* own = all.data() + i * width;
        read(list[i], own);
        const double* last = i > 0 ? own - width : own;
        for (size_t n = 0; n < width; ++n) {
            own[n] = own[n] * scales[n].factor + scales[n].offset;
            if (scales[n].isAngle)
                own[n] = last[n] + wrapped(own[n] - last[n]);
        }
    }
    for (size_t i = 0; i < list.size(); ++i) {
        const double* own = all.data() + i * width;
        keys.add(number(list[i], "time"), own,
            i + 1 < list.size() ? readEasing(list[i], list[i + 1], own, scales, firstCurve) : Easing());
    }
    return keys;
}

Easing BoneFormatReader::readEasing(const Json& key, const Json& nextKey, const double* numbers,
    const std::vector<Scale>& scales, size_t firstCurve) const {
    const auto& curve = member(key, "curve");
    if (curve == "stepped")
        return {Easing::Kind::HOLD};
    if (curve.is_number())
        return {Easing::Kind::CURVE, 1,
            {Curve({0, 0}, {number(key, "curve"), number(key, "c2")}, {number(key, "c3", 1), number(key, "c4", 1)},
                {1, 1})}};
    if (!curve.is_array())
        return {};
    auto points = ArmatureReader::numbers(curve);
    if (!_isSince4) {
        points.resize(4, 1);
        return {Easing::Kind::CURVE, 1, {Curve({0, 0}, {points[0], points[1]}, {points[2], points[3]}, {1, 1})}};
    }

    const double start = number(key, "time");
    const double duration = number(nextKey, "time") - start;
    const auto share = [&](double time) { return duration > 0 ? (time - start) / duration : 0; };
    if (points.size() < (firstCurve + std::max<size_t>(1, scales.size())) * 4)
        return {};
    const double* point = points.data() + firstCurve * 4;
    if (scales.empty())
        return {
            Easing::Kind::CURVE, 1, {Curve({0, 0}, {share(point[0]), point[1]}, {share(point[2]), point[3]}, {1, 1})}};
    Easing easing{Easing::Kind::CURVE_OF_EACH_NUMBER};
    for (size_t n = 0; n < scales.size(); ++n, point += 4) {
        const auto value = [&](double number) { return number * scales[n].factor + scales[n].offset; };
        easing.curves.push_back(Curve({0, numbers[n]}, {share(point[0]), value(point[1])},
            {share(point[2]), value(point[3])}, {1, numbers[n + scales.size()]}));
    }
    return easing;
}

} // namespace skeleton
