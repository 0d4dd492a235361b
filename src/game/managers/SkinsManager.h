#pragma once

#include "game/core/GameManager.h"

#include <map>
#include <vector>

namespace proto::main {
class NewSkinEvent;
namespace dictionaryData {
class Avatar;
}
} // namespace proto::main

namespace game::managers {

/// The looks of each avatar that the player has, and which of them it wears. Looks of one cult are told apart by their
/// gender.
class SkinsManager : public GameManager {
public:
    static constexpr std::string_view SKINS_CHANGED = "skinsChanged";

    using Avatar = proto::main::dictionaryData::Avatar;

    static SkinsManager& getInstance();

    int getCurrentGender(int cultId) const;
    /// The look that the avatar wears; its usual one when the dictionary lacks that. Null for a cult without avatar.
    std::shared_ptr<const Avatar> getCurrentLook(int cultId) const;
    bool isUnlocked(const Avatar& avatar) const;
    bool isEquipped(const Avatar& avatar) const;

protected:
    SkinsManager() = default;
    void handleInit() override;

private:
    struct Skins {
        std::vector<int> genders{0};
        int currentGender = 0;
        friend bool operator==(const Skins&, const Skins&) = default;
    };

    void readStartInfo();
    void handleLookChanged();
    void setCurrentGender(int cultId, int gender);
    void handleNewSkin(const proto::main::NewSkinEvent& event);

    std::map<int, Skins> _skinsByCultIds;
};

} // namespace game::managers
