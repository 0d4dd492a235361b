#include "game/dictionary/DictionariesManager.h"
#include "game/managers/BillingManager.h"
#include "game/managers/EventsManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/RatingManager.h"
#include "game/managers/ShopManager.h"
#include "game/managers/UserManager.h"
#include "tests/game/main/UnluckyClient.h"

#include <cstdlib>

using namespace game::managers;
using sandbox::game::Trigger;

namespace {

/// The server dies at any moment of what the player has begun, and comes back with what it wrote down. KILLS=40 lets it
/// die as often in each deed.
class KilledServerTest : public tests::UnluckyClient {
protected:
    KilledServerTest() : UnluckyClient(1) {
        provoke();
        openStore();
    }

    using Things = std::vector<int>;
    struct Deed {
        const char* name;
        std::function<void()> prepare;
        std::function<void()> begin;
        std::function<int()> sign;      ///< Another one when it is done,
        std::function<Things()> things; ///< and then these have changed as well.
    };

    sandbox::game::Player& player() { return *server->findPlayer(UserManager::getInstance().userId()); }
    int countOf(int artikulId) {
        int count = 0;
        for (const auto& item : player().items)
            count += item.artikulId == artikulId ? item.count : 0;
        return count;
    }
    Things purse() { return player().balance; }
    Things allThings() {
        Things all = purse();
        for (const auto& item : player().items)
            all.push_back(item.count);
        for (const auto& chest : player().timerChests)
            all.push_back(chest.artikulId);
        return all;
    }
    void order(const std::string& name, const std::string& value) {
        server->orders().at(name).second(value);
        run(2);
    }

    static constexpr int SILVER_CHEST = 502;
    static std::shared_ptr<game::data::ItemData> chest() {
        for (const auto& each : ItemsManager::getInstance().chests())
            if (each->artikulId() == SILVER_CHEST)
                return each;
        return nullptr;
    }
    static BaseShopManager::ItemPtr potion() { return ShopManager::getInstance().premiumItems().front(); }

    std::vector<Deed> deeds{
        {"buys a potion", [] {}, [] { ShopManager::getInstance().buyItem(potion(), true); },
            [this] { return countOf(potion()->artikulId()); }, [this] { return purse(); }},
        {"opens a chest", [this] { order("chest", std::to_string(SILVER_CHEST)); },
            [] { ItemsManager::getInstance().requestOpenContainer(chest(), {}, {}); },
            [this] { return player().triggers[Trigger::CHESTS_OPENED]; }, [this] { return allThings(); }},
        {"takes another name",
            [this] {
                player().isNickChanged = true; // The first one is free.
                player().balance[1] += 50;
            },
            [this] {
                UserManager::getInstance().requestChangeUserInfo(
                    {.nick = "Ash" + std::to_string(below(1'000'000))}, {}, {});
            },
            [this] { return int(std::hash<std::string>()(player().nick)); }, [this] { return purse(); }},
        {"takes the race's reward", [this] { player().race = {.finishedPlace = 1, .finishedPoints = 500}; },
            [] { RatingManager::getInstance().takeMiniRatingRewards({}, {}); },
            [this] { return player().race.finishedPlace; }, [this] { return allThings(); }},
        {"takes what came with news",
            [this] {
                order("announce", "47");
                ASSERT_TRUE(runUntil([] { return EventsManager::getInstance().isDisplayingEvent(); }));
            },
            [] {
                auto& events = EventsManager::getInstance();
                events.getEventReward(events.currentEvent());
            },
            [this] {
                return int(std::ranges::count(
                    player().announcements, true, [](const auto& each) { return each.areGiftsTaken; }));
            },
            [this] { return allThings(); }},
    };
};

TEST_F(KilledServerTest, whatThePlayerHasBegunIsDoneWhollyOrNotAtAll) {
    const char* wished = std::getenv("KILLS");
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    for (const auto& [name, prepare, begin, sign, things] : deeds)
        for (int i = 0; i < (wished ? std::atoi(wished) : 2); ++i) {
            const int moment = below(600);
            SCOPED_TRACE(std::string(name) + ", killed after " + std::to_string(moment) + " ms");
            pause();
            prepare();
            const int signBefore = sign();
            const auto thingsBefore = things();
            begin();
            run(moment / 1000.0);
            stopServer();
            run(below(3));
            startServer();
            EXPECT_EQ(sign() != signBefore, things() != thingsBefore)
                << testing::PrintToString(thingsBefore) << testing::PrintToString(things());
            run(20);
            ASSERT_TRUE(goHome(150)) << shownText();
            run(10);
            expectBothSidesToAgree();
            ASSERT_FALSE(HasFailure());
        }
}

TEST_F(KilledServerTest, whoHasPaidIsServedOnce) {
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    for (const int moment : {30, 150, 300, 600}) {
        SCOPED_TRACE(moment);
        pause();
        const int diamonds = purse()[1];
        BillingManager::getInstance().buyPaymentOption(game::dic().getPaymentOption(11), false);
        tap("Pay");
        run(moment / 1000.0);
        stopServer();
        run(12);
        startServer();
        run(30);
        ASSERT_TRUE(goHome(150)) << shownText();
        EXPECT_EQ(purse()[1], diamonds + 80);
        expectBothSidesToAgree();
    }
}

} // namespace
