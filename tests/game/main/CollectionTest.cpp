#include "corelib/console/Console.h"
#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatManager.h"
#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/user/UserScreen.h"
#include "game/ui/buttons/PlayButton.h"
#include "proto/items.pb.h"
#include "sandbox/game/Ledger.h"
#include "tests/game/main/DuelClient.h"

#include <regex>

using game::combat::Combat;
using game::combat::CombatSkills;

class CollectionTest : public tests::DuelClient {
protected:
    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome());
        pause();
    }
    sandbox::game::Player& player() { return *server->findPlayer(game::managers::UserManager::getInstance().userId()); }
    void give(int artikulId, int count = 1) {
        sandbox::game::Ledger(*server, player()).giveItem(artikulId, count);
        pause();
    }
    void setBalance(int coins, int rubies) {
        player().balance = {coins, rubies};
        game::managers::UserManager::getInstance().requestGetBalance();
        pause();
    }
    static void openCard(int artikulId) {
        game::navigation::ScreenManager::getInstance().openScreenByName(game::navigation::ScreenNames::UPGRADE_SPELL,
            std::make_shared<game::navigation::UpgradeSpellScreenParams>(
                game::managers::ItemsManager::getInstance().getEquipmentByArtikul(artikulId)));
    }
    /// The way into the arena, from the home screen on; one screen further with each.
    void play(const char* next) {
        const game::ui::PlayButton* button = nullptr;
        ASSERT_TRUE(runUntil([&] {
            button = tests::findView<game::ui::PlayButton>(display->stage());
            return button && isTouchable();
        })) << screen();
        const auto place = button->bounds(&display->stage());
        tap(place.x + place.width / 2, place.y + place.height / 2);
        ASSERT_TRUE(runToScreen(next)) << screen();
        run(0.5);
    }
};

TEST_F(CollectionTest, whoeverPaysForAnAvatarIsThankedAtOnce) {
    constexpr int LOVE = 3, HATE = 4, LAST_CARD_OF_HATE = 145;
    const auto openPageOf = [this](int cultId) {
        game::navigation::ScreenManager::getInstance().openScreenByName(game::navigation::ScreenNames::AVATAR_INFO,
            std::make_shared<game::navigation::AvatarInfoScreenParams>(cultId));
        ASSERT_TRUE(runToScreen("avatarInfo"));
        run(1);
    };
    {
        sandbox::game::Ledger::Rewards rubies;
        rubies.Add()->set_reward_id(proto::common::reward::Id::RESOURCES);
        for (const int amount : {0, 200})
            rubies[0].add_params(amount);
        sandbox::game::Ledger(*server, player()).give(rubies);
    }
    openPageOf(LOVE);
    EXPECT_FALSE(isShown("Get now")) << "she comes by herself";
    press(platform::Key::BACK);
    run(1);
    openPageOf(HATE);
    takePicture("avatar_closed");
    tap("Get now");
    run(2);
    takePicture("avatar_offer");
    tap("200");
    ASSERT_TRUE(runToText("Thank you")) << shownText();
    run(2);
    takePicture("avatar_bought");
    EXPECT_TRUE(player().findItem(LAST_CARD_OF_HATE));
}

TEST_F(CollectionTest, aPetArrivesWithItsNameAndItsCard) {
    constexpr int FALCON = 402, WHOLE = 10;
    give(FALCON, WHOLE - 1);
    run(3);
    EXPECT_FALSE(isShown("Grey falcon"));
    give(FALCON);
    ASSERT_TRUE(runToText("Grey falcon", 10)) << shownText();
    run(2);
    takePicture("new_pet");
}

TEST_F(CollectionTest, aCardHasGrownAlsoWhenNobodyTellsOfIt) {
    give(111, 2);
    play("user");
    tap("Lunge");
    pause();
    server->loseEvents(proto::items::ModId::MODULE_ID, proto::items::EventIds::NEW_ARTIFACT, 1);
    tap("Upgrade");
    EXPECT_TRUE(runToText("Level 2", 30));
    EXPECT_TRUE(isTouchable());
}

TEST_F(CollectionTest, whoWaitsForHisCardCannotPayTwiceWhenTheLineBreaks) {
    provoke("Error while downloading file");
    give(111, 20);
    play("user");
    tap("Lunge");
    pause();
    server->setMute(true);
    tap("Upgrade");
    pause();
    server->setMute(false);
    gameHost->setLine({.leastDelay = 1'000, .mostDelay = 1'000});
    gameHost->cutLines();
    run(0.1);
    ASSERT_TRUE(runUntil([this] { return isTouchable(); }, 20));
    EXPECT_EQ(game::managers::ItemsManager::getInstance().getEquipmentByArtikul(111)->level(), 2)
        << "he would tap once more";
}

