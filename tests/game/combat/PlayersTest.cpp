/*
 * Checks what a duel shows of its two players: their numbers, effects, speech, tooltips, the sign
 * of the turn and the fall of the loser. After start() and runToHome() a test opens an invented
 * duel with showDuel() and lets time run. Changes then come in by three ways: change() alters the
 * models directly, calls on the view start one display, and messages from the test server pass
 * through the client like real ones. Results are read from the texts on the screen, from the
 * models, or from where things lie.
 */
#include "display/TextField.h"
#include "game/combat/animation/CombatActionManager.h"
#include "game/combat/model/CombatSkills.h"
#include "game/combat/players/PlayersView.h"
#include "game/combat/speech/EmotionView.h"
#include "game/combat/speech/ScriptTextView.h"
#include "game/ui/GameImage.h"
#include "sandbox/game/combats/CombatMessages.h"
#include "skeleton/Skeleton.h"
#include "tests/game/combat/DuelStage.h"
#include "tests/game/main/DuelClient.h"

namespace tests {

using game::combat::CombatActionManager;
using game::combat::CombatMessageData;
using game::combat::CombatSkills;
using game::combat::PlaybackStep;

class PlayersTest : public DuelStage {
protected:
    // The message goes straight to the view, and its side is set here because it isn't part of the
    // JSON.
    void say(const std::string& json, bool isLeft) {
        const auto message = CombatMessageData::parse(json);
        message->actorIsLeftPlayer = isLeft;
        view->showCombatMessage(message);
    }
    /// Where this is to be read in the duel.
    display::Rectangle placeOf(const std::string& text) const { return placeOf(text, *view); }

private:
    // Goes down through nested containers and gives the bounds in the view's coordinates, so
    // results can be compared with each other. The text must match as a whole. An empty rectangle
    // means that it wasn't found.
    display::Rectangle placeOf(const std::string& text, const display::Container& container) const {
        display::Rectangle place;
        for (const auto& child : container.children())
            if (const auto* field = dynamic_cast<const display::TextField*>(child.get());
                field && field->text() == text)
                return field->bounds(view.get());
            else if (const auto* inner = dynamic_cast<const display::Container*>(child.get()); inner && place.isEmpty())
                place = placeOf(text, *inner);
        return place;
    }
};

// The view has been given no players here and still has to call itself ready.
TEST_F(PlayersTest, nobodyIsWaitedForBeforeHeIsKnown) {
    start();
    ASSERT_TRUE(runToHome());
    EXPECT_TRUE(platform::create<game::combat::PlayersView>()->isReadyToShow()) << "The duel opens with them.";
}

TEST_F(PlayersTest, changesAreToldWhereTheyHappen) {
    start();
    ASSERT_TRUE(runToHome());
    showDuel(gameInfo());
    run(2);
    EXPECT_TRUE(isShown("82/100"));

    // The left mana goes from 46 to 76, the right health from 82 to 58. The deltas and the new
    // total must be readable together after 0.4 seconds, and two seconds later the delta is gone.
    change(true, CombatSkills::MANA, 30);
    change(false, CombatSkills::HEALTH, -24);
    run(0.4);
    takePicture("players_change");
    EXPECT_TRUE(isShown("+30"));
    EXPECT_TRUE(isShown("-24"));
    EXPECT_TRUE(isShown("58/100"));
    run(2);
    EXPECT_FALSE(isShown("+30"));

    // From 82 this leaves 2, the "2/100" that is looked for below.
    change(true, CombatSkills::HEALTH, -80);
    run(0.7);
    takePicture("players_dying");
    EXPECT_TRUE(placeOf("2/100").intersection(placeOf("-80")).isEmpty()) << "Now the number counts most.";
}

TEST_F(PlayersTest, whatLiesOnThemIsShownBesideThem) {
    start();
    ASSERT_TRUE(runToHome());
    auto info = gameInfo();
    // Three effects on either side, with 3, 12 and 60 turns left, so that numbers of one and of
    // two digits stand next to each other.
    for (auto& player : *info.mutable_players()) {
        addLongEffect(player, 1, 130, 3);
        addLongEffect(player, 2, 230, 12);
        addLongEffect(player, 3, 330, 60);
        addRunes(player);
    }
    showDuel(info);
    run(2);
    takePicture("players_effects");

    // All of this is piled on at once: the left shield goes from 2 to 4, which is its maximum, the
    // right one to 3, and the right health to 2.
    change(true, CombatSkills::STUN, 1);
    change(true, CombatSkills::SHIELD, 2);
    change(false, CombatSkills::SHIELD, 1);
    change(false, CombatSkills::HEALTH, -80);
    view->showEmotion(true, 2);
    view->showEmotion(false, 3);
    run(1.3);
    takePicture("players_stun");
    say(R"({"view": "bubble", "elements": [{"type": "text", "key": "duel.speech.hurt.1", "size": 22}],
            "params": {"time": 2500, "target": "meC"}})",
        false);
    say(R"({"view": "bubble", "elements": [{"type": "image", "key": "combat.cast_spell"},
                                           {"type": "text", "key": "matcher.hint.1", "size": 20}],
            "params": {"time": 0, "target": "f", "layout": "h"}})",
        false);
    say(R"({"view": "delta", "elements": [{"type": "text", "key": "duel.speech.proud.1", "size": 26}],
            "params": {"time": 2500, "target": "meC"}})",
        true);
    run(0.6);
    takePicture("players_speech");
    const auto sign = CombatActionManager::getActionView(CombatActionManager::PLAYER_STUN)->area();
    const auto spoken = placeOf("How do you like that?");
    // This has to come first: if either were missing, the intersection would be empty too and the
    // next check would pass for nothing.
    EXPECT_FALSE(sign.isEmpty() || spoken.isEmpty());
    EXPECT_TRUE(spoken.intersection(sign).isEmpty()) << "What he suffers stays readable.";
}

