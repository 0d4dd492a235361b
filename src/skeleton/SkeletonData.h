#pragma once

#include "skeleton/Atlas.h"

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace skeleton {

/// Everything that all skeletons of one archive share: bones, pictures, states. Read once and never changed; whatever
/// comes from the file (sizes, indexes, parents) has been checked.
class SkeletonData {
public:
    struct Bone {
        std::string name;
    };
    struct Slot {
        std::string name;
        size_t bone = 0;
    };
    struct State {
        std::string name;
        double duration = 0; ///< Seconds.
    };

    /// Either format: the text tells which. The size is that of the page. Throws when it is no skeleton at all; what
    /// merely can't be shown is left out and becomes a complaint. Touches nothing else: workers may call it.
    static std::shared_ptr<const SkeletonData> read(std::string_view json, const Atlas& atlas, int pageWidth,
                                                    int pageHeight);

    /// In the order of the file.
    const std::vector<std::string>& stateNames() const { return _stateNames; }
    const std::vector<State>& states() const { return _states; }
    /// Parents before their children.
    const std::vector<Bone>& bones() const { return _bones; }
    const std::vector<Slot>& slots() const { return _slots; }

    /// What was left out, for whoever made the archive.
    const std::vector<std::string>& complaints() const { return _complaints; }

private:
    std::vector<Bone> _bones;
    std::vector<Slot> _slots;
    std::vector<State> _states;
    std::vector<std::string> _stateNames;
    std::vector<std::string> _complaints;
};

} // namespace skeleton