TEST_F(CollectionTest, whatHasGrownAndWhatIsWornGoesAlongIntoTheDuel) {
    give(111, 2);
    play("user");
    takePicture("user");
    tap("Lunge");
    pause();
    ASSERT_EQ(screen(), "upgradeSpell");
    takePicture("card");
    server->misbehave<proto::items::upgradeItem>({.times = 1, .errorCode = -201});
    tap("Upgrade");
    pause();
    press(platform::Key::BACK); // Coins are lacking, says the server.
    pause();
    EXPECT_TRUE(isTouchable());
    EXPECT_TRUE(isShown("Level 1"));
    tap("Upgrade");
    gameHost->cutLines();
    EXPECT_TRUE(runToText("Level 2"));
    takePicture("card_grown");
    goBack();
    pause();

    const display::Point firstPotion{176, 780}, emptyPlace{306, 780};
    tap(firstPotion.x, firstPotion.y);
    tap(emptyPlace.x, emptyPlace.y);
    pause();
    EXPECT_TRUE(player().belt.empty());
    tap(emptyPlace.x, emptyPlace.y); // Shows what could be there.
    run(0.5);
    takePicture("potions");
    server->misbehave<proto::items::equipElixirToBelt>({.times = 1, .errorCode = -202});
    tap("+25 health");
    pause();
    press(platform::Key::BACK);
    pause();
    EXPECT_TRUE(player().belt.empty());
    tap("+25 health");
    pause();
    EXPECT_EQ(player().belt.size(), 1u);

    play("pvpMatcher");
    ASSERT_TRUE(runUntil(isInGame)) << screen();
    const auto& own = Combat::getCurrent()->model()->instantPlayers().leftPlayer();
    EXPECT_EQ(own.getUserSkillValue(CombatSkills::ATTACK), 12) << "ten that everybody has, two of the card";
    EXPECT_EQ(own.spells().pureSpells().front()->level(), 2);
    EXPECT_EQ(own.spells().consumables().size(), 1u);
    EXPECT_EQ(own.spells().runes().size(), 1u);
    EXPECT_TRUE(own.spells().pet());

    corelib::Console::executeCommand("godmode on");
    ASSERT_TRUE(runUntil(isOwnTurn, 90));
    pause();
    const auto potion = own.spells().consumables().front();
    const int left = potion->castCount();
    game::combat::Combat::getCurrent()->controller()->requester()->castSpell(potion->spellKey(), {}, {}, {});
    EXPECT_TRUE(runToText("I don't need it now")) << "who is well keeps his potion, and hears why";
    takePicture("potion_needless");
    EXPECT_EQ(potion->castCount(), left);
}

TEST_F(CollectionTest, anAvatarCanBePlayedWithItsLastCard) {
    for (const int card : {121, 122, 123, 124})
        give(card);
    play("user");
    EXPECT_TRUE(isShown("4/5"));
    tap("4/5");
    ASSERT_TRUE(runToText("Cards: 4/5")) << screen();
    ASSERT_TRUE(runUntil([this] { return isTouchable(); }));
    pause();
    takePicture("avatar");
    press(platform::Key::BACK);
    ASSERT_TRUE(runUntil([] { return screen() == "user"; })) << screen();
    pause();
    press(platform::Key::BACK);

    give(125);
    ASSERT_TRUE(runToText("All cards are yours"));
    run(3);
    takePicture("avatar_complete");
    game::dic().chooseLocale("ru");
    EXPECT_TRUE(runToText("Новый аватар"));
    EXPECT_TRUE(isShown("теперь на вашей стороне")) << shownText();
    game::dic().chooseLocale("en");
    tap("Continue");
    ASSERT_TRUE(goHome()) << screen();
    EXPECT_TRUE(player().announcements.empty());
    // Once he has won on the map.
    { sandbox::game::Ledger(*server, player()).setTrigger(sandbox::game::Trigger::UNTRAINED + 2, 0); }
    pause();
    play("user");
    tap(348, 960);
    pause();
    EXPECT_TRUE(isShown("Joy"));
    EXPECT_EQ(player().cultId, 1) << "looking is free";
    play("pvpMatcher");
    EXPECT_EQ(player().cultId, 2);
}

TEST_F(CollectionTest, aCardThatHasGrownSaysItsNewPrice) {
    give(112, 2);
    openCard(112);
    ASSERT_TRUE(runToText("Shield wall"));
    ASSERT_TRUE(runToText("\n18\n")) << shownText();
    tap("Upgrade");
    ASSERT_TRUE(runToText("Level 2"));
    EXPECT_TRUE(runToText("\n17\n")) << shownText();
}

