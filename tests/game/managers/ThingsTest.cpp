#include "game/dictionary/DictionariesManager.h"
#include "game/managers/AvatarsManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/NewItemsPresenter.h"
#include "game/managers/SkinsManager.h"
#include "game/managers/TriggersManager.h"
#include "game/navigation/ScreenNames.h"
#include "proto/items.pb.h"
#include "proto/main.pb.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"
#include "tests/game/managers/HomeSession.h"

#include <algorithm>

using namespace game::managers;
using game::navigation::ScreenNames;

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

TEST_F(ThingsTest, runesAreInOrderAgainWhenAnotherOneComes) {
    ASSERT_TRUE(comeHome());
    order("rich", "now");
    const auto isInOrder = [&] { return std::ranges::is_sorted(items.runes(), ItemsManager::isBefore); };
    ASSERT_TRUE(isInOrder());
    const auto weaker = items.runes()[1]; // Of two alike.
    ASSERT_EQ(weaker->artikulId(), items.runes()[0]->artikulId());
    items.upgradeRune(weaker, {}, true, {}, {});
    settle();
    EXPECT_EQ(items.runes()[1]->level(), weaker->level() + 1) << "it stays where the player looks at it";
    sandbox::game::Ledger(server, player()).giveItem(items.runes().back()->artikulId(), 1);
    settle();
    EXPECT_TRUE(isInOrder());
}

TEST_F(ThingsTest, whatOnlyTheNewContentKnowsIsThereWithIt) {
    constexpr int CHEST = 501;
    ASSERT_TRUE(comeHome());
    const auto old = std::make_shared<proto::Dictionary>(*game::dic().dictionary());
    old->itemArtikuls = {};
    game::dic().setDictionary(old, "en");
    sandbox::game::announceDictionaries(server);
    sandbox::game::Ledger(server, player()).giveItem(CHEST, 1);
    ASSERT_TRUE(until([] { return game::dic().getItemArtikul(CHEST) != nullptr; }));
    settle();
    EXPECT_TRUE(screens.made.contains(ScreenNames::OPEN_CHEST));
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
    sandbox::game::Ledger(server, player()).giveItem(LUNGE, 1); // Just as many as it takes.
    settle();
    EXPECT_TRUE(AvatarsManager::getInstance().upgradesAvailableIndicator().haveChanges());
    EXPECT_EQ(upgrade(), 2);
    EXPECT_EQ(player().balance, (std::vector{0, 5})) << "ten coins for a diamond";
    EXPECT_EQ(items.getEquipmentByArtikul(LUNGE)->currentDurab(), 1) << "two cards have become one";
    EXPECT_GT(user.getUserSkillValue(ATTACK), attack);
}

TEST_F(ThingsTest, aChestThatComesIsOfferedAndOneThatWasThereIsNoNews) {
    constexpr int CHEST = 501;
    // The server tells of a chest just before it tells what is in the bag.
    server.on<proto::items::getUserItemsInfo>([](auto& call, const auto&, auto& answer) {
        *answer.add_backpack() = sandbox::game::artifactOf(*call.server.dictionary(), {77, CHEST});
        proto::items::NewArtifactEvent added;
        *added.mutable_art_info() = answer.backpack(0);
        call.server.tell(call.player.id, added);
    });
    server.misbehave<proto::items::getUserItemsInfo>({.areEventsFirst = true});
    ASSERT_TRUE(comeHome());
    settle();
    EXPECT_EQ(items.chests().size(), 1u);
    EXPECT_FALSE(screens.made.contains(ScreenNames::OPEN_CHEST));

    order("chest", std::to_string(CHEST));
    EXPECT_TRUE(screens.made.contains(ScreenNames::OPEN_CHEST));
}

TEST_F(ThingsTest, aStackOfChestsThatIsGoneIsNotOffered) {
    constexpr int CHEST = 501;
    ASSERT_TRUE(comeHome());
    open("elsewhere");
    proto::items::NewArtifactEvent come;
    come.set_slot_id(0);
    for (const int count : {1, 2}) {
        *come.mutable_art_info() = sandbox::game::artifactOf(*server.dictionary(), {77, CHEST});
        come.mutable_art_info()->mutable_art_skills()->Resize(5, 0);
        come.mutable_art_info()->set_art_skills(4, count);
        server.tell(user.userId(), come);
    }
    proto::items::DelArtifactEvent gone;
    gone.set_artifact_id(77);
    server.tell(user.userId(), gone);
    settle();
    open("main");
    EXPECT_FALSE(screens.made.contains(ScreenNames::OPEN_CHEST));
}

