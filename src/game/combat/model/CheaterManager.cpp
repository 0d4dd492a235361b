#include "game/combat/model/CheaterManager.h"

#include "corelib/console/Console.h"
#include "game/combat/model/PVPManager.h"
#include "game/core/ServerRequester.h"
#include "proto/combat.pb.h"

namespace game::combat {

using Action = proto::combat::adminCombatAction::request::ActionType;
using corelib::Console;

CheaterManager& CheaterManager::getInstance() {
    static const auto instance = platform::create<CheaterManager>();
    return *instance;
}

void CheaterManager::handleInit() {
    Console::registerCommand("combat", whileAlive([this](const Console::Arguments& words) {
        const std::string what = words.empty() ? "" : words[0];
        if (what == "win")
            requestAdminCombatAction(Action::WIN);
        else if (what == "lose")
            requestAdminCombatAction(Action::LOSE);
        else if (what == "skip")
            requestAdminCombatAction(Action::SKIP_TURN);
        else if (what == "arena")
            PVPManager::getInstance().startArenaCombat();
        else
            return false;
        return true;
    }));
    Console::registerCommand("godmode", whileAlive([this](const Console::Arguments& words) {
        if (words.size() != 1 || (words[0] != "on" && words[0] != "off"))
            return false;
        requestAdminCombatAction(words[0] == "on" ? Action::GOD_MODE_ON : Action::GOD_MODE_OFF);
        return true;
    }));
    completeInit();
}

void CheaterManager::requestAdminCombatAction(int action) {
    proto::combat::adminCombatAction::Request request;
    request.set_action(action);
    ServerRequester::ask<proto::combat::adminCombatAction>(request, {}, {}, {.isQuiet = true, .isOptional = true});
}

} // namespace game::combat
