#include "game/managers/SpellsManager.h"

#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/main.pb.h"

namespace game::managers {

namespace main = proto::main;

SpellsManager& SpellsManager::getInstance() {
    static const auto instance = platform::create<SpellsManager>();
    return *instance;
}

void SpellsManager::handleInit() {
    listenToServer(main::ModId::MODULE_ID, main::EventIds::SPELL_LEARNED, {this, &SpellsManager::handleSpellLearned});
    auto& user = UserManager::getInstance();
    listen(user, UserManager::START_INFO_CHANGED, {this, &SpellsManager::readStartInfo});
    if (user.isAnotherPlayer())
        _spellLevels.clear();
    readStartInfo();
    completeInit();
}

void SpellsManager::readStartInfo() {
    if (const auto& info = UserManager::getInstance().startUserInfo())
        for (const auto& spell : info->spells())
            setSpellLevel(spell.spell_id(), spell.level());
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

void SpellsManager::handleSpellLearned(const main::SpellLearnedEvent& event) {
    setSpellLevel(int(event.spell_id()), int(event.level()));
}

void SpellsManager::setSpellLevel(int spellId, int level) {
    if (std::exchange(_spellLevels[spellId], level) != level)
        raise(SPELL_LEVEL_CHANGED, spellId);
}

} // namespace game::managers
