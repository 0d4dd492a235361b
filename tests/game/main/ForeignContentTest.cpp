#include "game/core/Core.h"
#include "game/dictionary/DictionariesManager.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/screens/combat/PveNodeInfoWindow.h"
#include "proto/Dictionary.h"
#include "proto/dictionary/campaign.pb.h"
#include "sandbox/game/Ledger.h"
#include "tests/game/main/ClientTest.h"

#include <regex>

using game::navigation::ScreenManager;
using game::navigation::ScreenNames;

namespace {

/// A player whose server has content that was made before this client: it lacks what only ours has added.
class ForeignContentTest : public tests::ClientTest {
protected:
    static constexpr const char* TEXTS[] = {"info_window.offer_expired.description", "items.first_of_day",
        "items.quality.many.1", "items.quality.many.2", "items.quality.many.3", "items.quality.many.4",
        "shop.no_offers", "tournament.train_button"};
    static constexpr const char* PARAMETERS[] = {"combat.pve.repeated_win_experience"};
    static constexpr const char* ANIMATIONS[] = {"avatar_info.light", "matcher.clash"};
    static constexpr const char* PICTURES = "avatar_info.dusk|card.rim|combat.(count|field|progressbar|timer)_bg|"
                                            "daily_quests.progressbar|matcher.(fog|ribbon|shade|timer)|"
                                            "mini_ratings.cup|news.emblem.(gift|story)|pve_dialogue.band|"
                                            "rating.(progress_line|shade)|rewards.halo|"
                                            "settings.emblem.(main|merge|nick|promo)|tournament.frame";

    static void forgetOurAdditions() {
        const auto whole = game::dic().dictionary();
        const auto foreign = std::make_shared<proto::Dictionary>(*whole);
        const auto without = [&](auto& table, const auto& names) {
            auto records = table.records();
            for (const char* name : names)
                EXPECT_EQ(records.erase(name), 1U) << name;
            table = {whole, std::move(records)};
        };
        without(foreign->texts, TEXTS);
        without(foreign->parameters, PARAMETERS);
        without(foreign->animations, ANIMATIONS);
        auto pictures = whole->arts.records();
        std::erase_if(
            pictures, [](const auto& each) { return std::regex_match(std::string(each.first), std::regex(PICTURES)); });
        foreign->arts = {whole, std::move(pictures)};
        game::dic().setDictionary(foreign, "en");
        game::dic().dispatchEventWith(game::dictionary::DictionariesManager::PROCESSED);
    }
    sandbox::game::Player& player() { return *server->findPlayer(game::managers::UserManager::getInstance().userId()); }
    void look(const std::string& name) {
        pause();
        takePicture("foreign_" + name);
        const std::regex key("[a-z_]+(\\.[a-z_0-9]+)+");
        EXPECT_FALSE(std::regex_search(shownText(), key)) << name << ":\n" << shownText();
    }
};

} // namespace

TEST_F(ForeignContentTest, showsNoKeysAndKeepsNothingBack) {
    start();
    ASSERT_TRUE(runToHome()) << shownText();
    player().contentLock.clear();
    player().wonCombats = {1, 2, 3};
    constexpr int JOY = 2;
    { sandbox::game::Ledger(*server, player()).setTrigger(sandbox::game::Trigger::UNTRAINED + JOY, 1); }
    player().cultId = JOY;
    game::core::Core::reinit();
    pause();
    ASSERT_TRUE(runToHome()) << shownText();
    forgetOurAdditions();
    look(ScreenNames::MAIN);
    for (const char* name : {ScreenNames::SHOP, ScreenNames::TOURNAMENT, ScreenNames::RATING, ScreenNames::MINI_RATINGS,
             ScreenNames::USER, ScreenNames::MEDALS, ScreenNames::SETTINGS, ScreenNames::NEWS}) {
        ScreenManager::getInstance().openScreenByName(name);
        look(name);
        ASSERT_TRUE(goHome());
    }

    platform::create<game::screens::PveNodeInfoWindow>(game::dic().getPveCombat(3))->open();
    look("place");
    EXPECT_TRUE(isShown("Rewards")) << "though this place is won";
    closeWindows();

    server->orders().at("chest").second("501");
    ASSERT_TRUE(runUntil([] { return ScreenManager::getInstance().currentScreenName() == ScreenNames::OPEN_CHEST; }));
    look("chest");
}
