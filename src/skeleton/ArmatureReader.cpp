/*
 * Builds up one armature for the readers derived from it. Setup numbers of bones, slots and
 * constraints are appended to one flat array, so the order of calls fixes where they lie: bones go
 * in before the slots that look them up by name, and constraints at the end. Meshes grow the same
 * way, vertices before the triangles that index them. Small faults become complaints and reading
 * goes on, while an exhausted budget or too many slots throws.
 */
#include "skeleton/ArmatureReader.h"

#include "platform/Error.h"

#include <limits>
#include <numeric>

namespace skeleton {

void ArmatureReader::complain(const std::string& text) {
    constexpr size_t MOST_COMPLAINTS = 20;
    auto& all = _source.complaints;
    if (all.size() < MOST_COMPLAINTS && std::find(all.begin(), all.end(), text) == all.end())
        all.push_back(text);
}

// One budget is shared by the vertices and the draw orders of the whole armature. Comparing before
// subtracting keeps the unsigned remainder from wrapping round.
void ArmatureReader::makeRoom(size_t count) {
    if (count > _room)
        throw platform::Error("The skeleton is too large");
    _room -= count;
}

void ArmatureReader::addBone(Bone bone, const std::array<double, BoneNumber::COUNT>& setup) {
    _armature.setup.insert(_armature.setup.end(), setup.begin(), setup.end());
    // The number is the size before the bone is added. Of two bones with one name, emplace keeps
    // the first in the lookup, though both are stored.
    _bones.emplace(bone.name, _armature.bones.size());
    _armature.bones.push_back(std::move(bone));
}

void ArmatureReader::addSlot(Slot slot, const std::string& bone, const std::array<double, SlotNumber::COUNT>& setup) {
    const int number = find(_bones, bone);
    if (number < 0)
        complain("The slot \"" + slot.name + "\" has no bone");
    // A slot whose bone is unknown hangs on bone 0 after the complaint.
    slot.bone = size_t(std::max(0, number));
    _armature.setup.insert(_armature.setup.end(), setup.begin(), setup.end());
    _slots.emplace(slot.name, _armature.slots.size());
    _armature.slots.push_back(std::move(slot));
}

void ArmatureReader::finishSlots() {
    // Draw orders hold slot numbers in 16 bits and use the largest value, 65535, as the mark of a
    // free place, so no slot may have that number.
    if (_armature.slots.size() >= std::numeric_limits<uint16_t>::max())
        throw platform::Error("The skeleton has too many slots");
    _armature.setupOrder.resize(_armature.slots.size());
    std::iota(_armature.setupOrder.begin(), _armature.setupOrder.end(), 0);
}

void ArmatureReader::addConstraint(const std::vector<double>& setup, Constraint constraint) {
    _armature.setup.insert(_armature.setup.end(), setup.begin(), setup.end());
    // Pads the setup with zeros up to where the next constraint would begin, however few numbers
    // were given. The one is added because this constraint is not in the list yet.
    _armature.setup.resize(_armature.numberOfConstraint(_armature.constraints.size() + 1));
    _armature.constraints.push_back(std::move(constraint));
}

const Atlas::Region* ArmatureReader::findRegion(const std::string& name) {
    const auto* region = _source.atlas.find(name);
    if (!region)
        complain("There is no picture \"" + name + "\"");
    return region;
}

/// A point of the stored part of a picture, in pixels from its upper left corner.
void ArmatureReader::addUv(Attachment& attachment, const Atlas::Region& region, double x, double y) const {
    const auto point = region.onPage(x, y);
    attachment.uvs.push_back(float(point.x / std::max(1, _source.pageWidth)));
    attachment.uvs.push_back(float(point.y / std::max(1, _source.pageHeight)));
}

void ArmatureReader::addVertex(Attachment& attachment, size_t bone, display::Point point) {
    makeRoom(1);
    attachment.pulls.push_back({float(point.x), float(point.y), 1, uint32_t(bone)});
    // Holds the running total of pulls, not the count of this vertex: three vertices added here to
    // an empty mesh give 1, 2, 3.
    attachment.pullEnds.push_back(uint32_t(attachment.pulls.size()));
}

// All indices are checked before the attachment is changed, so a false result leaves it as it was.
// Indices left over after the last full triangle are dropped, and a list that is no array gives no
// triangles but still succeeds.
bool ArmatureReader::addTriangles(Attachment& attachment, const Json& list) {
    const size_t vertexCount = attachment.pullEnds.size();
    std::vector<uint16_t> triangles;
    for (const double index : numbers(list)) {
        if (index < 0 || index >= double(vertexCount) || index > std::numeric_limits<uint16_t>::max())
            return false;
        triangles.push_back(uint16_t(index));
    }
    const size_t count = triangles.size() / 3;
    attachment.triangleCount = int(count);
    const auto isIn = [&](size_t triangle, uint16_t vertex) {
        const auto* first = &triangles[triangle * 3];
        return std::find(first, first + 3, vertex) != first + 3;
    };
    for (size_t i = 0; i < count; ++i) {
        const auto* own = &triangles[i * 3];
        // A triangle left alone repeats its last corner, which makes the quad's second triangle
        // flat.
        std::array corners{own[0], own[1], own[2], own[2]};
        // Neighbours become one quad: its triangles are 0 1 2 and 1 3 2.
        if (i + 1 < count) {
            const auto isOwn = [&](uint16_t vertex) { return !isIn(i + 1, vertex); };
            const auto* tip = std::find_if(own, own + 3, isOwn);
            const auto* otherTip = std::find_if(own + 3, own + 6, [&](uint16_t vertex) { return !isIn(i, vertex); });
            // Two triangles join when exactly one corner of the first is missing from the second,
            // and the second has a corner of its own. With 5 6 7 and 6 5 8 the tips are 7 and 8,
            // and the corners become 7 5 6 8: triangles 7 5 6 and 5 8 6. The second is then
            // skipped, but triangleCount still counts both.
            if (std::count_if(own, own + 3, isOwn) == 1 && otherTip != own + 6) {
                const auto place = tip - own;
                corners = {*tip, own[(place + 1) % 3], own[(place + 2) % 3], *otherTip};
                ++i;
            }
        }
        attachment.corners.insert(attachment.corners.end(), corners.begin(), corners.end());
    }
    return true;
}

void ArmatureReader::addKeys(State& state, size_t firstNumber, Keys keys) {
    if (!keys.isEmpty())
        state.timelines.push_back({firstNumber, std::move(keys)});
}

void ArmatureReader::addDrawOrder(State& state, double time, const std::vector<SlotShift>& shifts) {
    const size_t count = _armature.slots.size();
    constexpr auto FREE = std::numeric_limits<uint16_t>::max();
    std::vector<uint16_t> order(count, FREE);
    std::vector<bool> isPlaced(count);
    for (const auto& [slot, places] : shifts) {
        // Shifts count from the setup place, which equals the slot's number. A refused shift
        // leaves its slot among those that fill the gaps below.
        const double place = slot + places;
        if (slot < 0 || size_t(slot) >= count || isPlaced[size_t(slot)] || place < 0 || place >= double(count) ||
            order[size_t(place)] != FREE) {
            complain("The draw order of the state \"" + state.name + "\" is damaged");
            continue;
        }
        order[size_t(place)] = uint16_t(slot);
        isPlaced[size_t(slot)] = true;
    }
    uint16_t next = 0;
    for (auto& slot : order) {
        if (slot != FREE)
            continue;
        // Cannot run past the end, since an accepted shift takes one slot and one place, leaving
        // equally many of both. With four slots and slot 0 shifted by 2, the order becomes 1 2 0
        // 3.
        while (isPlaced[next])
            ++next;
        slot = next++;
    }
    addDrawOrder(state, time, std::move(order));
}

void ArmatureReader::addDrawOrder(State& state, double time, std::vector<uint16_t> order) {
    makeRoom(order.size());
    // The key and its order share an index in two parallel lists, so they are added together. An
    // order cannot be blended, hence the hold.
    state.drawOrder.keys.add(time, nullptr, {Easing::Kind::HOLD});
    state.drawOrder.orders.push_back(std::move(order));
}

int ArmatureReader::find(const Names& names, const std::string& name) {
    const auto found = names.find(name);
    return found == names.end() ? -1 : int(found->second);
}

std::vector<double> ArmatureReader::numbers(const Json& list) {
    std::vector<double> all;
    if (list.is_array())
        for (const auto& value : list)
            all.push_back(toNumber(value));
    return all;
}

} // namespace skeleton
