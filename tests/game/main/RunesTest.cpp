#include "game/data/ItemsUtils.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/ItemsManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/navigation/ScreenParams.h"
#include "game/screens/user/runes/AvatarEquippedThings.h"
#include "game/screens/user/runes/AvatarWithRunesView.h"
#include "game/screens/user/runes/RuneInfoView.h"
#include "game/screens/user/runes/RunesAvatarsList.h"
#include "game/screens/user/runes/UserRunesList.h"
#include "platform/formats/Archive.h"
#include "proto/common.pb.h"
#include "proto/dictionary.pb.h"
#include "proto/dictionary/avatars.pb.h"
#include "proto/items.pb.h"
#include "sandbox/Files.h"
#include "sandbox/game/Ledger.h"
#include "sandbox/game/modules/Modules.h"
#include "tests/game/main/DuelClient.h"
#include "toolkit/popup/PopupOrganizer.h"

#include <algorithm>

using namespace game::managers;
using namespace game::navigation;
using game::ScreenNames;
using game::data::ItemsUtils;
using game::data::SelectedRuneData;
using Trouble = sandbox::game::GameServer::Trouble;

namespace {

/// A player with plenty of everything dresses his avatars.
class RunesTest : public tests::ClientTest {
protected:
    static constexpr int CULT = 1;

    ItemsManager& items = ItemsManager::getInstance();
    ScreenManager& screens = ScreenManager::getInstance();

    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome()) << shownText();
        server->orders().at("rich").second("now");
        ASSERT_TRUE(runUntil([&] { return items.runes().size() > 4 && !items.pets().empty(); }));
        ASSERT_TRUE(runUntil([&] { return screens.currentScreenName() == ScreenNames::AVATAR_INFO; }));
        ASSERT_TRUE(goHome()) << "the new avatars have been told of";
    }
    template <class Params, class... Args>
    void open(const char* name, const Args&... args) {
        screens.openScreenByName(name, std::make_shared<Params>(args...));
        ASSERT_TRUE(runToScreen(name));
        pause();
    }
    template <class Command>
    void next(const Trouble& trouble) {
        provoke("RequestError");
        server->misbehave<Command>(trouble);
    }
    /// Taps, and waits until the game can be used again.
    void act(const std::string& button) {
        tap(button);
        run(0.2);
        EXPECT_TRUE(runUntil([&] { return isTouchable(); })) << button;
        pause();
    }
    void tapView(const display::DisplayObject& view) {
        const auto middle = view.localToGlobal({view.width() / 2, view.height() / 2});
        tap(middle.x, middle.y);
    }
    size_t wornRunes() const { return items.getEquippedRunes(CULT).size(); }
    ItemsManager::ItemPtr lastWorn() const { return items.getEquippedRunes(CULT).back().itemData; }
};

TEST_F(RunesTest, WhoTapsTwiceGivesARuneOnce) {
    open<RunesScreenParams>(ScreenNames::RUNES, *items.getAnyRune());
    act("Put on");
    tap("Put on");
    ASSERT_TRUE(runUntil([&] { return isTouchable(); }));
    touch(1450, 970);
    pause();
    EXPECT_FALSE(toolkit::PopupOrganizer::hasOpenObjects()) << shownText();
}

TEST_F(RunesTest, ARuneIsWornGrowsAndBreaks) {
    open<RunesScreenParams>(ScreenNames::RUNES, *items.getAnyRune());
    const size_t before = wornRunes(), all = items.runes().size() + before;
    const auto giveToFirst = [&] {
        act("Put on"); // The rune's own button; then the avatar is chosen.
        act("Put on");
    };
    next<proto::items::equipRune>({.times = 1, .cutAfter = 2}); // The line breaks within the answer.
    giveToFirst();
    EXPECT_EQ(wornRunes(), before + 1);
    takePicture("runes_worn");

    // Events may be faster than the answer.
    next<proto::items::upgradeRune>({.times = 1, .areEventsFirst = true});
    act("Actions");
    takePicture("runes_actions");
    const int level = lastWorn()->level();
    tap("Upgrade for certain");
    tap("Upgrade");
    ASSERT_TRUE(runUntil([&] { return lastWorn()->level() > level && isTouchable(); }));
    touch(1450, 970); // The next one has another price, which he has not read.
    pause();
    EXPECT_EQ(lastWorn()->level(), level + 1);
    next<proto::items::unequipRune>({.times = 1, .errorCode = -3});
    tap("Take off");
    run(0.1);
    act("Take off");
    EXPECT_EQ(wornRunes(), before + 1);
    press(platform::Key::BACK); // The notice of it.
    pause();
    act("Take off");
    EXPECT_EQ(wornRunes(), before);
    EXPECT_EQ(items.runes().size(), all - before);

    act("Actions");
    tap("Break");
    run(0.1);
    act("Break");
    ASSERT_TRUE(isShown("Break the rune?"));
    takePicture("runes_break");
    act("Break");
    EXPECT_EQ(items.runes().size() + wornRunes(), all - 1);
    EXPECT_FALSE(isShown("Break the rune?"));

    while (wornRunes() < size_t(ItemsUtils::countPlaces(CULT, false)))
        open<RunesScreenParams>(ScreenNames::RUNES, *items.getAnyRune()), giveToFirst();
    open<RunesScreenParams>(ScreenNames::RUNES, *items.getAnyRune());
    giveToFirst();
    EXPECT_TRUE(isShown("No free place"));
    takePicture("runes_no_place");

    // With the last rune the screen goes too, and does not come back.
    while (const auto rune = items.getAnyRune()) {
        items.destroyRune(rune->itemData, rune->isEquipped());
        run(0.5);
    }
    const auto isAway = [this] { return screens.currentScreenName() != ScreenNames::RUNES && isTouchable(); };
    EXPECT_TRUE(runUntil(isAway));
    screens.openScreenByName(ScreenNames::RUNES);
    pause();
    EXPECT_TRUE(runUntil(isAway));
}

