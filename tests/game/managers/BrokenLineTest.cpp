#include "game/dictionary/DictionariesManager.h"
#include "game/managers/BillingManager.h"
#include "game/managers/ContentLockManager.h"
#include "game/managers/DailyQuestsManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/MedalsManager.h"
#include "game/managers/RatingManager.h"
#include "game/managers/SkinsManager.h"
#include "game/managers/SlotsManager.h"
#include "game/managers/SpellsManager.h"
#include "game/managers/SubscriptionsManager.h"
#include "game/managers/TimerChestsManager.h"
#include "game/managers/TriggersManager.h"
#include "game/navigation/ScreenNames.h"
#include "proto/Codec.h"
#include "proto/common.pb.h"
#include "proto/daily.pb.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/items.pb.h"
#include "proto/main.pb.h"
#include "sandbox/game/Ledger.h"
#include "tests/game/managers/HomeSession.h"

using namespace game::managers;
using game::core::Core;
using game::navigation::ScreenNames;
using proto::Codec;

namespace {

/// What the server tells by itself it tells once: a broken line swallows it.
class BrokenLineTest : public tests::HomeSession {
protected:
    ItemsManager& items = ItemsManager::getInstance();

    void breakTheLine() {
        host->cutLines();
        settle();
    }
    void give(int kind, std::initializer_list<int> params) {
        sandbox::game::Ledger::Rewards rewards;
        rewards.Add()->set_reward_id(kind);
        rewards[0].mutable_params()->Add(params.begin(), params.end());
        sandbox::game::Ledger(server, player()).give(rewards);
    }