TEST_F(CollectionTest, whoBuysCoinsForHisCardPaysWithThem) {
    give(111, 2);
    setBalance(0, 22);
    openCard(111);
    ASSERT_TRUE(runToText("Upgrade\n2\n")) << "rubies, for want of coins: " << shownText();
    setBalance(900, 1);
    tap("Upgrade");
    EXPECT_TRUE(runToText("Level 2", 10)) << shownText();
    EXPECT_EQ(game::managers::UserManager::getInstance().resources().coins(), 850);
}

TEST_F(CollectionTest, whoCanPayWithRubiesIsNotSentToTheBankWhileThePriceIsOnItsWay) {
    give(111, 20);
    setBalance(0, 100);
    openCard(111);
    ASSERT_TRUE(runToText("Upgrade\n2\n")) << shownText();
    server->misbehave<proto::items::getConvertedPrice>({.delayMilliseconds = 4'000});
    tap("Upgrade");
    ASSERT_TRUE(runToText("Level 2", 10)) << shownText();
    tap("Upgrade");
    EXPECT_FALSE(isShown("Not enough")) << shownText();
    ASSERT_TRUE(runToText("Upgrade\n5\n")) << shownText();
    run(1); // He reads it.
    tap("Upgrade");
    EXPECT_TRUE(runToText("Level 3", 10)) << shownText();
}

TEST_F(CollectionTest, whoseCoinsComeWhileHisFingerIsOnThePriceInRubiesPaysNeither) {
    constexpr display::Point BUTTON{1450, 970};
    give(111, 2);
    setBalance(0, 100);
    openCard(111);
    ASSERT_TRUE(runToText("Upgrade\n2\n")) << shownText();
    pause();
    player().balance = {900, 100};
    game::managers::UserManager::getInstance().requestGetBalance();
    finger(platform::PointerEvent::DOWN, BUTTON);
    ASSERT_TRUE(runToText("Upgrade\n50\n")) << shownText();
    finger(platform::PointerEvent::UP, BUTTON);
    pause();
    EXPECT_EQ(player().balance[0], 900);
    tap("Upgrade");
    EXPECT_TRUE(runToText("Level 2", 10)) << "now he has read it";
}

/// After a chest this screen opens by itself, with "Upgrade" where "Next" was.
TEST_F(CollectionTest, whoTapsOnBuysNothingThatHeHasNotRead) {
    const display::Point button{1450, 970};
    give(112, 100);
    const auto card = [] { return game::managers::ItemsManager::getInstance().getEquipmentByArtikul(112); };
    game::navigation::ScreenManager::getInstance().openScreenByName(game::navigation::ScreenNames::UPGRADE_SPELL,
        std::make_shared<game::navigation::UpgradeSpellScreenParams>(
            card(), game::navigation::UpgradeSpellScreenParams::COMES_BY_ITSELF));
    ASSERT_TRUE(runToScreen("upgradeSpell"));
    touch(button.x, button.y);
    run(2);
    EXPECT_EQ(card()->level(), 1);

    touch(button.x, button.y);
    ASSERT_TRUE(runUntil([&] { return card()->level() == 2 && isTouchable(); }));
    touch(button.x, button.y);
    pause();
    EXPECT_EQ(card()->level(), 2);
    EXPECT_EQ(screen(), "upgradeSpell");
}

/// With what the console can do: each screen shows what the player has.
TEST_F(CollectionTest, anotherLanguageAndAnotherSessionReachWhatIsOpen) {
    auto& screens = game::navigation::ScreenManager::getInstance();
    const auto open = [&](const char* name, std::shared_ptr<game::navigation::BaseScreenParams> params = nullptr) {
        game::dic().chooseLocale("en");
        pause();
        screens.openScreenByName(name, std::move(params));
        ASSERT_TRUE(runToScreen(name)) << name;
        pause();
        game::dic().chooseLocale("ru");
        const std::regex word("[A-Za-z]{3}");
        runUntil([&] { return !std::regex_search(shownText(), word); });
        pause();
        const std::string text = shownText();
        EXPECT_FALSE(std::regex_search(text, word)) << name << ": " << text;
    };
    using game::navigation::ScreenNames;
    const auto card = game::managers::ItemsManager::getInstance().getEquipmentByArtikul(111);
    open(ScreenNames::USER);
    open(ScreenNames::USER, std::make_shared<game::screens::UserScreenParams>("consumables"));
    open(ScreenNames::AVATAR_INFO, std::make_shared<game::navigation::AvatarInfoScreenParams>(3));
    open(ScreenNames::UPGRADE_SPELL, std::make_shared<game::navigation::UpgradeSpellScreenParams>(card));
    for (const char* name : {ScreenNames::RUNES, ScreenNames::PETS, ScreenNames::SKINS}) {
        open(name);
        game::core::Core::reinit();
        pause();
        ASSERT_TRUE(runToHome()) << name;
        pause();
    }
}