TEST_F(RunesTest, WhoTakesARuneOffIsLetGoWhenItIsOffAlsoIfNobodyTellsOfIt) {
    open<RunesScreenParams>(ScreenNames::RUNES, SelectedRuneData{lastWorn(), CULT});
    const size_t before = wornRunes();
    act("Actions");
    server->setMute(true);
    act("Take off");
    tap("Take off");
    run(0.2);
    ASSERT_TRUE(runUntil([&] { return isTouchable(); }, 15));
    EXPECT_EQ(wornRunes(), before - 1) << "he would tap once more";
}

/// From a screen that covers the actions of the first one.
TEST_F(RunesTest, WhoOpensAnotherRuneMakesThatOneStronger) {
    open<RunesScreenParams>(ScreenNames::RUNES, SelectedRuneData{items.runes().front()});
    act("Actions");
    const int other = items.runes().back()->artifactId();
    open<RunesScreenParams>(ScreenNames::RUNES, SelectedRuneData{items.runes().back()});
    act("Actions");
    tap("Upgrade for certain");
    tap("Upgrade");
    pause();
    const auto& runes = items.runes();
    EXPECT_EQ((*std::ranges::find(runes, other, &game::data::ItemData::artifactId))->level(), 2);
}

/// Where runes grow for coins.
TEST_F(RunesTest, WhoBuysCoinsForHisRuneReadsThatItCostsThem) {
    const std::string packed = sandbox::readFile(CONTENT_FOLDER "/dictionaries/dictionary_en.bin");
    proto::main::DictionaryData content;
    ASSERT_TRUE(content.ParseFromString(platform::inflateZlib(packed).value()));
    for (auto& level : *content.mutable_rune_levels()) {
        level.clear_price();
        level.add_price(50);
    }
    webHost.putDictionary("dictionary_en.bin", platform::deflateZlib(content.SerializeAsString()));
    sandbox::game::announceDictionaries(*server);
    pause();

    auto& balance = server->findPlayer(UserManager::getInstance().userId())->balance;
    balance = {0, 100};
    UserManager::getInstance().requestGetBalance();
    open<RunesScreenParams>(ScreenNames::RUNES, SelectedRuneData{items.runes().front()});
    act("Actions");
    ASSERT_TRUE(runToText("Try\n2\n")) << shownText();
    balance = {900, 100};
    UserManager::getInstance().requestGetBalance();
    EXPECT_TRUE(runToText("Try\n50\n", 5)) << shownText();
}

TEST_F(RunesTest, WhatIsLookedAtStandsStillWhileItsPanelsChange) {
    open<RunesScreenParams>(ScreenNames::RUNES, *items.getAnyRune());
    const auto placeOfRune = [this] {
        const auto* info = tests::findView<game::screens::RuneInfoView>(display->stage());
        return info->localToGlobal({info->width() / 2, info->height() / 2});
    };
    const auto place = placeOfRune();
    for (const bool isComing : {true, false}) {
        if (isComing)
            tap("Actions");
        else
            press(platform::Key::BACK);
        for (int i = 0; i < 12; ++i, run(0.05)) {
            EXPECT_EQ(placeOfRune().x, place.x);
            EXPECT_EQ(placeOfRune().y, place.y);
        }
    }
}