TEST_F(PlayersTest, aBlowIsToldAsItStrikes) {
    using proto::combat::EventIds;
    using sandbox::game::CombatMessages;
    constexpr int LUNGE = 11, LUNGES_BLOW = 110;
    start();
    ASSERT_TRUE(runToHome());
    const auto info = gameInfo();
    showDuel(info);
    run(2);
    const int me = info.players(0).user_id(), him = info.players(1).user_id();
    // Sent by the server to the user, so it takes the client's whole way, unlike change().
    const auto tell = [&](int eventId, const google::protobuf::Message& event) {
        server->tell(me, proto::combat::ModId::MODULE_ID, eventId, &event);
    };
    proto::combat::SpellCastedEvent cast;
    cast.set_actor_user_id(me);
    cast.mutable_spell_key()->set_spell_id(LUNGE);
    auto& blow = *cast.add_applied_effects();
    blow.set_effect_type(proto::combat::effectApplied::EffectType::MODIFYING_EFFECT);
    blow.set_effect_id(LUNGES_BLOW);
    auto& change = *blow.add_user_changes();
    change.set_user_id(him);
    // The list ends at HEALTH, with the wound of 18 as its last entry and zeros before it.
    for (int id = 1; id <= CombatSkills::HEALTH; ++id)
        change.add_delta_skills(id == CombatSkills::HEALTH ? -18 : 0);
    // The numbers are sent ahead of the cast, so the client has them by the time the blow is
    // played.
    const auto strike = [&] {
        for (const auto& number : CombatMessages::toll({.userId = him, .effectId = LUNGES_BLOW, .wounds = 18}))
            tell(EventIds::DEBUG_SPEECH, number);
        tell(EventIds::SPELL_CASTED, cast);
    };
    const auto numbers = [&] { return findViews<game::combat::ScriptTextView>(*view).size(); };
    // The lazy model changes when the blow is seen to land, the instant one when the message has
    // come. The checks below rest on that difference.
    const auto& opponent = model().lazyPlayers().rightPlayer();

    strike();
    // At the moment the number appears the health is still 82. It falls to 82 - 18 = 64 within the
    // next 0.2 seconds.
    ASSERT_TRUE(runUntil([&] { return numbers() == 1; }, 5));
    EXPECT_EQ(opponent.getUserSkillValue(CombatSkills::HEALTH), 82);
    run(0.2);
    EXPECT_EQ(opponent.getUserSkillValue(CombatSkills::HEALTH), 64) << "he flinches";
    takePicture("players_struck");
    ASSERT_TRUE(runUntil([&] { return numbers() == 0; }, 5));

    strike();
    // 64 - 18 = 46 in the instant model tells that the second blow has arrived. catchUp() then
    // brings the lazy model level without playing it.
    ASSERT_TRUE(
        runUntil([&] { return model().instantPlayers().rightPlayer().getUserSkillValue(CombatSkills::HEALTH) == 46; }));
    game::combat::Combat::getCurrent()->controller()->catchUp(); // Nobody sees this one.
    EXPECT_EQ(opponent.getUserSkillValue(CombatSkills::HEALTH), 46);
    strike();
    ASSERT_TRUE(runUntil([&] { return numbers() == 1; }, 5));
    // The third blow shows its own number. If the one from the skipped blow were still queued, it
    // would be on the screen by now or would have kept the count above zero.
    run(1.5);
    EXPECT_EQ(numbers(), 0u) << "no old one follows";
}

