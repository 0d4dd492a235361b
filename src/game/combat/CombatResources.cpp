#include "game/combat/CombatResources.h"

#include "game/assets/GameTexturesManager.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary_records.pb.h"

namespace game::combat {

using assets::GameTexturesManager;

namespace {

struct Indicator {
    const char* action;
    const char* textureKey;
};
constexpr Indicator INDICATORS[] = {
    {"stun", "combat.battle_indicator.stun"},
    {"silence", "combat.battle_indicator.silence"},
    {"match5", "combat.battle_indicator.5_in_a_row"},
    {"refill", "combat.battle_indicator.no_turns"},
};

} // namespace

CombatResources& CombatResources::getInstance() {
    static const auto instance = platform::create<CombatResources>();
    return *instance;
}

void CombatResources::loadCommonResources() {
    if (!_cellTextures.empty())
        return;
    for (const auto& cell : dic().cells())
        _cellTextures[cell->cell_id()] = GameTexturesManager::getInstance().getTextureByDicLink(cell->picture());
    for (const auto& [action, textureKey] : INDICATORS)
        _indicatorTextures[action] = GameTexturesManager::getInstance().getTextureByDicKey(textureKey);
}

void CombatResources::preloadResourcesForUser() {}

void CombatResources::preloadResourcesForOpponent(int, int) {}

display::TexturePtr CombatResources::getCellTexture(int cellId) {
    loadCommonResources();
    const auto texture = _cellTextures.find(cellId);
    return texture == _cellTextures.end() ? nullptr : texture->second;
}

std::string CombatResources::getCellSoundName(int cellId) const {
    const auto cell = dic().getCell(cellId);
    return cell ? cell->sound_key() : std::string();
}

display::TexturePtr CombatResources::getIndicatorTexture(const std::string& action) {
    loadCommonResources();
    const auto texture = _indicatorTextures.find(action);
    return texture == _indicatorTextures.end() ? nullptr : texture->second;
}

} // namespace game::combat
