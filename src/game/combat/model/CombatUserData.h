#pragma once

#include "proto/combat.pb.h"

#include <vector>

namespace game::combat {

/// Somebody who is about to fight, as the other one learns of him.
struct CombatUserData {
    explicit CombatUserData(const proto::combat::UserInfo& info)
        : userInfo(info.user_info()), userSkills(info.user_skills().begin(), info.user_skills().end()) {}

    int userId() const { return userInfo.user_id(); }

    proto::common::UserInfo userInfo;
    std::vector<int> userSkills; ///< By their ids, from 1.
};

} // namespace game::combat
