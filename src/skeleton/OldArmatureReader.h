#pragma once

#include "skeleton/ArmatureFormatReader.h"

#include <map>

namespace skeleton {

/// Reads versions 2.3 and 3.0 of the armature format. They have another shape: slots stand in the skin with a depth,
/// one timeline drives the bone and the slot of its name, and places are mostly given in the armature.
class OldArmatureReader : public ArmatureFormatReader {
public:
    OldArmatureReader(const Source& source, const Json& file, const Json& armature, FindArmature findArmature)
        : ArmatureFormatReader(source, file, armature, std::move(findArmature)),
          _isGlobal(flag(armature, "isGlobal", flag(file, "isGlobal", true))) {}

protected:
    Json setupOf(const Json& bone, int parent) override;
    bool inheritsScale(const Json& bone) const override { return flag(bone, "inheritScale"); }
    Bone::Way wayOf(const Json& bone) const override;
    display::Point pivotOf(const Json& display, const Atlas::Region& region) const override;
    std::vector<const Json*> listSlots() const override;
    void readState(const Json& json) override;

private:
    using Timelines = std::map<std::string, Json>; ///< By the name of their bone and slot.

    static Timelines readTimelines(const Json& state);
    void makeRelative(const State& state, Json& frames, size_t bone);
    void addDrawOrders(State& state, const Timelines& timelines);

    bool _isGlobal;
    std::vector<display::Matrix> _setupPlaces; ///< Of the bones, in the armature.
    size_t _posedBones = 0;                    ///< Work that was done for keys.
};

} // namespace skeleton
