#pragma once

#include "proto/common.pb.h"

#include <utility>
#include <vector>

namespace game::combat {

/// The cells that a spell takes, around the one at which it is aimed.
struct FieldTemplateData {
    int spellId = 0;
    int effectId = 0;                         ///< The field effect whose template this is.
    std::vector<proto::common::Point> points; ///< From the aimed cell: x to the right, y upwards.

    std::pair<int, int> key() const { return {spellId, effectId}; }
};

} // namespace game::combat
