#pragma once

#include "game/core/GameManager.h"

#include <map>

namespace proto::main {
class SpellLearnedEvent;
}

namespace game::managers {

/// How far the player has learned each spell.
class SpellsManager : public GameManager {
public:
    /// With the spell's id.
    static constexpr std::string_view SPELL_LEVEL_CHANGED = "spellLevelChanged";

    static SpellsManager& getInstance();

    /// 0 for a spell that the player has not learned.
    int getSpellLevel(int spellId) const;
    /// 0 for a spell that the dictionary lacks.
    static int getMaxLevelForSpell(int spellId);

protected:
    SpellsManager() = default;
    void handleInit() override;

private:
    void readStartInfo();
    void handleSpellLearned(const proto::main::SpellLearnedEvent& event);
    void setSpellLevel(int spellId, int level);

    std::map<int, int> _spellLevels;
};

} // namespace game::managers
