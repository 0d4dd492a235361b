#include "skeleton/SkeletonData.h"

#include "platform/Error.h"
#include "skeleton/ArmatureFormatReader.h"
#include "skeleton/BoneFormatReader.h"
#include "skeleton/OldArmatureReader.h"

#include <algorithm>

namespace skeleton {

namespace {

/// The first armature of the file, and those that it needs.
std::vector<Armature> readArmatures(const ArmatureReader::Source& source, const Json& file) {
    const auto& list = member(file, "armature");
    std::vector<const Json*> wanted{&list[0]};
    const auto findArmature = [&](const std::string& name) {
        const auto isNamed = [&](const Json& armature) { return text(armature, "name") == name; };
        const auto found = std::find_if(list.begin(), list.end(), isNamed);
        if (found == list.end())
            return -1;
        const auto known = std::find(wanted.begin(), wanted.end(), &*found);
        if (known == wanted.end()) {
            wanted.push_back(&*found);
            return int(wanted.size()) - 1;
        }
        return int(known - wanted.begin());
    };
    constexpr double OLDEST_OF_THIS_SHAPE = 4;
    const bool isOld = number(file, "version", OLDEST_OF_THIS_SHAPE) < OLDEST_OF_THIS_SHAPE;
    std::vector<Armature> armatures;
    for (size_t i = 0; i < wanted.size(); ++i)
        armatures.push_back(isOld ? OldArmatureReader(source, file, *wanted[i], findArmature).read()
                                  : ArmatureFormatReader(source, file, *wanted[i], findArmature).read());
    return armatures;
}

/// Armatures that hold themselves, or each other in great numbers, would never end.
void limitNesting(std::vector<Armature>& armatures, size_t number, int depth, int& room) {
    constexpr int DEEPEST = 8;
    for (auto& attachment : armatures[number].attachments) {
        if (attachment.kind != Attachment::Kind::ARMATURE)
            continue;
        if (depth == DEEPEST || room == 0) {
            attachment.kind = Attachment::Kind::PICTURE; // Without vertices.
            continue;
        }
        --room;
        limitNesting(armatures, attachment.armature, depth + 1, room);
    }
}

} // namespace

std::shared_ptr<const SkeletonData> SkeletonData::read(
    std::string_view json, const Atlas& atlas, int pageWidth, int pageHeight) {
    constexpr int MOST_NESTED_ARMATURES = 500;
    const auto file = parseJson(json);
    const auto data = std::make_shared<SkeletonData>();
    const ArmatureReader::Source source{atlas, pageWidth, pageHeight, data->_complaints};
    if (const auto& armatures = member(file, "armature"); armatures.is_array() && !armatures.empty()) {
        data->_armatures = readArmatures(source, file);
        int room = MOST_NESTED_ARMATURES;
        limitNesting(data->_armatures, 0, 0, room);
    } else {
        data->_armatures.push_back(BoneFormatReader(source, file).read());
    }
    for (const auto& state : data->states())
        data->_stateNames.push_back(state.name);
    return data;
}

} // namespace skeleton
