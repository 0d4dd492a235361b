#include "game/managers/SpellsManager.h"

#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/main.pb.h"

namespace game::managers {

using core::Core;
namespace main = proto::main;

SpellsManager& SpellsManager::getInstance() {
    static const auto instance = platform::create<SpellsManager>();
    return *instance;
}

void SpellsManager::handleInit() {
    Core::connection().addModuleEventHandler(
        main::ModId::MODULE_ID, main::EventIds::SPELL_LEARNED, {this, &SpellsManager::handleSpellLearned});
    const auto& user = UserManager::getInstance();
    if (user.isAnotherPlayer())
        _spellLevels.clear();
    if (const auto& info = user.startUserInfo())
        for (const auto& spell : info->spells())
            _spellLevels[spell.spell_id()] = spell.level();
    completeInit();
}

void SpellsManager::handleDeinit() {
    Core::connection().removeModuleEventHandler(
        main::ModId::MODULE_ID, main::EventIds::SPELL_LEARNED, {this, &SpellsManager::handleSpellLearned});
}

int SpellsManager::getSpellLevel(int spellId) const {
    const auto found = _spellLevels.find(spellId);
    return found == _spellLevels.end() ? 0 : found->second;
}

int SpellsManager::getMaxLevelForSpell(int spellId) {
    int highest = 0;
    if (const auto spell = dic().getSpell(spellId))
        for (const auto& each : spell->levels())
            highest = std::max(highest, int(each.level()));
    return highest;
}

void SpellsManager::handleSpellLearned(Message* event) {
    const auto& learned = dynamic_cast<const main::SpellLearnedEvent&>(*event);
    const int spellId = int(learned.spell_id()), level = int(learned.level());
    if (std::exchange(_spellLevels[spellId], level) != level)
        raise(SPELL_LEVEL_CHANGED, spellId);
}

} // namespace game::managers
