#include "game/combat/CombatView.h"
#include "game/combat/model/CheaterManager.h"
#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatScreenParams.h"
#include "game/combat/model/PveManager.h"
#include "game/combat/players/CombatSpellHint.h"
#include "game/combat/tutorial/TutorialHintCastSpell.h"
#include "game/combat/tutorial/TutorialTapHint.h"
#include "game/managers/UserManager.h"
#include "game/navigation/ScreenManager.h"
#include "game/navigation/ScreenNames.h"
#include "game/ui/windows/NoticeWindows.h"
#include "proto/Amounts.h"
#include "proto/combat.pb.h"
#include "proto/dictionary/campaign.pb.h"
#include "tests/game/main/DuelClient.h"

#include <optional>

namespace tests {

using game::combat::Combat;
using game::combat::CombatField;
using game::combat::PveManager;
using game::combat::TutorialHint;
using game::combat::TutorialHintCastSpell;
using game::combat::TutorialTapHint;

using TutorialTest = DuelClient;

TEST_F(TutorialTest, firstCombatsAreWonByTheirHints) {
    start();
    ASSERT_TRUE(runToHome());
    for (const int combatId : {1, 2}) {
        PveManager::getInstance().startPveCombat(combatId);
        ASSERT_TRUE(runUntil(isInGame));
        std::optional<display::Point> fieldPlace;
        int lessons = 0;
        for (int step = 0; step < 200 && isInGame(); ++step) {
            if (const auto* shown = findView<TutorialHint>(display->stage())) {
                run(0.5);
                const auto hint = std::static_pointer_cast<const TutorialHint>(shown->shared_from_this());
                const int hintId = hint->record()->hint_id();
                const auto place = findView<CombatField>(display->stage())->localToGlobal({0, 0});
                EXPECT_NEAR(place.x, fieldPlace.value_or(place).x, 2) << "Lifted, not moved: " << hintId;
                EXPECT_NEAR(place.y, fieldPlace.value_or(place).y, 2) << "Lifted, not moved: " << hintId;
                fieldPlace = place;
                takePicture("tutorial_" + std::to_string(hintId));
                followHint();
                ++lessons;
                EXPECT_TRUE(runUntil([&] { return hint->isDisposed(); })) << "hint " << hintId;
            } else {
                act();
            }
            run(0.5);
        }
        EXPECT_FALSE(isInGame());
        EXPECT_GE(lessons, 2) << "A lucky move may win before the last one; combat " << combatId;
        ASSERT_TRUE(runUntil([] { return !Combat::hasCurrent(); }));
        run(1);
    }
}

TEST_F(TutorialTest, aHintStaysUntilItCanBeRead) {
    start();
    ASSERT_TRUE(runToHome());
    PveManager::getInstance().startPveCombat(1);
    const auto isShown = [this] { return findView<TutorialTapHint>(display->stage()) != nullptr; };
    ASSERT_TRUE(runUntil([&] { return isShown() && findView<CombatField>(display->stage())->fieldFilled(); }));
    tap(860, 900); // Whoever is still tapping through what came before.
    run(0.5);
    EXPECT_TRUE(isShown());
    platform::create<game::ui::InfoWindow>()->open();
    run(1);
    for (int taps = 0; taps < 2; ++taps, run(0.1)) // The first one closes the window.
        touch(860, 900);
    run(0.5);
    EXPECT_TRUE(isShown());
    tap(860, 900);
    run(0.5);
    EXPECT_FALSE(isShown());
}

TEST_F(TutorialTest, whoTapsOnceTooOftenOpensNothing) {
    constexpr double POTION_X = 860, POTION_Y = 873;
    constexpr int BRIDGE = 4, GATE = 5;
    start();
    ASSERT_TRUE(runToHome());
    server->findPlayer(game::managers::UserManager::getInstance().userId())->wonCombats = {1, 2, 3, 4};
    for (const int combatId : {BRIDGE, GATE}) {
        const auto dialogue = std::make_shared<game::combat::PveDialogueScreenParams>(combatId);
        if (PveManager::combatHasDialogue(combatId))
            game::navigation::ScreenManager::getInstance().openScreenByName(
                game::navigation::ScreenNames::PVE_DIALOGUE, dialogue);
        else
            PveManager::getInstance().startPveCombat(combatId);
        const auto isPotionOpen = [this] {
            return !findViews<game::combat::CombatSpellHint>(display->stage()).empty();
        };
        const auto isToBeRead = [this] { return isShown("Touch to continue"); };
        ASSERT_TRUE(runUntil(isToBeRead));
        for (int taps = 0; isToBeRead() && taps < 40; ++taps, run(0.25))
            touch(POTION_X, POTION_Y);
        for (int more = 0; more < 2; ++more, run(0.25)) { // The duel may still be on its way.
            touch(POTION_X, POTION_Y);
            EXPECT_FALSE(isPotionOpen()) << combatId << ", tap " << more;
        }
        takePicture("tapped_" + std::to_string(combatId));
        ASSERT_TRUE(runUntil(isInGame));
        game::combat::CheaterManager::getInstance().requestAdminCombatAction(
            proto::combat::adminCombatAction::request::ActionType::WIN);
        ASSERT_TRUE(runUntil([] { return !Combat::hasCurrent(); }));
        ASSERT_TRUE(goHome());
    }
}

/// As it does when the program began anew in the turn in which he has cast it.
TEST_F(TutorialTest, whoIsToldToCastWhatRechargesIsFree) {
    start();
    ASSERT_TRUE(runToHome());
    server->findPlayer(game::managers::UserManager::getInstance().userId())->wonCombats = {1, 2, 3};
    PveManager::getInstance().startPveCombat(4);
    const auto isToldToCast = [this] { return findView<TutorialHintCastSpell>(display->stage()) != nullptr; };
    for (int step = 0; step < 30 && !isToldToCast(); ++step, run(1))
        followHint();
    ASSERT_TRUE(isToldToCast());
    proto::combat::playerChanges::SpellChanges cast;
    proto::Amounts::add(*cast.mutable_spell_skills(), proto::combat::SpellSkills::SS_CURR_COOLDOWN, 3);
    for (const auto& spell : Combat::getCurrent()->model()->instantPlayers().leftPlayer().spells().pureSpells())
        spell->applyChanges(cast);
    followHint();
    run(1);
    takePicture("tutorial_recharges");
    EXPECT_FALSE(isToldToCast());
}

TEST_F(TutorialTest, whoLetsHisTurnPassSeesWhatTheOpponentDoes) {
    start();
    ASSERT_TRUE(runToHome());
    PveManager::getInstance().startPveCombat(1);
    const auto isTaught = [this] { return findView<TutorialHint>(display->stage()) != nullptr; };
    ASSERT_TRUE(runUntil(isTaught));
    ASSERT_TRUE(runUntil([] { return !isOwnTurn(); }, 90));
    EXPECT_FALSE(isTaught());
}

} // namespace tests
