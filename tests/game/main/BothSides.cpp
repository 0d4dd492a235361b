#include "tests/game/main/BothSides.h"

#include "game/data/ItemData.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AvatarsManager.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/DailyQuestsManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/MedalsManager.h"
#include "game/managers/RatingManager.h"
#include "game/managers/SkinsManager.h"
#include "game/managers/SlotsManager.h"
#include "game/managers/SpellsManager.h"
#include "game/managers/TimerChestsManager.h"
#include "game/managers/TriggersManager.h"
#include "game/managers/UserManager.h"
#include "proto/Dictionary.h"
#include "proto/common.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "proto/dictionary/items.pb.h"
#include "sandbox/game/GameServer.h"
#include "sandbox/game/modules/Modules.h"

#include <map>

namespace tests {

using namespace game::managers;
using game::data::ItemData;
using sandbox::game::Player;

namespace {

/// What there is, and how it stands: "Lunge, item 7" is "in the bag, 3 of level 2".
using Facts = std::map<std::string, std::string>;

void addNumber(Facts& facts, const std::string& name, int value) {
    if (value != 0)
        facts[name] = std::to_string(value);
}

void addBalance(Facts& facts, const std::vector<int>& amounts) {
    for (size_t i = 0; i < amounts.size(); ++i)
        addNumber(facts, "resource " + std::to_string(i + 1), amounts[i]);
}

void addItem(Facts& facts, const ItemData& item, const std::string& place) {
    const std::string title = item.artikulDic() ? item.artikulDic()->title() : "unknown";
    auto& fact = facts[title + ", item " + std::to_string(item.artifactId())];
    fact += (fact.empty() ? "" : ", and ") + place + ", " + std::to_string(item.currentDurab()) + " of level " +
            std::to_string(item.level());
    if (item.maxSatiety() > 0)
        fact += ", satiety " + std::to_string(item.satiety());
}

std::string onBelt(int slotId) {
    return "on the belt at " + std::to_string(slotId);
}
std::string wornBy(int cultId, int slotId) {
    return "worn by avatar " + std::to_string(cultId) + " at " + std::to_string(slotId);
}
constexpr const char* IN_BAG = "in the bag";
constexpr int BELT_SLOTS[]{7, 8, 9, 10};

std::string medal(int rankId, bool isRewardTaken) {
    return "rank " + std::to_string(rankId) + (isRewardTaken ? "" : ", its reward waits");
}
std::string timerChest(bool isLocked, int secondsLeft) {
    return isLocked ? "not begun" : secondsLeft > 0 ? "opens in time" : "can be opened";
}
std::string quest(bool isCompleted) {
    return isCompleted ? "done" : "to be done";
}
std::string look(int cultId, int gender, int avatarId) {
    return std::to_string(cultId) + "/" + std::to_string(gender) + "/" + std::to_string(avatarId);
}

Facts believed(const Player& player) {
    Facts facts;
    const auto& user = UserManager::getInstance();
    facts["name"] = user.nick();
    facts["plays as"] = look(user.cultId(), user.gender(), user.avatarId());
    facts["level"] = std::to_string(user.userLevel());
    addBalance(facts, user.resources().resourcesRaw());
    for (size_t i = 0; i < user.userSkills().size(); ++i)
        addNumber(facts, "skill " + std::to_string(i + 1), user.userSkills()[i]);

    const auto& items = ItemsManager::getInstance();
    for (const auto* list :
        {&items.equipment(), &items.equipped(), &items.elixirs(), &items.runes(), &items.pets(), &items.chests()})
        for (const auto& item : *list)
            addItem(facts, *item, IN_BAG);
    for (const int slotId : BELT_SLOTS)
        if (const auto potion = items.getItemDataBySlot(slotId))
            addItem(facts, *potion, onBelt(slotId));
    facts["belt is open to"] = std::to_string(items.lastUnlockedWaistSlotId());
    for (const int cultId : AvatarsManager::getInstance().cultIdsWithAvatars()) {
        for (const auto& worn : {items.getEquippedRunes(cultId), items.getEquippedPets(cultId)})
            for (const auto& [slotId, item] : worn)
                addItem(facts, *item, wornBy(cultId, slotId));
        addNumber(
            facts, "look of avatar " + std::to_string(cultId), SkinsManager::getInstance().getCurrentGender(cultId));
    }
    for (const auto& chest : TimerChestsManager::getInstance().timerChests())
        facts["timer chest " + std::to_string(chest->itemData()->artifactId())] =
            timerChest(chest->isLocked(), chest->itemData()->containerTimer());

    for (const auto& spell : game::dic().dictionary()->spells.all())
        addNumber(facts, "spell " + std::to_string(spell->spell_id()),
            SpellsManager::getInstance().getSpellLevel(spell->spell_id()));
    for (const auto& [id, state] : MedalsManager::getInstance().medalsById())
        facts["medal " + std::to_string(id)] = medal(state.rankId, state.isRewardTaken);
    for (const auto& each : DailyQuestsManager::getInstance().dailyQuests())
        facts["quest " + std::to_string(each.quest_id())] = quest(each.is_completed());
    for (const auto& [id, value] : player.triggers)
        addNumber(facts, "trigger " + std::to_string(id), TriggersManager::getInstance().getTriggerValue(id));
    for (int id = 1; id < 50; ++id)
        addNumber(facts, "closed content " + std::to_string(id), ContentLockManager::getInstance().isLocked(id));
    addNumber(facts, "rating", RatingManager::getInstance().userRating());
    addNumber(facts, "free spins", SlotsManager::getInstance().slotMachineTicketCount());
    return facts;
}

Facts known(sandbox::game::GameServer& server, const Player& player) {
    Facts facts;
    facts["name"] = player.nick;
    facts["plays as"] = look(player.cultId, player.gender, player.avatarId);
    facts["level"] = std::to_string(player.level);
    addBalance(facts, player.balance);
    for (size_t i = 0; i < player.skills.size(); ++i)
        addNumber(facts, "skill " + std::to_string(i + 1), player.skills[i]);

    const auto add = [&](const sandbox::game::Item& item, const std::string& place) {
        const auto info = sandbox::game::artifactOf(*server.dictionary(), item);
        addItem(facts, ItemData(std::make_shared<ItemData::Info>(info)), place);
    };
    for (const auto& item : player.items)
        add(item, IN_BAG);
    for (const auto& [slotId, potion] : player.belt)
        add(potion, onBelt(slotId));
    facts["belt is open to"] = std::to_string(player.lastOpenBeltSlot);
    for (const auto& worn : player.wornItems)
        add(worn.item, wornBy(worn.cultId, worn.slotId));
    for (const auto& [cultId, wardrobe] : player.wardrobes)
        addNumber(facts, "look of avatar " + std::to_string(cultId), wardrobe.worn);
    for (const auto& chest : player.timerChests)
        facts["timer chest " + std::to_string(chest.id)] =
            timerChest(chest.opensAt == 0, int(chest.opensAt - server.wallMilliseconds()));

    for (const auto& [id, level] : player.spells)
        addNumber(facts, "spell " + std::to_string(id), level);
    for (const auto& [id, state] : player.medals)
        facts["medal " + std::to_string(id)] = medal(state.rankId, state.isRewardTaken);
    for (const auto& each : player.quests)
        facts["quest " + std::to_string(each.id)] = quest(each.isCompleted);
    for (const auto& [id, value] : player.triggers)
        addNumber(facts, "trigger " + std::to_string(id), value);
    for (const int id : player.contentLock)
        addNumber(facts, "closed content " + std::to_string(id), 1);
    addNumber(facts, "rating", player.rating);
    addNumber(facts, "free spins", player.dailyGifts.freeSpins);
    return facts;
}

} // namespace

std::string differencesBetween(sandbox::game::GameServer& server) {
    const auto* player = server.findPlayer(UserManager::getInstance().userId());
    if (!player)
        return "the server does not know the player\n";
    const Facts truth = known(server, *player);
    const Facts belief = believed(*player);
    std::string differences;
    const auto compare = [&](const std::string& name) {
        const auto there = truth.find(name), here = belief.find(name);
        const std::string is = there == truth.end() ? "nothing" : there->second;
        const std::string seems = here == belief.end() ? "nothing" : here->second;
        if (is != seems)
            differences += name + ": " + is + ", says the server; " + seems + ", believes the client\n";
    };
    for (const auto& [name, value] : truth)
        compare(name);
    for (const auto& [name, value] : belief)
        if (!truth.contains(name))
            compare(name);
    return differences;
}

} // namespace tests
