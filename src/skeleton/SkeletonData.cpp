#include "skeleton/SkeletonData.h"

#include "platform/Error.h"
#include "skeleton/JsonFields.h"

#include <algorithm>

namespace skeleton {

namespace {

double lastTime(const Json& timelines) {
    double last = number(timelines, "time");
    if (timelines.is_structured())
        for (const auto& inner : timelines)
            last = std::max(last, lastTime(inner));
    return last;
}

} // namespace

std::shared_ptr<const SkeletonData> SkeletonData::read(std::string_view json, const Atlas&, int, int) {
    const auto file = parseJson(json);
    const auto data = std::make_shared<SkeletonData>();
    const auto addState = [&](const std::string& name, double duration) {
        data->_states.push_back({name, duration});
        data->_stateNames.push_back(name);
    };
    const auto boneIndex = [&](const std::string& name) {
        const auto& bones = data->_bones;
        const auto found =
            std::find_if(bones.begin(), bones.end(), [&](const auto& bone) { return bone.name == name; });
        return found == bones.end() ? 0 : size_t(found - bones.begin());
    };
    if (const auto& armatures = member(file, "armature"); armatures.is_array() && !armatures.empty()) {
        const auto& armature = armatures[0];
        for (const auto& bone : member(armature, "bone"))
            data->_bones.push_back({text(bone, "name")});
        for (const auto& slot : member(armature, "slot"))
            data->_slots.push_back({text(slot, "name"), boneIndex(text(slot, "parent"))});
        const double rate = number(armature, "frameRate", number(file, "frameRate", 24));
        for (const auto& state : member(armature, "animation"))
            addState(text(state, "name"), std::max(1.0, number(state, "duration", 1)) / std::max(1.0, rate));
    } else if (has(file, "bones")) {
        for (const auto& bone : member(file, "bones"))
            data->_bones.push_back({text(bone, "name")});
        for (const auto& slot : member(file, "slots"))
            data->_slots.push_back({text(slot, "name"), boneIndex(text(slot, "bone"))});
        for (const auto& [name, timelines] : member(file, "animations").items())
            addState(name, lastTime(timelines));
    } else {
        throw platform::Error("The description holds no skeleton");
    }
    return data;
}

} // namespace skeleton