    /// Of the player, a line for each thing.
    std::string knowledge() const {
        std::string text;
        const auto add = [&text](const char* what, const auto& value) {
            text += std::string(what) + " " + testing::PrintToString(value) + "\n";
        };
        const auto addItem = [&](const ItemsManager::ItemPtr& item) {
            add("item", item ? Codec::toText(*item->artifactInfo()) : "none");
        };
        add("player", Codec::toText(*user.userInfo()));
        add("balance", user.resources().resourcesRaw());
        add("skills", user.userSkills());
        for (const auto* list : {&items.equipment(), &items.elixirs(), &items.runes(), &items.pets(), &items.chests()})
            std::ranges::for_each(*list, addItem);
        for (int slotId = 7; slotId < 12; ++slotId)
            addItem(items.getItemDataBySlot(slotId));
        for (const int cultId : game::dic().cultIdsWithAvatars()) {
            add("avatar", cultId);
            for (const auto& worn : {items.getEquippedRunes(cultId), items.getEquippedPets(cultId)})
                for (const auto& each : worn)
                    addItem(each.itemData);
            for (int gender = 0; gender < 4; ++gender)
                if (const auto look = game::dic().getAvatarByCultAndGender(cultId, gender))
                    add("look", std::pair(SkinsManager::getInstance().isUnlocked(*look),
                                    SkinsManager::getInstance().isEquipped(*look)));
        }
        for (const auto& [medalId, state] : MedalsManager::getInstance().medalsById())
            add("medal", std::tuple(medalId, state.rankId, state.isRewardTaken));
        for (const auto& chest : TimerChestsManager::getInstance().timerChests())
            add("chest", std::pair(chest->itemData()->artifactId(), chest->isLocked()));
        for (const auto& quest : DailyQuestsManager::getInstance().dailyQuests())
            add("quest", Codec::toText(quest));
        for (int id = 1; id < 2100; ++id) {
            if (const int level = SpellsManager::getInstance().getSpellLevel(id))
                add("spell", std::pair(id, level));
            if (const int value = TriggersManager::getInstance().getTriggerValue(id))
                add("counter", std::pair(id, value));
            if (ContentLockManager::getInstance().isLocked(id))
                add("locked", id);
            if (SubscriptionsManager::getInstance().getActiveSubscriptionData(id))
                add("subscription", id);
        }
        add("rating", RatingManager::getInstance().userRating());
        add("spins", SlotsManager::getInstance().slotMachineTicketCount());
        return text;
    }
};

TEST_F(BrokenLineTest, theClientKnowsAfterwardsWhatItWouldAfterAStart) {
    using Kind = proto::common::reward::Id;
    constexpr int RING = 7; // Of the belt.
    ASSERT_TRUE(comeHome());
    order("rich", "now");
    items.moveToWaist(items.elixirs().front()->artifactId(), RING, {});
    items.equipRune(items.runes().front(), 1, {}, {});
    settle();
    const std::string before = knowledge();

    server.setMute(true);
    items.upgradeItem(items.equipment().front(), {}, {});
    items.moveToBag(items.getItemDataBySlot(RING), {});
    items.equipRune(items.pets().front(), 2, {}, {});
    items.unequipRune(items.getEquippedRunes(1).front().itemData, {}, {});
    give(Kind::GIVE_AVATAR_SKIN, {1, 1});
    { sandbox::game::Ledger(server, player()).subscribe(1, 86'400); }
    { sandbox::game::Ledger(server, player()).learnSpell(1, 3); }
    order("chest", "504");
    order("spins", "3");
    order("rating", "1600");
    order("quests", "done");
    EXPECT_EQ(knowledge(), before) << "nobody has told";

    breakTheLine();
    const std::string after = knowledge();
    game.isStarted = false;
    Core::reinit();
    ASSERT_TRUE(until([this] { return isRunning(); }));
    DailyQuestsManager::getInstance().updateQuests(); // As the home screen does.
    settle();
    EXPECT_EQ(after, knowledge());
}

TEST_F(BrokenLineTest, whatIsKnownAlreadyIsNoNews) {
    ASSERT_TRUE(comeHome());
    host->cutLines();
    server.orders().at("chest").second("501"); // This server tells again what it told a broken line.
    settle();
    EXPECT_EQ(std::ranges::count(screens.log, std::string("show ") + ScreenNames::OPEN_CHEST), 1);

    order("rich", "now");
    std::vector<std::string> news;
    const auto listen = [&](platform::EventDispatcher& manager, std::initializer_list<std::string_view> types) {
        for (const auto type : types)
            manager.addEventListener(type, {listener.get(), [&, type] { news.emplace_back(type); }});
    };
    using Items = ItemsManager;
    listen(items, {Items::INVENTORY_CHANGED, Items::NEW_ITEM, Items::ITEM_REMOVED, Items::WAIST_SLOT_UNLOCKED,
                      Items::EQUIPPED_RUNES_AND_PETS_CHANGED});
    listen(user, {UserManager::RESOURCES_CHANGED, UserManager::SKILLS_CHANGED, UserManager::USER_INFO_CHANGED});
    listen(MedalsManager::getInstance(), {MedalsManager::MEDAL_CHANGED});
    listen(SkinsManager::getInstance(), {SkinsManager::SKINS_CHANGED});
    listen(SpellsManager::getInstance(), {SpellsManager::SPELL_LEVEL_CHANGED});
    listen(TriggersManager::getInstance(), {TriggersManager::TRIGGERS_CHANGED});
    listen(ContentLockManager::getInstance(), {ContentLockManager::CONTENT_LOCKS_CHANGED});
    listen(RatingManager::getInstance(), {RatingManager::USER_RATING_VALUE_CHANGED});
    breakTheLine();
    EXPECT_THAT(news, testing::IsEmpty());
}

TEST_F(BrokenLineTest, theUpdateThatItSwallowedIsFetched) {
    ASSERT_TRUE(comeHome());
    const auto asked = [this] { return web.requests(sandbox::web::WebHost::DICTIONARIES).size(); };
    const size_t askedBefore = asked();
    breakTheLine();
    EXPECT_EQ(asked(), askedBefore) << "nothing is new";

    const auto yesterdays = std::make_shared<proto::Dictionary>(*game::dic().dictionary());
    yesterdays->itemArtikuls = {};
    game::dic().setDictionary(yesterdays, "en");
    server.on<proto::main::getDictionaries>([](auto&, const auto&, auto& answer) {
        answer.add_dicts()->set_lang_code("en");
        answer.mutable_dicts(0)->set_file_name("dictionary_ru.bin"); // Its words tell it from the old one.
    });
    server.setMute(true);
    order("rich", "now");
    ASSERT_TRUE(items.runes().empty());
    breakTheLine();
    ASSERT_TRUE(until([] { return game::dic().getText("button.back") == "Назад"; }));
    settle();
    EXPECT_FALSE(items.runes().empty()) << "the old one did not know them";
    breakTheLine();
    EXPECT_EQ(asked(), askedBefore + 1);
}

TEST_F(BrokenLineTest, whoChangesHisMindBeforeTheAnswersGetsWhatHeWishedLast) {
    ASSERT_TRUE(comeHome());
    order("rich", "now");
    settle();
    const auto potion = items.elixirs().front();
    host->setLine({.leastDelay = 1'000, .mostDelay = 1'000});
    for (int i = 0; i < 2; ++i) {
        items.moveToWaist(potion->artifactId(), 7, {});
        items.moveToBag(potion, {});
    }
    loop.advance(20'000);
    EXPECT_FALSE(player().belt.contains(7));
    EXPECT_EQ(items.getItemDataBySlot(7), nullptr);
}

/// Who leaves his avatar's page and is back before the answer sees the potion where it was.
TEST_F(BrokenLineTest, whoMovesAPotionTwiceReadsOfNoError) {
    ASSERT_TRUE(comeHome());
    order("rich", "now");
    screen.log.clear();
    const auto potion = items.elixirs().front();
    items.moveToWaist(potion->artifactId(), 7, {});
    items.moveToWaist(potion->artifactId(), 7, {});
    settle();
    items.moveToBag(potion, {});
    items.moveToBag(potion, {});
    settle();
    EXPECT_THAT(screen.log, testing::IsEmpty());
}

TEST_F(BrokenLineTest, howeverManyLinesBreakBeforeTheAnswersAllIsAskedOnceOnEach) {
    ASSERT_TRUE(comeHome());
    int asked = 0;
    server.on<proto::daily::getActiveIntervalRewards>([&](auto& call, const auto&, auto&) {
        call.isAsking = true;
        ++asked;
    });
    host->setLine({.leastDelay = 1'000, .mostDelay = 1'000});
    for (int lines = 1; lines < 6; ++lines) {
        asked = 0;
        host->cutLines();
        loop.advance(1'800); // There, logged in, asked; no answer yet.
        EXPECT_EQ(asked, 1) << lines;
    }
}

/// After a long duel the server repeats hundreds of events, and on such a line one frame of 200 is the last.
TEST_F(BrokenLineTest, whoWasToldMuchGetsInAgainOnABadLine) {
    ASSERT_TRUE(comeHome());
    for (int i = 0; i < 1'000; ++i)
        server.tell(user.userId(), proto::main::ContentUnlockedEvent());
    host->setLine({.cuts = 0.005});
    breakTheLine();
}

} // namespace