TEST_F(ThingsTest, whatTheOwnChestHasBroughtComesBeforeAnythingElse) {
    constexpr int CHEST = 501, LUNGE = 111, NEW = 121;
    ASSERT_TRUE(comeHome());
    order("chest", std::to_string(CHEST));
    ScreenManager::getInstance().closeScreenByName(ScreenNames::OPEN_CHEST);
    settle();
    ASSERT_FALSE(items.getEquipmentByArtikul(NEW));
    player().balance = {100, 100};

    auto& presenter = NewItemsPresenter::getInstance();
    presenter.openContainerWindow(items.chests().front());
    presenter.startTrackingUpgrades();
    sandbox::game::Ledger(server, player()).giveItem(LUNGE, 2);
    sandbox::game::Ledger(server, player()).giveItem(NEW, 1);
    order("offer", "46");
    std::vector<std::string> seen;
    for (auto& manager = ScreenManager::getInstance(); manager.currentScreenName() != ScreenNames::MAIN; settle()) {
        seen.push_back(manager.currentScreenName());
        EXPECT_TRUE(screen.log.empty()) << "an offer comes before " << seen.back();
        manager.closeScreenByName(seen.back());
    }
    EXPECT_EQ(seen,
        (std::vector<std::string>{ScreenNames::OPEN_CHEST, ScreenNames::UPGRADE_SPELL, ScreenNames::AVATAR_INFO}));
    EXPECT_EQ(screen.log, std::vector<std::string>{"offer 46"});
}

TEST_F(ThingsTest, anAnswerThatWasLostIsNotRepeatedWhenItIsOld) {
    ASSERT_TRUE(comeHome());
    const int coins = user.resources().coins();
    host->setLine({.leastDelay = 50, .mostDelay = 50});
    server.misbehave<proto::main::getBalance>({.times = 1, .cutAfter = 2});
    user.requestGetBalance();
    loop.advance(20); // It is on its way, and so is the end of the line.
    player().balance.at(0) += 200;
    loop.advance(1'000);
    EXPECT_EQ(user.resources().coins(), coins + 200);
}

TEST_F(ThingsTest, whatWasToldToABrokenLineIsAskedFor) {
    ASSERT_TRUE(comeHome());
    constexpr int LUNGE = 111, NEW = 121, TRIGGER = 7;
    using Main = proto::main::EventIds;
    for (const int eventId : {Main::BALANCE_CHANGED, Main::SKILL_CACHE_CHANGED, Main::TRIGGER_VALUES_CHANGED})
        server.loseEvents(proto::main::ModId::MODULE_ID, eventId);
    server.loseEvents(proto::items::ModId::MODULE_ID, proto::items::EventIds::NEW_ARTIFACT);
    {
        sandbox::game::Ledger ledger(server, player());
        ledger.giveItem(LUNGE, 2);
        ledger.giveItem(NEW, 1);
        ledger.setTrigger(TRIGGER, 3);
    }
    player().balance = {7, 8};
    settle();
    ASSERT_FALSE(items.getEquipmentByArtikul(NEW));

    int changes = 0;
    items.addEventListener(ItemsManager::INVENTORY_CHANGED, {listener.get(), [&] { ++changes; }});
    host->cutLines();
    settle();
    EXPECT_EQ(items.getEquipmentByArtikul(LUNGE)->currentDurab(), 3);
    EXPECT_TRUE(items.getEquipmentByArtikul(NEW));
    EXPECT_EQ(changes, 2) << "whoever shows them hears of it";
    EXPECT_EQ(TriggersManager::getInstance().getTriggerValue(TRIGGER), 3);
    EXPECT_EQ(user.resources().resourcesRaw(), player().balance);
}

TEST_F(ThingsTest, anAvatarWearsTheChosenLookBeforeTheScreenHearsOfIt) {
    ASSERT_TRUE(comeHome());
    const int cult = user.cultId();
    constexpr int OTHER = 1;
    sandbox::game::Ledger(server, player()).openSkin(cult, OTHER);
    int worn = 0;
    AvatarsManager::getInstance().equipAvatar(
        cult, OTHER, {listener.get(), [&] { worn = SkinsManager::getInstance().getCurrentGender(cult); }});
    settle();
    EXPECT_EQ(worn, OTHER);
}

} // namespace
