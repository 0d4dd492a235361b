#pragma once

#include "game/ui/RecordImage.h"

namespace game::screens {

/// A picture that news name: by a link of the dictionary, or by where the file lies.
class NewsPicture : public toolkit::SmartImage {
public:
    /// Empty: none, and no gap.
    void show(const std::string& picture);

protected:
    NewsPicture() = default;
};

} // namespace game::screens