TEST_F(PlayersTest, everythingCanBeAskedWhatItIs) {
    start();
    ASSERT_TRUE(runToHome());
    auto info = gameInfo();
    addLongEffect(*info.mutable_players(0), 1, 130, 3);
    addRunes(*info.mutable_players(0));
    showDuel(info);
    run(2);
    const auto tapOn = [&](const toolkit::SmartDisplayObjectContainer& target, const char* picture) {
        // The middle of the target in its own coordinates, turned into the stage's, which tap()
        // takes.
        const auto place = target.localToGlobal({target.width() / 2, target.height() / 2});
        tap(place.x, place.y);
        run(0.3);
        takePicture(picture);
    };
    const auto& player = *view->playersView()->leftPlayer();
    tapOn(*player.getViewByUserSkill(CombatSkills::HEALTH), "tooltip_health");
    EXPECT_TRUE(isShown("When it is gone, the duel is lost"));
    tapOn(*player.getViewByUserSkill(CombatSkills::WILL), "tooltip_will");
    // A new tooltip takes the place of the last one, so the text about health must be gone.
    EXPECT_FALSE(isShown("When it is gone, the duel is lost"));
    tapOn(*player.longEffectsList()->getLongEffectByPosition(1), "tooltip_effect");
    EXPECT_TRUE(isShown("3 turns"));
    tapOn(*player.runesList()->getRuneForEffect(810), "tooltip_rune");
    tap(860, 30);

    // The id is the user's own, hence "You begin". Nothing waits for the end here, so the step is
    // empty.
    view->showCombatStart(info.players(0).user_id(), PlaybackStep("test", [] {}));
    run(3.3);
    takePicture("coin");
    EXPECT_TRUE(isShown("You begin"));
    run(3);
    EXPECT_FALSE(isShown("You begin"));
    tap(202, 1030); // The player's emotions.
    view->showEmotion(false, 1);
    run(0.5);
    takePicture("emotions");
}

TEST_F(PlayersTest, theSignOfATurnStaysHoweverOneTouchesWhatIsNotHis) {
    start();
    ASSERT_TRUE(runToHome());
    showDuel(gameInfo());
    run(1);
    const auto sign = view->add<game::combat::CombatStateIndicator>();
    // Joins the names of the pictures drawn at the moment, so two states of the sign can be
    // compared as text.
    const auto pictures = [&] {
        std::string all;
        for (const auto& slot : findView<skeleton::Skeleton>(*sign)->shownSlots())
            all += slot.picture + " ";
        return all;
    };
    run(1);
    sign->changeState(sign->RIGHT_PLAYER_TURN);
    run(2);
    const std::string opponents = pictures();
    sign->changeState(sign->LEFT_PLAYER_TURN);
    run(2);
    // The two turns have to look different, or the comparison at the end would prove nothing.
    EXPECT_NE(pictures(), opponents);

    sign->changeState(sign->RIGHT_PLAYER_TURN);
    // The first highlight comes before a single frame of the change has run. Others follow after
    // 0.1 or after 2 seconds, so they meet the sign both in motion and at rest.
    for (const double seconds : {0.1, 0.1, 0.3, 2.0, 0.1, 2.0}) {
        sign->highlightCurrentState();
        run(seconds);
    }
    EXPECT_EQ(pictures(), opponents);
}

TEST_F(PlayersTest, theLoserFallsAndTheOtherStays) {
    start();
    ASSERT_TRUE(runToHome());
    for (const bool isOpponentDead : {true, false}) {
        showDuel(gameInfo());
        run(2);
        // Both masks must be loaded before endGame() is called, for the fall begins with them.
        for (const char* mask : {"death_animation.mask_top", "death_animation.mask_bottom"})
            EXPECT_TRUE(game::ui::textureOf(mask)->isReady()) << "whoever falls would have hard edges";
        view->showEmotion(true, 1);
        view->showEmotion(false, 1);
        int ends = 0;
        view->endGame(isOpponentDead, PlaybackStep("test", [&] { ++ends; }));
        // Six times 0.4 seconds. The end may not have come after 2.0 seconds, when the last round
        // begins, and must have come once after 2.9.
        for (int i = 1; i <= 6; i++) {
            EXPECT_EQ(ends, 0);
            run(0.4);
            // Both players show an emotion at first. From the first look on just one may be left.
            EXPECT_EQ(findViews<game::combat::EmotionView>(*view).size(), 1u) << "the loser's goes with him";
            takePicture(std::string(isOpponentDead ? "victory_" : "defeat_") + std::to_string(i));
        }
        run(0.5);
        EXPECT_EQ(ends, 1);
        // The second round needs a new combat and a new view. Without this the first view would
        // stay on the stage, as showDuel() overwrites the pointer to it.
        endDuel();
    }
}

} // namespace tests
