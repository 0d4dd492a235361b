#include "game/screens/user/SpellTexts.h"

#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/duel.pb.h"

namespace game::screens {

std::function<std::string()> SpellTexts::title(int spellId) {
    return [spellId] {
        const auto spell = dic().getSpell(spellId);
        return spell ? spell->title() : std::string();
    };
}

std::function<std::string()> SpellTexts::description(int spellId) {
    return [spellId] {
        const auto spell = dic().getSpell(spellId);
        return spell ? spell->description() : std::string();
    };
}

} // namespace game::screens
