#pragma once

#include "skeleton/Armature.h"
#include "skeleton/Atlas.h"
#include "skeleton/JsonFields.h"

#include <unordered_map>

namespace skeleton {

/// What the readers of both formats have in common: pictures and meshes on the page, and what is wrong with the file.
class ArmatureReader {
public:
    /// Of the file's pictures, and of its whole text.
    struct Source {
        const Atlas& atlas;
        int pageWidth;
        int pageHeight;
        std::vector<std::string>& complaints;
    };

protected:
    using Names = std::unordered_map<std::string, size_t>;

    explicit ArmatureReader(const Source& source) : _source(source) {}

    /// The reader goes on without something: tell whoever made the file.
    void complain(const std::string& text);
    /// Before anything is stored that may be much larger than its text. Throws when it is too much.
    void makeRoom(size_t count);

    void addBone(Bone bone, const std::array<double, BoneNumber::COUNT>& setup);
    void addSlot(Slot slot, const std::string& bone, const std::array<double, SlotNumber::COUNT>& setup);
    /// After the last of them. Throws when there is too much of anything.
    void finishSlots();
    void addConstraint(const std::vector<double>& setup, Constraint constraint);

    /// Null, with a complaint, when the page has no such picture.
    const Atlas::Region* findRegion(const std::string& name);
    void addUv(Attachment& attachment, const Atlas::Region& region, double x, double y) const;
    /// False when they name vertices that there are not.
    static bool addTriangles(Attachment& attachment, const Json& triangles);
    void addVertex(Attachment& attachment, size_t bone, display::Point point);

    static void addKeys(State& state, size_t firstNumber, Keys keys);
    /// How far a slot moves from its place in the setup.
    struct SlotShift {
        int slot;
        double places;
    };
    /// The others keep their order.
    void addDrawOrder(State& state, double time, const std::vector<SlotShift>& shifts);
    void addDrawOrder(State& state, double time, std::vector<uint16_t> order);

    static int find(const Names& names, const std::string& name);
    static std::vector<double> numbers(const Json& list);

    Armature _armature;
    Names _bones;
    Names _slots;

private:
    const Source& _source;
    size_t _room = 4'000'000;
};

} // namespace skeleton
