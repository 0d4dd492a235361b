#include "game/managers/AvatarsManager.h"
#include "game/managers/ItemsManager.h"
#include "sandbox/game/Ledger.h"
#include "tests/game/managers/HomeSession.h"

#include <algorithm>

using namespace game::managers;

namespace {

/// What a player does with what he owns.
class ThingsTest : public tests::HomeSession {
protected:
    ItemsManager& items = ItemsManager::getInstance();

    ItemsManager::ItemPtr find(const ItemsManager::Items& list, int artikulId) {
        const auto found = std::ranges::find(list, artikulId, [](const auto& item) { return item->artikulId(); });
        return found == list.end() ? nullptr : *found;
    }
    /// What the player is told when he puts it on; nothing when it fits.
    std::string equip(const ItemsManager::ItemPtr& item, int cultId) {
        screen.log.clear();
        int refusals = 0;
        items.equipRune(item, cultId, {}, {listener.get(), [&] { ++refusals; }});
        settle();
        EXPECT_EQ(refusals, int(screen.log.size()));
        return screen.log.empty() ? "" : screen.log.front();
    }
};

TEST_F(ThingsTest, whoCanNotPutSomethingOnLearnsWhy) {
    ASSERT_TRUE(comeHome());
    order("rich", "now");
    constexpr int VALOR = 1, JOY = 2, FALCON = 402, SHELLBACK = 403;
    EXPECT_EQ(equip(find(items.pets(), FALCON), VALOR), "no place for a pet");
    for (auto& item : player().items)
        if (item.artikulId == SHELLBACK)
            item.hunger = 10;
    EXPECT_EQ(equip(find(items.pets(), SHELLBACK), JOY), "hungry");
    EXPECT_EQ(equip(find(items.pets(), FALCON), JOY), "");
    EXPECT_EQ(equip(items.runes()[0], VALOR), "");
    EXPECT_EQ(equip(items.runes()[0], VALOR), "");
    EXPECT_EQ(equip(items.runes()[0], VALOR), "no place for a rune");
    EXPECT_EQ(items.getEquippedRunes(VALOR).size(), 3u);
}

TEST_F(ThingsTest, aCardGrowsForCopiesAndForWhatThePlayerCanPay) {
    ASSERT_TRUE(comeHome());
    constexpr int LUNGE = 111, ATTACK = 5;
    const auto upgrade = [&] {
        items.upgradeItem(items.getEquipmentByArtikul(LUNGE), {}, {});
        settle();
        return items.getEquipmentByArtikul(LUNGE)->level();
    };
    EXPECT_FALSE(items.canBeUpgraded(*items.getEquipmentByArtikul(LUNGE)));
    EXPECT_EQ(upgrade(), 1) << "one card is not enough";
    EXPECT_FALSE(AvatarsManager::getInstance().upgradesAvailableIndicator().haveChanges());

    player().balance = {0, 7};
    const int attack = user.getUserSkillValue(ATTACK);
    sandbox::game::Ledger(server, player()).giveItem(LUNGE, 2);
    settle();
    EXPECT_TRUE(AvatarsManager::getInstance().upgradesAvailableIndicator().haveChanges());
    EXPECT_EQ(upgrade(), 2);
    EXPECT_EQ(player().balance, (std::vector{0, 2})) << "ten coins for a diamond";
    EXPECT_EQ(items.getEquipmentByArtikul(LUNGE)->currentDurab(), 2) << "two cards have become one";
    EXPECT_GT(user.getUserSkillValue(ATTACK), attack);
}

} // namespace
