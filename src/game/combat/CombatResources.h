#pragma once

#include "display/Texture.h"
#include "game/combat/SpellsMedia.h"
#include "game/core/GameManager.h"

#include <map>
#include <string>
#include <vector>

namespace game::combat {

/// Art and sounds of duels, fetched before they are needed: those of every duel when a session begins, those of the
/// player's avatar then and with each other one, those of an opponent while he is being presented, and those of what
/// both can use up while the game runs.
class CombatResources : public GameManager {
public:
    static CombatResources& getInstance();

    void activate() override;

    /// Null for an unknown kind.
    display::TexturePtr getCellTexture(int cellId) const;
    std::string getCellSoundName(int cellId) const;
    /// "stun", "silence", "match5" or "refill".
    display::TexturePtr getIndicatorTexture(const std::string& action) const;
    /// Such a spell needs no animation of its own.
    bool areEffectAnimationsInSpell(const proto::combat::SpellKey& spellKey) const;

protected:
    CombatResources() = default;
    void initInstance() override;
    void handleInit() override;
    void handleDeinit() override;

private:
    /// Of one avatar and the spells of its class.
    struct AvatarMedia {
        int avatarId = 0;
        std::vector<display::TexturePtr> pictures{};
        std::vector<std::shared_ptr<const PreloadedAnimation>> animations{};
        SpellsMedia spells{};

        static AvatarMedia of(int avatarId);
    };

    void loadCommonResources();
    void preloadResourcesForUser();
    void preloadResourcesForOpponent(int avatarId);
    void handleCombatState();
    void prepareForCombat();

    std::map<int, display::TexturePtr> _cellTextures;
    std::map<std::string, display::TexturePtr> _indicatorTextures;
    std::vector<std::shared_ptr<const PreloadedAnimation>> _commonAnimations;
    AvatarMedia _user;
    AvatarMedia _opponent;
    SpellsMedia _elixirs;
    std::shared_ptr<const PreloadedAnimation> _fall;
};

} // namespace game::combat
