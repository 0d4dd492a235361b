#pragma once

#include "skeleton/ArmatureReader.h"

#include <functional>

namespace skeleton {

/// Reads one armature of the armature format, versions 4.0 to 5.6: bones with their place in the parent, slots with
/// lists of displays, and timelines in frames; y points down.
class ArmatureFormatReader : public ArmatureReader {
public:
    /// Gives the number of an armature by its name; -1 when the file has none.
    using FindArmature = std::function<int(const std::string& name)>;

    /// The texts stay with their owner.
    ArmatureFormatReader(const Source& source, const Json& file, const Json& armature, FindArmature findArmature);
    virtual ~ArmatureFormatReader() = default;
    /// Throws when there are no bones.
    Armature read();

protected:
    // What older versions tell in another way.

    /// Of a bone in its parent.
    virtual Json setupOf(const Json& bone, int parent);
    virtual bool inheritsScale(const Json& bone) const { return flag(bone, "inheritScale", true); }
    virtual Bone::Way wayOf(const Json& bone) const;
    /// Which point of a picture lies on its place, in pixels.
    virtual display::Point pivotOf(const Json& display, const Atlas::Region& region) const;
    /// From back to front.
    virtual std::vector<const Json*> listSlots() const;
    virtual void readState(const Json& json);

    /// Without its timelines.
    State beginState(const Json& json, double passes);
    double secondsPerFrame() const { return _secondsPerFrame; }
    /// Frames that hold all of a bone: its "transform".
    void addTransforms(State& state, const Json& entry, size_t bone);
    void addDisplays(State& state, const Json& entry, const Json& frames, size_t slot, const char* field);
    void addColors(State& state, const Json& entry, const Json& frames, size_t slot, const char* field);

    /// A transform of the file: the angles are those of the two axes, each from where it rests.
    static display::Matrix readPlace(const Json& transform);

    const Json& _json;

private:
    /// A mesh whose vertices keys can move.
    struct Deformed {
        size_t slot;
        std::string keys; ///< The slot and the mesh that name them.
        /// From a shift of a vertex to that of each of its pulls.
        std::vector<display::Matrix> ways{};
        std::vector<uint32_t> pullEnds{};
    };
    /// What the numbers of a list of frames are.
    struct Frames {
        size_t firstNumber = 0;
        size_t width = 0;
        enum { EASED, HELD, TURNED } kind = EASED; ///< Angles turn the short way round, or as the key says.
    };
    using ReadNumbers = std::function<void(const Json& frame, double* numbers)>;
    using ReadPair = std::function<display::Point(const Json& frame)>;

    void readBones();
    void readBone(const Json& json, int parent);
    void readSlots();

    void readSkin();
    double readDisplay(size_t slot, const Json& json);
    double attachmentOf(size_t slot, double display) const;
    bool readImage(Attachment& attachment, size_t slot, const Json& json);
    bool readMesh(Attachment& attachment, size_t slot, const Json& json);
    bool readWeights(Attachment& attachment, Deformed& deformed, const Json& json, const std::vector<double>& vertices);
    std::pair<std::string, const Json*> findMesh(const std::string& name) const;

    void readConstraints();

    void readBoneTimelines(State& state, const Json& entry);
    void addBoneFrames(
        State& state, const Json& entry, const Json& frames, size_t bone, size_t number, const ReadPair& read);
    void readSlotTimelines(State& state, const Json& entry);
    double actionNumber(const std::string& state);
    void addIk(State& state, const Json& entry, const char* mix, const char* bend);
    void addDeformation(State& state, const Json& entry);
    DeformTimeline::Shift readShift(const Deformed& mesh, const Json& key);
    void readDrawOrder(State& state, const Json& frames);
    void readNumberedTimeline(State& state, const Json& entry);

    void addFrames(State& state, const Json& entry, const Json& frames, const Frames& what, const ReadNumbers& read);
    Keys readFrames(
        const State& state, const Json& entry, const Json& frames, const Frames& what, const ReadNumbers& read) const;

    FindArmature _findArmature;
    double _frameRate;
    double _secondsPerFrame = 1;      ///< Of the state that is read.
    std::vector<size_t> _boneNumbers; ///< Ours, by the place in the file.
    std::vector<const Json*> _slotList;
    std::vector<std::vector<double>> _displays; ///< Of each slot: the numbers of its attachments.
    std::vector<Deformed> _deformed;
    Names _constraints;
    Names _actions;
};

} // namespace skeleton
