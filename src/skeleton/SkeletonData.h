#pragma once

#include "skeleton/Armature.h"
#include "skeleton/Atlas.h"

#include <memory>
#include <string_view>

namespace skeleton {

/// What all skeletons of one archive share: bones, pictures, states. Read once and never changed; whatever comes from
/// the file (sizes, indexes, parents) has been checked.
class SkeletonData {
public:
    /// Either format: the text tells which. The size is that of the page. Throws when it is no skeleton at all; what
    /// merely can't be shown is left out and becomes a complaint. Touches nothing else: workers may call it.
    static std::shared_ptr<const SkeletonData> read(
        std::string_view json, const Atlas& atlas, int pageWidth, int pageHeight);

    /// In the order of the file.
    const std::vector<std::string>& stateNames() const { return _stateNames; }
    const std::vector<State>& states() const { return armature().states; }
    const std::vector<Bone>& bones() const { return armature().bones; }
    const std::vector<Slot>& slots() const { return armature().slots; }

    /// The one that is shown; the others are nested in it.
    const Armature& armature(size_t number = 0) const { return _armatures[number]; }

    /// What was left out, for whoever made the archive.
    const std::vector<std::string>& complaints() const { return _complaints; }

private:
    std::vector<Armature> _armatures;
    std::vector<std::string> _stateNames;
    std::vector<std::string> _complaints;
};

} // namespace skeleton
