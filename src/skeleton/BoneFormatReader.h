#pragma once

#include "skeleton/ArmatureReader.h"

#include <functional>
#include <map>

namespace skeleton {

/// Reads the bone format, versions 2.1 to 4.2: bones, slots, skins, and timelines in seconds; y points up. Where
/// versions differ, the names of the fields tell. Only for curves and angles the version counts.
class BoneFormatReader : public ArmatureReader {
public:
    /// The file stays with its owner.
    BoneFormatReader(const Source& source, const Json& file) : ArmatureReader(source), _file(file) {}
    /// Throws when there are no bones.
    Armature read();

private:
    /// How a number in a key becomes the one in the pose.
    struct Scale {
        double factor = 1;
        double offset = 0;
        bool isAngle = false; ///< Goes the short way round.
    };
    struct Field {
        const char* name;
        double missing = 0;
        Scale scale{};
    };
    using ReadNumbers = std::function<void(const Json& key, double* numbers)>;

    void readVersion();
    void readBones();
    void readSlots();

    const Json& attachmentsOf(const std::string& skin) const;
    void readAttachments();
    void readAttachment(size_t slot, const std::string& key, const Json& json);
    bool readRegion(Attachment& attachment, size_t slot, const Json& json);
    bool readMesh(Attachment& attachment, size_t slot, const std::string& key, const Json& json);
    bool readVertices(Attachment& attachment, size_t slot, const Json& json, size_t count);

    void readConstraints();
    void readIk(const Json& json);
    void readTransform(const Json& json);
    void addNamedConstraint(const Json& json, Constraint constraint, const std::vector<double>& setup);

    void readState(const std::string& name, const Json& json);
    void readBoneTimelines(State& state, size_t bone, const Json& json);
    void readSlotTimelines(State& state, size_t slot, const Json& json);
    void readConstraintTimelines(State& state, const Json& json);
    void readDeforms(State& state, const Json& skins);
    void readDeform(State& state, size_t slot, int deformation, const Json& list);
    void readDrawOrder(State& state, const Json& list);

    /// The fields become neighbouring numbers of the pose.
    void addTimeline(State& state, const Json& keys, size_t firstNumber, const std::vector<Field>& fields);
    /// Changes only at the keys.
    void addHeldTimeline(State& state, const Json& list, size_t firstNumber, size_t width, const ReadNumbers& read);
    void addColorTimeline(
        State& state, const Json& keys, size_t firstNumber, const char* field, size_t width, size_t firstCurve);
    Keys readKeys(
        const Json& list, const std::vector<Scale>& scales, const ReadNumbers& read, size_t firstCurve = 0) const;
    Easing readEasing(const Json& key, const Json& nextKey, const double* numbers, const std::vector<Scale>& scales,
        size_t firstCurve) const;

    const Json& _file;
    bool _isSince4 = false;
    Names _ikConstraints;
    Names _transformConstraints;
    std::map<std::pair<size_t, std::string>, size_t> _attachments; ///< By slot and key.
    std::map<std::string, int> _deformations;                      ///< By skin, slot and key.
    std::vector<size_t> _deformed;                                 ///< An attachment for each of them.
};

} // namespace skeleton
