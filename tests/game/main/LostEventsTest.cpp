#include "game/combat/model/PveManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/SlotsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "tests/game/main/UnluckyClient.h"

using namespace game::managers;
using namespace game::navigation;

namespace {

/// The server does what the player asks for, and never tells what came of it.
class LostEventsTest : public tests::UnluckyClient {
protected:
    LostEventsTest() : UnluckyClient(1) {}

    static constexpr int CULT = 1;

    ItemsManager& items = ItemsManager::getInstance();
    ScreenManager& screens = ScreenManager::getInstance();

    template <class Params, class... Args>
    void open(const char* name, const Args&... args) {
        screens.openScreenByName(name, std::make_shared<Params>(args...));
        ASSERT_TRUE(runToScreen(name));
        pause();
    }
    game::data::SelectedRuneData wornRune() const { return {items.getEquippedRunes(CULT).front().itemData, CULT}; }
};

TEST_F(LostEventsTest, shutNobodyInAndNothingStaysWrong) {
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    server->orders().at("rich").second("now");
    server->orders().at("gift").second("now");
    SlotsManager::getInstance().checkTime();
    ASSERT_TRUE(runUntil([&] { return items.runes().size() > 4 && SlotsManager::getInstance().hasDailyReward(); }));
    run(3);
    ASSERT_TRUE(goHome()) << "what is new has been told of";

    const auto openShop = [&](const char* tab) { open<ShopScreenParams>(ScreenNames::SHOP, tab); };
    const struct {
        const char* what;
        std::function<void()> open;
        std::vector<std::string> taps;
    } cases[] = {
        {"a card grows",
            [&] { open<UpgradeSpellScreenParams>(ScreenNames::UPGRADE_SPELL, items.getEquipmentByArtikul(111)); },
            {"Upgrade"}},
        {"a pet stays at home", [&] { open<PetsScreenParams>(ScreenNames::PETS, *items.getAnyPet()); },
            {"Leave at home"}},
        {"it goes along", [] {}, {"Take along"}},
        {"a rune is put on", [&] { open<RunesScreenParams>(ScreenNames::RUNES, *items.getAnyRune()); },
            {"Put on", "Put on"}},
        {"it grows", [&] { open<RunesScreenParams>(ScreenNames::RUNES, wornRune()); },
            {"Actions", "Upgrade for certain", "Upgrade"}},
        {"it is taken off", [] {}, {"Take off", "Take off"}},
        {"it breaks", [&] { open<RunesScreenParams>(ScreenNames::RUNES, *items.getAnyRune()); },
            {"Actions", "Break", "Break", "Break"}},
        {"a chest is bought", [&] { openShop("chests"); }, {"Wooden chest", "Buy"}},
        {"the day's gift", [&] { openShop("loginRewards"); }, {"Take"}},
        {"the wheels", [&] { openShop("slots"); }, {"Spin"}},
        {"a quest of the day",
            [&] {
                ASSERT_TRUE(goHome());
                server->orders().at("quests").second("done");
                pause();
            },
            {"Take"}},
    };
    for (const auto& [what, open, taps] : cases) {
        SCOPED_TRACE(what);
        open();
        server->setMute(true);
        for (const auto& text : taps) {
            tap(text);
            pause();
        }
        EXPECT_TRUE(runUntil([&] { return isTouchable(); }, 15));
        server->behave(); // What is lost stays so.
        gameHost->cutLines();
        pause();
        expectBothSidesToAgree();
    }
}

TEST_F(LostEventsTest, aCampaignsDuelBeginsAlsoWhenNobodySaysSo) {
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    pause();
    server->loseEvents(proto::combat::ModId::MODULE_ID, proto::combat::EventIds::COMBAT_STARTED, 1);
    game::combat::PveManager::getInstance().startPveCombat(2);
    EXPECT_TRUE(runToScreen(ScreenNames::COMBAT, 30));
}

} // namespace
