#pragma once

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace sandbox::game {

/// All that the server remembers of a player.
struct Player {
    int id = 0;
    std::string deviceKey;
    std::vector<std::string> otherDeviceKeys; ///< Of accounts that were merged into this one.
    std::string socialId;
    std::string nick;
    bool isNickChanged = false;
    int cultId = 1;
    int gender = 0;
    int avatarId = 1;
    int level = 1;
    std::vector<int> balance; ///< Entry i is resource i + 1.
    std::vector<int> skills;  ///< Entry i is user skill i + 1.
    std::map<int, int> triggers;
    std::map<int, int> spells;    ///< Spell id to level.
    std::vector<int> contentLock; ///< What is still closed.
    std::vector<int> wonCombats;

    static Player newcomer(int id);
    static Player fromJson(const nlohmann::json& json);
    nlohmann::json toJson() const;
};

} // namespace sandbox::game
