#include "game/combat/model/CombatAction.h"

namespace game::combat {

std::string CombatAction::toString() const {
    const auto name = std::visit([]<class Data>(const Data&) { return platform::shortClassName<Data>(); }, data);
    return "[" + std::string(name) + "] " + source;
}

} // namespace game::combat