TEST_F(RunesTest, TheAvatarThatShallGetTheRuneIsInSight) {
    const int lastCult = game::dic().cultIdsWithAvatars().back();
    const auto rune = items.runes().front();
    items.equipRune(rune, lastCult, {}, {});
    ASSERT_TRUE(runUntil([&] { return !items.getEquippedRunes(lastCult).empty(); }));
    open<RunesScreenParams>(ScreenNames::RUNES, SelectedRuneData{rune, lastCult}); // The list shows its end.
    const auto* bag = tests::findView<game::screens::UserRunesList>(display->stage());
    tapView(*tests::findView<game::screens::RuneSlot>(*bag));
    act("Put on");
    takePicture("runes_whose");
    const auto* list = tests::findView<game::screens::RunesAvatarsList>(display->stage());
    const auto* first = tests::findView<game::screens::AvatarWithRunesView>(*list);
    EXPECT_EQ(first->cultId(), list->selectedCultId());
    EXPECT_GT(first->bounds(list).y, 0);
}

TEST_F(RunesTest, APetGoesToTheAvatarWhosePlaceWasFree) {
    constexpr int OTHER_CULT = 3;
    screens.openScreenByName(ScreenNames::USER);
    ASSERT_TRUE(runToScreen(ScreenNames::USER));
    pause();
    const auto places = tests::findView<game::screens::AvatarEquippedPets>(display->stage());
    places->setSelectedCultId(OTHER_CULT);
    run(0.1);
    tapView(*places);
    ASSERT_TRUE(runToScreen(ScreenNames::PETS));
    pause();
    const auto worn = [&] { return items.getEquippedPets(OTHER_CULT); };
    act("Take along");
    ASSERT_EQ(worn().size(), 1u);
    const int pet = worn().front().itemData->artifactId();
    server->loseEvents(proto::items::ModId::MODULE_ID, proto::items::EventIds::RUNE_UNEQUIPPED, 1);
    tap("Leave at home");
    EXPECT_TRUE(runUntil([&] { return worn().empty() && isTouchable(); }, 15)) << "also when nobody tells of it";
    pause();
    takePicture("pets_left_at_home");
    act("Take along");
    ASSERT_EQ(worn().size(), 1u) << "the button means the avatar that shines";
    EXPECT_EQ(worn().front().itemData->artifactId(), pet) << "it is still the one that is looked at";
}

/// The new line tells of the move at once, and answers later.
TEST_F(RunesTest, WhoCanTouchAPetAfterABrokenLineReadsWhereItIs) {
    constexpr int OTHER_CULT = 3; // Nobody goes along with it yet.
    open<PetsScreenParams>(ScreenNames::PETS, SelectedRuneData{items.pets().front()}, OTHER_CULT);
    next<proto::items::equipRune>({.times = 1, .cutAfter = 2});
    gameHost->setLine({.leastDelay = 500, .mostDelay = 500});
    tap("Take along");
    ASSERT_TRUE(runUntil([&] { return isTouchable(); }));
    EXPECT_TRUE(isShown("Leave at home"));
}

TEST_F(RunesTest, APetGoesAlongIsFedAndALookIsPutOn) {
    const auto worn = [this] { return items.getEquippedPets(CULT); };
    while (!worn().empty())
        open<PetsScreenParams>(ScreenNames::PETS, SelectedRuneData{worn().front().itemData, CULT}),
            act("Leave at home");
    const auto pet = items.pets().front();
    open<PetsScreenParams>(ScreenNames::PETS, SelectedRuneData{pet});

    auto& owner = *server->findPlayer(UserManager::getInstance().userId());
    auto& hunger = std::ranges::find(owner.items, pet->artifactId(), &sandbox::game::Item::id)->hunger;
    hunger = pet->maxSatiety();
    act("Take along");
    EXPECT_TRUE(isShown("Your pet is hungry"));
    takePicture("pets_hungry");
    press(platform::Key::BACK);
    pause();
    hunger = 0;
    next<proto::items::equipRune>({.times = 1, .areEventsFirst = true});
    act("Take along");
    ASSERT_EQ(worn().size(), 1u);
    EXPECT_TRUE(isShown("Leave at home"));

    sandbox::game::tireThings(*server, owner, {}); // As a duel does.
    pause();
    EXPECT_EQ(worn().front().itemData->satiety(), pet->maxSatiety() - 1);
    takePicture("pets_worn");
    act("Feed");
    EXPECT_EQ(worn().front().itemData->satiety(), pet->maxSatiety());
    EXPECT_FALSE(isShown("Feed"));

    const auto look = game::dic().getAvatarByCultAndGender(CULT, 1);
    sandbox::game::Ledger::Rewards gift;
    gift.Add()->set_reward_id(proto::common::reward::Id::GIVE_AVATAR_SKIN);
    gift[0].add_params(CULT);
    gift[0].add_params(1);
    { sandbox::game::Ledger(*server, owner).give(gift); }
    for (int i = 0; i < 2; ++i) { // It is announced at home.
        run(3);
        ASSERT_TRUE(goHome());
    }
    open<SkinsScreenParams>(ScreenNames::SKINS, look);
    takePicture("skins_new");
    act("Put on");
    EXPECT_EQ(UserManager::getInstance().avatarId(), look->avatar_id());
    EXPECT_FALSE(isShown("Put on"));
}

} // namespace
