#pragma once

#include <vector>

namespace game::data {

/// A spell of an avatar, and the card that makes it stronger.
struct AvatarSpellData {
    int spellId;
    int artikulId;
};

class SpellsUtils {
public:
    /// In the order in which they are shown.
    static std::vector<AvatarSpellData> getUpgradableAvatarSpellsData(int cultId);
};

} // namespace game::data
