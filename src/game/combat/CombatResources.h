#pragma once

#include "display/Texture.h"
#include "platform/Object.h"

#include <map>
#include <string>

namespace game::combat {

/// Art and sounds of duels, fetched before they are needed. Lives as long as the process.
class CombatResources : public platform::Object {
public:
    static CombatResources& getInstance();

    /// What every duel needs. Once.
    void loadCommonResources();
    /// The avatar of the player, and the spells of its class.
    void preloadResourcesForUser();
    void preloadResourcesForOpponent(int userId, int avatarId);

    display::TexturePtr getCellTexture(int cellId);
    std::string getCellSoundName(int cellId) const;
    /// "stun", "silence", "match5" or "refill".
    display::TexturePtr getIndicatorTexture(const std::string& action);

protected:
    CombatResources() = default;

private:
    std::map<int, display::TexturePtr> _cellTextures;
    std::map<std::string, display::TexturePtr> _indicatorTextures;
};

} // namespace game::combat
