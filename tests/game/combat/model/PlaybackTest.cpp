#include "corelib/Logger.h"
#include "game/combat/model/CombatUserData.h"
#include "game/combat/model/PVPManager.h"
#include "game/combat/model/PveManager.h"
#include "game/core/CombatManagerEvent.h"
#include "game/core/ServerRequester.h"
#include "platform/Error.h"
#include "proto/main.pb.h"
#include "tests/game/combat/model/DuelSession.h"
#include "tests/game/combat/model/WildEvents.h"

namespace tests {

namespace {

using Phase = proto::combat::CombatPhase;
using game::navigation::ScreenManager;
using proto::combat::EventIds;

constexpr int HEALTH = CombatSkills::HEALTH;

class PlaybackTest : public DuelSession {
protected:
    /// My turn ends with a swap, his begins.
    void tellMyTurn() {
        tellTurn(me, {0, 0}, {1, 0});
        tellPhase(Phase::CPH_END_TURN, me);
        tellPhase(Phase::CPH_START_TURN, HIM);
        tellPhase(Phase::CPH_USER_ACTION, HIM);
    }
    void tellHisTurn() {
        tellTurn(HIM, {2, 2}, {2, 3});
        tellPhase(Phase::CPH_START_TURN, me);
        tellPhase(Phase::CPH_USER_ACTION, me);
    }
    /// There is a duel that has just begun, whenever it is asked for.
    void serveGameInfo() {
        server.on<proto::combat::getGameInfo>([this](auto& call, const auto&, auto& answer) {
            call.isAsking = true;
            *answer.mutable_game_info() = gameInfo(false);
        });
        server.on<proto::combat::readyToCombat>([](auto&, const auto&, auto&) {});
    }
    /// The line is there again: the client has asked how the duel stands, and knows.
    void askAnew() {
        CombatManager::getInstance().refresh();
        bool isAnswered = false; // This one comes behind all others.
        game::ServerRequester::ask<proto::main::getUserState>([&] { isAnswered = true; });
        ASSERT_TRUE(until([&] { return isAnswered; }));
    }
    void expectAllIsShown() {
        for (const int userId : {me, HIM})
            EXPECT_EQ(shownSkill(userId, HEALTH), knownSkill(userId, HEALTH)) << userId;
        EXPECT_EQ(picture->settledField, Combat::getCurrent()->model()->field());
    }
};

TEST_F(PlaybackTest, ShowsOneThingAfterAnotherInTheServersOrder) {
    enterGame(gameInfo(false));
    EXPECT_EQ(picture->take(), (Log{"phase none me"}));
    tellReady();
    tellPhase(Phase::CPH_START_TURN, me);
    tellPhase(Phase::CPH_USER_ACTION, me);
    EXPECT_EQ(picture->take(), (Log{"coin me"}));
    EXPECT_FALSE(picture->areActionsAllowed);
    picture->completeStep();
    EXPECT_EQ(picture->take(), (Log{"phase start me", "phase action me"}));
    EXPECT_TRUE(picture->areActionsAllowed);

    tellMyTurn();
    EXPECT_FALSE(picture->areActionsAllowed) << "as soon as the next phase is announced";
    EXPECT_EQ(picture->take(), (Log{"clear marks", "field me 2"})) << "my own swap was shown when I made it";
    EXPECT_EQ(knownSkill(me, HEALTH), 13);
    EXPECT_EQ(shownSkill(me, HEALTH), 10) << "until it has been seen";
    picture->completeAll();
    EXPECT_EQ(picture->take(), (Log{"phase end me", "phase start him", "phase action him"}));
    expectAllIsShown();

    tellHisTurn();
    picture->completeAll();
    EXPECT_EQ(picture->take(), (Log{"swap (2, 2)(2, 3)", "field him 2", "phase start me", "phase action me"}));
    EXPECT_TRUE(picture->areActionsAllowed);
    expectAllIsShown();
}

TEST_F(PlaybackTest, TellsASpellWithAllThatComesOfIt) {
    enterGame(gameInfo());
    picture->take();
    proto::combat::SpellCastedEvent event;
    event.set_actor_user_id(HIM);
    event.mutable_spell_key()->set_spell_id(41);
    event.mutable_position()->set_x(4);
    *event.add_user_changes() = change(HIM, CombatSkills::MANA, -5);
    auto& effect = *event.add_applied_effects();
    effect.set_effect_id(77); // Nobody knows it: it wounds all the same.
    *effect.add_user_changes() = change(me, HEALTH, -4);
    effect.mutable_field_changes()->add_actions()->mutable_cells_changed()->mutable_target_cell()->set_cell_id(2);
    auto& triggered = *event.add_triggered_effects();
    triggered.set_user_id(unsigned(HIM));
    triggered.set_effect_id(78);
    triggered.mutable_delta_skills()->Resize(HEALTH, 1);
    tell(EventIds::SPELL_CASTED, &event);

    EXPECT_EQ(shownSkill(HIM, CombatSkills::MANA), 5);
    picture->completeStep();
    EXPECT_EQ(shownSkill(me, HEALTH), 10);
    picture->completeStep();
    EXPECT_EQ(shownSkill(me, HEALTH), 6);
    picture->completeAll();
    EXPECT_EQ(picture->take(),
        (Log{"clear marks", "spell him 41", "effect him 77 cast (4, 0)", "field him 1", "triggered him 78"}));
    expectAllIsShown();

    event.set_delay(2);
    event.set_delayed_spell_id(9);
    event.clear_applied_effects();
    event.clear_triggered_effects();
    tell(EventIds::SPELL_CASTED, &event);
    tellPhase(Phase::CPH_START_TURN, HIM, [](auto& phase) { phase.add_applied_delayed_spells(9); });
    proto::combat::DebugSpeechEvent speech;
    speech.set_user_id(HIM);
    for (const char* text : {R"({"view":"bubble","elements":[],"params":{"target":"meC"}})", "no json", "[1]",
             R"({"view":"bubble"})", R"({"view":5,"elements":[]})"}) {
        speech.set_text(text);
        tell(EventIds::DEBUG_SPEECH, &speech);
    }
    EXPECT_EQ(picture->take(),
        (Log{"clear marks", "delayed him 41 as 9", "phase start him", "struck him 9", "says him meC"}));
}

/// However long the field goes on with its signs.
TEST_F(PlaybackTest, TellsOfABlowAsItStrikes) {
    enterGame(gameInfo());
    picture->take();
    proto::combat::DebugSpeechEvent number;
    number.set_user_id(HIM);
    number.set_text(R"({"view":"delta","elements":[{"type":"text","key":"-47"}],"params":{"target":"meC"}})");
    proto::combat::TurnDoneEvent blow;
    blow.set_actor_user_id(me);
    *blow.mutable_field_changes()->add_actions()->mutable_cells_popped()->add_player_changes() =
        change(HIM, HEALTH, -4);
    blow.add_triggered_effects()->set_user_id(unsigned(me)); // A rune that answers to it.
    tell(EventIds::TURN_DONE, &blow);
    tell(EventIds::DEBUG_SPEECH, &number);
    tellPhase(Phase::CPH_END_TURN, me);
    EXPECT_EQ(picture->take(), (Log{"clear marks", "field me 1"}));
    picture->popSteps.clear(); // What the stones bring has arrived.
    EXPECT_EQ(picture->take(), (Log{"triggered me 0", "says him meC"}));
    picture->completeAll();
    EXPECT_EQ(picture->take(), Log{"phase end me"});

    proto::combat::TurnDoneEvent dressed; // It strikes nobody.
    dressed.set_actor_user_id(HIM);
    dressed.mutable_field_changes()->add_actions()->mutable_cells_changed();
    tell(EventIds::TURN_DONE, &dressed);
    tell(EventIds::DEBUG_SPEECH, &number);
    EXPECT_EQ(picture->take().back(), "field him 1");
    picture->completeAll();
    EXPECT_EQ(picture->take(), Log{"says him meC"});
}

/// The server tells each change with the sum after it. The picture may show them in another order than they happened.
TEST_F(PlaybackTest, EndsAtWhatTheServerToldInWhateverOrder) {
    enterGame(gameInfo());
    const auto health = [this](int delta, int sum) {
        auto changes = change(me, HEALTH, delta);
        changes.mutable_current_skills()->Resize(21, 10);
        changes.mutable_current_skills()->Set(HEALTH - 1, sum);
        return changes;
    };
    proto::combat::TurnDoneEvent event;
    event.set_actor_user_id(HIM);
    *event.mutable_field_changes()->add_actions()->mutable_cells_popped()->add_player_changes() = health(3, 13);
    *event.add_applied_effects()->add_user_changes() = health(-4, 7);
    const auto answer = health(-2, 11); // It came before the effect.
    auto& triggered = *event.add_triggered_effects();
    triggered.set_user_id(unsigned(me));
    *triggered.mutable_delta_skills() = answer.delta_skills();
    *triggered.mutable_current_skills() = answer.current_skills();
    tell(EventIds::TURN_DONE, &event);
    EXPECT_EQ(knownSkill(me, HEALTH), 7);
    picture->completeStep();
    picture->completeStep();
    EXPECT_EQ(shownSkill(me, HEALTH), 4) << "what the stones bring is still under way";
    picture->completeAll();
    EXPECT_EQ(shownSkill(me, HEALTH), 7);

    event.clear_applied_effects(); // One that got lost on the server's side.
    event.clear_triggered_effects();
    *event.mutable_field_changes()->mutable_actions(0)->mutable_cells_popped()->mutable_player_changes(0) =
        health(1, 5);
    tell(EventIds::TURN_DONE, &event);
    EXPECT_EQ(knownSkill(me, HEALTH), 5);
    picture->completeAll();
    EXPECT_EQ(shownSkill(me, HEALTH), 5);
}

TEST_F(PlaybackTest, AChangeWithoutItsSumIsNotTakenBack) {
    enterGame(gameInfo());
    const int before = knownSkill(me, HEALTH);
    proto::combat::TurnDoneEvent event;
    event.set_actor_user_id(HIM);
    auto& withSum = *event.add_applied_effects()->add_user_changes();
    withSum = change(me, HEALTH, 3);
    withSum.mutable_current_skills()->Resize(21, 10);
    withSum.mutable_current_skills()->Set(HEALTH - 1, before + 3);
    *event.add_applied_effects()->add_user_changes() = change(me, HEALTH, -5);
    tell(EventIds::TURN_DONE, &event);
    EXPECT_EQ(knownSkill(me, HEALTH), before - 2);
    picture->completeAll();
    EXPECT_EQ(shownSkill(me, HEALTH), before - 2);
}

/// Whatever goes wrong while a turn is being shown, the next is mine, and all values are there.
TEST_F(PlaybackTest, IsNeverStuck) {
    const std::vector<std::pair<const char*, std::function<void()>>> troubles{
        {"nothing", [this] { picture->completeAll(); }},
        {"the view forgets what it was to show", [this] { picture->skipPlayback(); }},
        {"an error escapes from it",
            [this] {
                picture->steps.clear();
                throw platform::Error("broken picture");
            }},
        {"it completes all twice",
            [this] {
                const auto seen = picture->steps;
                picture->completeAll();
                for (const auto& step : seen)
                    step.complete();
            }},
        {"it never answers", [] {}},
        {"it dies", [this] { picture->dispose(); }},
        {"a new one takes its place",
            [this] {
                const auto old = std::exchange(picture, platform::create<PictureLog>());
                Combat::getCurrent()->setView(picture);
                Combat::getCurrent()->controller()->handleViewEntered();
            }},
    };
    server.misbehave<proto::combat::getGameInfo>({.isIgnored = true}); // Nobody helps.
    for (const auto& [name, trouble] : troubles) {
        SCOPED_TRACE(name);
        picture = platform::create<PictureLog>();
        Combat::destroyCurrent();
        enterGame(gameInfo());
        tellMyTurn();
        picture->completeAll();
        picture->mishap = trouble;
        tellHisTurn();
        picture->mishap = nullptr;
        passTime(60);
        picture->completeAll();
        EXPECT_TRUE(Combat::getCurrent()->controller()->isLeftPlayerTurn());
        EXPECT_TRUE(picture->areActionsAllowed || picture->isDisposed());
        for (const int userId : {me, HIM})
            EXPECT_EQ(shownSkill(userId, HEALTH), 13);
    }
}

/// Nor by an error of its own, wherever that escapes.
TEST_F(PlaybackTest, GoesOnAfterAnErrorOfItsOwn) {
    /// What is being done can't be written down, once.
    struct FailingLog : corelib::ILoggerOutput {
        explicit FailingLog(std::string doing) : text(std::move(doing)) { corelib::Logger::registerOutput(this); }
        ~FailingLog() override { corelib::Logger::unregisterOutput(this); }
        void addMessage(const corelib::LoggerMessage& message) override {
            if (!text.empty() && message.body.find(text) != std::string::npos)
                throw platform::Error("no room while " + std::exchange(text, ""));
        }
        std::string text;
    };
    for (const char* doing :
        {"applyCurrentAction()", "pushAppliedEffects/applyCurrentAction,", "applyCurrentPhase()"}) {
        SCOPED_TRACE(doing);
        Combat::destroyCurrent();
        enterGame(gameInfo());
        {
            const FailingLog log(doing);
            tellHisTurn();
            tellPhase(Phase::CPH_USER_ACTION, me,
                [this](auto& event) { *event.add_applied_effects()->add_user_changes() = change(me, HEALTH, 2); });
            picture->completeAll();
            EXPECT_EQ(log.text, "");
        }
        EXPECT_TRUE(picture->areActionsAllowed);
        expectAllIsShown();
    }
}

/// The server, the line and the picture have all gone mad. As soon as they come to their senses the player can act, and
/// sees what is true; and nothing of a duel stays when it is over.
TEST_F(PlaybackTest, GoesOnWhateverItIsTold) {
    serveGameInfo();
    const auto isAt = [](CombatState::Id state) { return Combat::getState().currentStateId() == state; };
    const auto changePicture = [this] {
        std::exchange(picture, platform::create<PictureLog>())->dispose();
        Combat::getCurrent()->setView(picture);
        Combat::getCurrent()->controller()->handleViewEntered();
    };
    Combat::getState().addEventListener(CombatState::CHANGE, listener->whileAlive([&] {
        if (isAt(CombatState::GAME))
            changePicture();
    }));
    for (unsigned seed = 1; seed <= 25 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        WildEvents wild(seed, me, HIM);
        WildEvents::Event latest = wild.next();
        const std::vector<std::function<void()>> events{
            [&] { tell(latest.id, latest.message.get()); }, // Again.
            [&] { tellMyTurn(); },
            [&] { tellHisTurn(); },
            [&] { tellReady(); },
            [&] { tellGameOver(wild.below(2)); },
            [&] { tell(EventIds::COMBAT_STARTED); },
            [&] { picture->completeAll(); },
            [&] { picture->skipPlayback(); },
            [&] { changePicture(); },
            [&] { picture->mishap = [] { throw platform::Error("broken picture"); }; },
            [&] { passTime(wild.below(20)); },
            [&] {
                goAway();
                tell(latest.id, latest.message.get());
                comeBack(wild.below(10));
            },
            [&] {
                server.misbehave<proto::combat::doTurn>({.times = 1, .errorCode = -wild.below(8)});
                Combat::getCurrent()->controller()->requester()->swap({0, 0}, {1, 0}, {});
            },
            [&] {
                server.misbehave<proto::combat::getGameInfo>(
                    {.times = 1, .isTwice = wild.below(2) == 0, .areEventsFirst = wild.below(2) == 0});
                CombatManager::getInstance().requestGetGameInfo();
            },
        };
        for (int i = 0; i < 60; ++i) {
            if (const size_t step = size_t(wild.below(2 * int(events.size()))); step < events.size()) {
                events[step]();
                continue;
            }
            latest = wild.next();
            tell(latest.id, latest.message.get());
        }

        // The player comes to the next duel from wherever he is.
        picture->mishap = nullptr;
        tell(EventIds::COMBAT_STARTED);
        ASSERT_TRUE(until([&] { return isAt(CombatState::GAME) && shownScreen() == "combat"; })) << shownScreen();
        tellPhase(Phase::CPH_USER_ACTION, me);
        passTime(60);
        picture->completeAll();
        EXPECT_TRUE(picture->areActionsAllowed);
        expectAllIsShown();

        const std::weak_ptr<platform::Object> model = Combat::getCurrent()->model();
        const std::weak_ptr<platform::Object> controller = Combat::getCurrent()->controller();
        tellGameOver(true);
        picture->completeAll();
        EXPECT_TRUE(until([] { return shownScreen() == "combatResults" && !Combat::hasCurrent(); })) << shownScreen();
        EXPECT_TRUE(model.expired() && controller.expired());
        ScreenManager::getInstance().closeScreenByName("combatResults");
    }
}

TEST_F(PlaybackTest, WhatWasMissedCountsWithoutBeingShown) {
    enterGame(gameInfo());
    proto::combat::SpellCastedEvent delayed;
    delayed.set_actor_user_id(me);
    delayed.set_delay(2);
    delayed.set_delayed_spell_id(9);
    tell(EventIds::SPELL_CASTED, &delayed);
    tellMyTurn();
    goAway();
    tellTurn(HIM, {2, 2}, {2, 3});
    tellPhase(Phase::CPH_START_TURN, me, [](auto& phase) { phase.add_applied_delayed_spells(9); });
    tellPhase(Phase::CPH_USER_ACTION, me);
    comeBack(10);
    const Log seen = picture->take();
    EXPECT_THAT(seen, testing::Contains("struck me 9")) << "its sign would stay";
    EXPECT_EQ(seen.back(), "phase action me") << "and nothing of what he did";
    EXPECT_TRUE(picture->areActionsAllowed);
    expectAllIsShown();

    goAway(); // For a moment only: his move is still news.
    tellTurn(HIM, {2, 2}, {2, 3});
    comeBack(1);
    EXPECT_THAT(picture->take(), testing::Contains("field him 2"));

    for (int turn = 0; turn < 5; ++turn) { // The picture takes too long.
        tellMyTurn();
        tellHisTurn();
    }
    EXPECT_EQ(Combat::getCurrent()->controller()->isFarBehind(), false);
    picture->completeAll();
    expectAllIsShown();
    EXPECT_TRUE(picture->areActionsAllowed);
}

TEST_F(PlaybackTest, WhatNobodyToldAfterABrokenLineIsMadeGood) {
    auto info = gameInfo();
    bool isOver = false;
    server.on<proto::combat::getGameInfo>([&](auto& call, const auto&, auto& answer) {
        call.isAsking = true;
        if (isOver)
            answer.set_error_code(proto::combat::doTurn::Errors::GAME_NOT_FOUND);
        else
            *answer.mutable_game_info() = info;
    });
    enterGame(info);
    for (const int spellId : {8, 9}) {
        proto::combat::SpellCastedEvent delayed;
        delayed.set_actor_user_id(me);
        delayed.set_delay(2);
        delayed.set_delayed_spell_id(unsigned(spellId));
        tell(EventIds::SPELL_CASTED, &delayed);
    }
    info.mutable_players(1)->add_delayed_spells()->set_delayed_spell_id(9);
    picture->take();
    tellMyTurn(); // Then he moves, and nobody hears of it.
    info.set_turn_number(3);
    info.mutable_field()->mutable_rows(0)->mutable_cells(0)->set_cell_id(4);
    auto& player = *info.mutable_players(1);
    player.set_user_skills(HEALTH - 1, 4);
    player.add_long_effects()->set_long_effect_id(1);
    player.mutable_long_effects(0)->set_turns_left(3);
    player.mutable_long_effects(0)->mutable_effect_info()->set_effect_id(130);
    askAnew();
    EXPECT_EQ(knownSkill(me, HEALTH), 4);
    EXPECT_EQ(picture->take(), (Log{"clear marks", "field me 2"})) << "what is shown is not cut off";
    picture->completeAll();
    EXPECT_EQ(picture->take(),
        (Log{"phase end me", "phase start him", "phase action him", "phase action me", "struck me 8"}));
    expectAllIsShown();
    EXPECT_EQ(picture->settledField, FieldModel(info.field()));
    EXPECT_EQ(Combat::getCurrent()->model()->lazyPlayers().leftPlayer().longEffects().effects().size(), 1u);
    EXPECT_TRUE(picture->areActionsAllowed);

    isOver = true;
    askAnew();
    EXPECT_FALSE(Combat::hasCurrent()) << "nobody stays in a duel that is gone";
}

/// A server whose events come late tells in them what its answer held already. A question in my turn puts that right.
TEST_F(PlaybackTest, WhateverDoesNotFitIsMadeGoodInMyNextTurn) {
    constexpr int SPELL = 11;
    auto truth = gameInfo();
    for (const auto& [x, y] : {std::pair(0, 0), {2, 0}, {1, 1}}) // It makes a line when it comes down.
        truth.mutable_field()->mutable_rows(y)->mutable_cells(x)->set_cell_id(4);
    for (auto& player : *truth.mutable_players()) {
        auto& spell = *player.add_spells();
        spell.mutable_spell_key()->set_spell_id(SPELL);
        spell.set_level(1);
    }
    int asked = 0;
    server.on<proto::combat::getGameInfo>([&](auto& call, const auto&, auto& answer) {
        ++asked;
        call.isAsking = true;
        *answer.mutable_game_info() = truth;
    });
    const auto untilRefused = [&](const auto& ask) {
        bool isRefused = false;
        server.misbehave<proto::combat::doTurn>({.times = 1, .errorCode = -5});
        server.misbehave<proto::combat::castSpell>({.times = 1, .errorCode = -5});
        ask(*Combat::getCurrent()->controller()->requester(),
            platform::Callback<void()>(listener.get(), [&] { isRefused = true; }));
        EXPECT_TRUE(until([&] { return isRefused; }));
    };
    const std::vector<std::pair<const char*, std::function<void()>>> signs{
        {"other stones burst than those that lie there",
            [&] {
                proto::combat::TurnDoneEvent turn;
                turn.set_actor_user_id(HIM);
                auto& popped = *turn.mutable_field_changes()->add_actions()->mutable_cells_popped();
                popped.mutable_cell()->set_cell_id(5);
                popped.add_positions();
                tell(EventIds::TURN_DONE, &turn);
            }},
        {"he has other skills than we have counted",
            [&] {
                proto::combat::TurnDoneEvent turn;
                turn.set_actor_user_id(HIM);
                auto& changes = *turn.add_applied_effects()->add_user_changes();
                changes = change(HIM, HEALTH, -2);
                changes.mutable_current_skills()->Resize(21, 3);
                tell(EventIds::TURN_DONE, &turn);
            }},
        {"he casts a spell that is not ready",
            [&] {
                proto::combat::SpellCastedEvent cast;
                cast.set_actor_user_id(HIM);
                cast.mutable_spell_key()->set_spell_id(SPELL);
                auto& changes = *cast.add_user_changes();
                changes.set_user_id(HIM);
                auto& spell = *changes.add_spell_changes();
                *spell.mutable_spell_key() = cast.spell_key();
                spell.mutable_spell_skills()->Resize(proto::combat::SpellSkills::SS_CURR_COOLDOWN, 2);
                tell(EventIds::SPELL_CASTED, &cast);
                tell(EventIds::SPELL_CASTED, &cast);
            }},
        {"a turn that was over begins",
            [&] { tellPhase(Phase::CPH_START_TURN, me, [](auto& phase) { phase.set_turn_number(1); }); }},
        {"my swap is refused, though it makes a line",
            [&] { untilRefused([](auto& duel, const auto& refused) {
                      duel.swap({1, 0}, {1, 1}, refused);
                  }); }},
        {"my spell is refused, though it is ready",
            [&] { untilRefused([](auto& duel, const auto& refused) { duel.castSpell({}, {}, {}, refused); }); }},
    };
    for (const auto& [name, happen] : signs) {
        SCOPED_TRACE(name);
        Combat::destroyCurrent();
        truth.set_turn_number(1);
        enterGame(truth);
        tellPhase(Phase::CPH_USER_ACTION, HIM);
        asked = 0;
        happen();
        picture->completeAll();
        EXPECT_EQ(asked, 0) << "more of it may be on its way";
        for (int turn = 0; turn < 2; ++turn) {
            tellPhase(Phase::CPH_USER_ACTION, me, [&](auto& phase) { truth.set_turn_number(phase.turn_number()); });
            EXPECT_TRUE(until([&] { return asked == 1 && picture->settledField == FieldModel(truth.field()); }));
            for (int i = 0; i < 5; ++i) { // The server does not agree with itself.
                happen();
                picture->completeAll();
            }
            tellPhase(Phase::CPH_END_TURN, me);
            EXPECT_LE(std::exchange(asked, 0), 3);
        }
    }
}

TEST_F(PlaybackTest, WhoMovesBeforeTheTruthIsHereSeesItWhenHeIsRefused) {
    auto truth = gameInfo();
    truth.mutable_field()->mutable_rows(4)->mutable_cells(4)->set_cell_id(5);
    server.on<proto::combat::getGameInfo>([&](auto& call, const auto&, auto& answer) {
        call.isAsking = true;
        *answer.mutable_game_info() = truth;
    });
    enterGame(gameInfo());
    tellPhase(Phase::CPH_USER_ACTION, HIM);
    Combat::getCurrent()->controller()->requester()->doubt("the test");
    server.misbehave<proto::combat::getGameInfo>({.times = 1, .delayMilliseconds = 300});
    server.misbehave<proto::combat::doTurn>({.times = 1, .errorCode = -5, .delayMilliseconds = 600});
    tellPhase(Phase::CPH_USER_ACTION, me, [&](auto& phase) { truth.set_turn_number(phase.turn_number()); });
    bool isRefused = false;
    Combat::getCurrent()->controller()->requester()->swap({0, 0}, {1, 0}, {listener.get(), [&] { isRefused = true; }});
    EXPECT_TRUE(until([&] { return isRefused; }));
    EXPECT_EQ(picture->settledField, FieldModel(truth.field())) << "he sees stones that are not there";
}

TEST_F(PlaybackTest, AnAnswerThatEventsHaveOvertakenIsNotBelieved) {
    auto info = gameInfo();
    info.set_turn_number(2);
    info.set_current_user_id(HIM);
    server.on<proto::combat::getGameInfo>([&](auto& call, const auto&, auto& answer) {
        call.isAsking = true;
        *answer.mutable_game_info() = info;
    });
    enterGame(info);
    tellTurn(HIM, {2, 2}, {2, 3});
    tellPhase(Phase::CPH_USER_ACTION, me, [](auto& phase) { phase.set_turn_number(3); });
    askAnew();
    picture->completeAll();
    EXPECT_TRUE(picture->areActionsAllowed) << "nobody takes my turn";
    EXPECT_EQ(knownSkill(HIM, HEALTH), 13);
    expectAllIsShown();
}

TEST_F(PlaybackTest, AServerThatIsAboutToStopLetsHimFinishHisDuel) {
    enterGame(gameInfo());
    server.misbehave<proto::combat::getGameInfo>({.errorCode = proto::common::ServerErrors::SERVER_IN_STOP_MODE});
    askAnew();
    EXPECT_TRUE(Combat::hasCurrent());
}

TEST_F(PlaybackTest, AServerThatIsAboutToStopLetsHimBeginHisDuel) {
    using proto::common::ServerErrors;
    serveGameInfo();
    int ready = 0;
    server.on<proto::combat::readyToCombat>([&](auto&, const auto&, auto&) { ++ready; });
    server.misbehave<proto::combat::getGameInfo>({.times = 1, .errorCode = ServerErrors::SERVER_IN_STOP_MODE});
    server.misbehave<proto::combat::readyToCombat>({.times = 1, .errorCode = ServerErrors::SERVER_IN_STOP_MODE});
    tell(EventIds::COMBAT_STARTED);
    EXPECT_FALSE(until(Combat::isInGame));
    passTime(6);
    EXPECT_TRUE(until(Combat::isInGame));
    askAnew();
    EXPECT_TRUE(until([&] { return ready == 1; }));
}

TEST_F(PlaybackTest, AServerThatIsAboutToStopKeepsNobodyInWhatIsOver) {
    constexpr int STOPS = proto::common::ServerErrors::SERVER_IN_STOP_MODE;
    server.misbehave<proto::combat::getGameInfo>({.errorCode = STOPS});
    server.misbehave<proto::combat::discardPvpRequest>({.errorCode = STOPS});
    Combat::beginRequest()->moveToMatchingState(corelib::CountdownData(30));
    PVPManager::getInstance().requestDiscardPvpRequest();
    EXPECT_TRUE(until([] { return !Combat::hasCurrent(); })) << "he has given up his search";

    ScreenManager::getInstance().openScreenByName("combat");
    CombatManager::getInstance().requestGetGameInfo();
    tellGameOver(true);
    EXPECT_TRUE(until([] { return shownScreen() == "combatResults"; })) << shownScreen();
}

TEST_F(PlaybackTest, AWinThatOvertakesAnAnswerStaysOnTheMap) {
    auto& campaign = PveManager::getInstance();
    campaign.init();
    auto info = gameInfo();
    info.set_combat_id(2);
    server.on<proto::combat::getPveCompletedCombats>(
        [](auto&, const auto&, auto& answer) { answer.add_combat_id(1); }); // As it was when the duel began.
    enterGame(info);
    tellGameOver(true, proto::combat::gameOverEvent::CombatType::PVE_COMBAT);
    campaign.refresh();
    EXPECT_TRUE(until([&] { return campaign.isCombatCompleted(1); }));
    EXPECT_TRUE(campaign.isCombatCompleted(2));
    campaign.deinit();
}

TEST_F(PlaybackTest, ADuelThatEndsBeforeHeIsReadyIsNoError) {
    serveGameInfo();
    bool isAsked = false;
    server.on<proto::combat::readyToCombat>([&](auto&, const auto&, auto& answer) {
        isAsked = true;
        answer.set_error_code(proto::combat::readyToCombat::Errors::GAME_NOT_FOUND);
    });
    tell(EventIds::COMBAT_STARTED);
    ASSERT_TRUE(until([&] { return isAsked; }));
    passTime(1);
    EXPECT_THAT(screen.log, testing::IsEmpty());
}

TEST_F(PlaybackTest, ABrokenLineThatSwallowedNothingIsNotSeen) {
    auto info = gameInfo();
    server.on<proto::combat::getGameInfo>([&](auto& call, const auto&, auto& answer) {
        call.isAsking = true;
        *answer.mutable_game_info() = info;
    });
    enterGame(info);
    picture->take();
    askAnew();
    EXPECT_EQ(picture->take(), Log());
    EXPECT_EQ(picture->settledField, FieldModel(info.field()));

    picture->settledField = {};
    server.misbehave<proto::combat::doTurn>({.times = 1, .errorCode = 0});
    Combat::getCurrent()->controller()->requester()->swap({0, 0}, {1, 0}, {});
    askAnew();
    tellPhase(Phase::CPH_USER_ACTION, me, [](auto& phase) { phase.set_turn_number(1); }); // Some tell it once more.
    info.set_current_phase(Phase::CPH_END_TURN); // It has heard of the swap, and tells of it in a moment.
    askAnew();
    EXPECT_EQ(picture->settledField, FieldModel()) << "nobody puts back the stones that he has moved";
    tellTurn(me, {0, 0}, {1, 0});
    picture->completeAll();
    expectAllIsShown();
}

TEST_F(PlaybackTest, MyOwnSwapStaysWhileItsAnswerIsAwaited) {
    enterGame(gameInfo());
    const FieldModel before = picture->settledField;
    int refused = 0;
    const auto ask = [&](int code) {
        server.misbehave<proto::combat::doTurn>({.times = 1, .errorCode = code});
        Combat::getCurrent()->controller()->requester()->swap({0, 0}, {1, 0}, {listener.get(), [&] { ++refused; }});
    };
    for (const int code : {-1, -2, -3, -4, -5, -6, -7, -401}) {
        refused = 0;
        ask(code);
        EXPECT_TRUE(until([&] { return refused == 1; })) << code;
    }
    EXPECT_EQ(screen.log, (Log{"server stops"}));

    picture->settledField = {};
    ask(0);
    proto::combat::DebugSpeechEvent speech;
    speech.set_text("{}");
    tell(EventIds::DEBUG_SPEECH, &speech);
    EXPECT_EQ(picture->settledField, FieldModel()) << "nobody puts the stones back";
    tellTurn(me, {0, 0}, {1, 0});
    EXPECT_NE(picture->settledField, before);
    picture->completeAll();
    expectAllIsShown();
}

TEST_F(PlaybackTest, EndsOnTheResultHoweverTheNewsOfItComes) {
    int returns = 0;
    using game::core::CombatManagerEvent;
    CombatManagerEvent::dispatcher().addEventListener(
        CombatManagerEvent::RETURN_FROM_COMBAT, {listener.get(), [&] { ++returns; }});
    const auto refuseGameInfo = [this] {
        server.misbehave<proto::combat::getGameInfo>({.times = 1, .errorCode = -1});
        CombatManager::getInstance().requestGetGameInfo();
    };
    const std::vector<std::pair<const char*, std::function<void()>>> ways{
        {"while nothing is shown",
            [&] {
                enterGame(gameInfo());
                tellGameOver(true);
                EXPECT_EQ(picture->take().back(), "he falls");
                picture->completeAll();
            }},
        {"after all that comes before it",
            [&] {
                enterGame(gameInfo());
                tellHisTurn();
                tellGameOver(false);
                tellGameOver(false);
                EXPECT_EQ(picture->take().back(), "field him 2");
                picture->completeAll();
                EXPECT_EQ(picture->take().back(), "I fall");
            }},
        {"before the game could be seen", [&] { tellGameOver(false); }},
        {"while its state is asked for",
            [&] {
                refuseGameInfo();
                tellGameOver(true);
            }},
        {"before its state, and for another combat than that comes to",
            [&] {
                serveGameInfo();
                server.misbehave(proto::combat::ModId::MODULE_ID, proto::combat::CommandIds::GET_GAME_INFO,
                    {.times = 1, .delayMilliseconds = 500});
                CombatManager::getInstance().requestGetGameInfo();
                tellGameOver(true);
                Combat::destroyCurrent();
            }},
        {"while the game is starting",
            [&] {
                auto& player = game::core::Core::userState();
                player.setInitializing(true);
                tellGameOver(true);
                ScreenManager::getInstance().openScreenByName("main"); // The first one of each session.
                CombatManager::getInstance().handleStartGame();
                player.setInitializing(false);
            }},
    };
    for (const auto& [name, happen] : ways) {
        SCOPED_TRACE(name);
        returns = 0;
        happen();
        EXPECT_TRUE(until([] { return shownScreen() == "combatResults" && !Combat::hasCurrent(); }));
        EXPECT_EQ(Combat::getState().currentStateId(), CombatState::OUT);
        EXPECT_EQ(returns, 1);
        ScreenManager::getInstance().closeScreenByName("combatResults");
        EXPECT_EQ(shownScreen(), "main");
    }

    returns = 0; // A duel of which the server knows nothing.
    ScreenManager::getInstance().openScreenByName("combat");
    refuseGameInfo();
    EXPECT_TRUE(until([&] { return returns == 1; }));
    EXPECT_EQ(shownScreen(), "main");
}

TEST_F(PlaybackTest, TheEndOfASessionIsNoResult) {
    enterGame(gameInfo());
    tellGameOver(true);
    CombatManager::getInstance().deinit();
    picture->dispose(); // In the middle of the fall.
    EXPECT_EQ(shownScreen(), "main");
}

TEST_F(PlaybackTest, TheTurnsClockShowsTheTimeThatIsLeft) {
    server.on<proto::combat::getGameInfo>([this](auto& call, const auto&, auto& answer) {
        call.isAsking = true;
        *answer.mutable_game_info() = gameInfo();
    });
    Combat::getCurrent()->setView(picture);
    host->setLine({.leastDelay = 4'500, .mostDelay = 4'500});
    CombatManager::getInstance().requestGetGameInfo();
    ASSERT_TRUE(until(Combat::isInGame));
    EXPECT_EQ(picture->secondsLeft, 26);
    tellPhase(Phase::CPH_USER_ACTION, me);
    EXPECT_EQ(picture->secondsLeft, 26);

    host->setLine({});
    proto::combat::CombatPhaseEvent event;
    event.set_combat_phase_id(Phase::CPH_USER_ACTION);
    event.set_turn_owner_user_id(HIM);
    event.set_next_turn_backtimer(30'000);
    server.tell(me, event);
    clock->advance(20'500); // The phone has frozen the program.
    picture->take();
    EXPECT_TRUE(until([this] { return !picture->log.empty(); }));
    EXPECT_EQ(picture->secondsLeft, 10);
}

/// Most of all while a session is starting: it has learned that an opponent is there, and doesn't hear the rest.
TEST_F(PlaybackTest, ADuelWhoseBeginningWasMissedIsFound) {
    using proto::common::Activities;
    namespace main = proto::main;
    auto activity = Activities::FIGHTING_IN_COMBAT;
    server.on<main::getUserState>(
        [&](auto&, const auto&, auto& answer) { answer.mutable_activity()->set_activity(activity); });
    serveGameInfo();
    const auto prepare = [] {
        Combat::getCurrent()->moveToPreparingState(corelib::CountdownData(3), CombatUserData({}));
    };
    for (const auto said : {Activities::FIGHTING_IN_COMBAT, Activities::IDLING}) { // Whatever it says of the player.
        activity = said;
        prepare();
        passTime(9);
        EXPECT_TRUE(until(Combat::isInGame));
        tellPhase(Phase::CPH_USER_ACTION, me); // Nor do we hear that both are ready.
        EXPECT_TRUE(Combat::getCurrent()->model()->arePlayersReady());
        Combat::destroyCurrent();
    }
    server.misbehave<proto::combat::getGameInfo>({.errorCode = proto::combat::doTurn::Errors::GAME_NOT_FOUND});
    prepare();
    passTime(9);
    EXPECT_TRUE(until([] { return !Combat::hasCurrent(); }));
}

TEST_F(PlaybackTest, OnlySilenceMakesTheClientAskWhetherTheDuelGoesOn) {
    int asked = 0;
    server.on<proto::combat::getGameInfo>([&](auto& call, const auto&, auto& answer) {
        ++asked;
        call.isAsking = true;
        *answer.mutable_game_info() = gameInfo();
    });
    enterGame(gameInfo());
    for (int turn = 0; turn < 20; ++turn) {
        tellPhase(Phase::CPH_USER_ACTION, turn % 2 ? HIM : me);
        passTime(5);
    }
    askAnew();
    EXPECT_EQ(asked, 1) << "by ourselves";
    passTime(50);
    EXPECT_TRUE(until([&] { return asked == 2; }));
}

TEST_F(PlaybackTest, ADuelThatTheServerKnowsIsNotLeftWhateverItSaysOfThePlayer) {
    namespace main = proto::main;
    server.on<main::getUserState>([](auto& call, const auto&, auto& answer) {
        call.isAsking = true;
        answer.mutable_activity()->set_activity(proto::common::Activities::IDLING);
    });
    int asked = 0;
    server.on<proto::combat::getGameInfo>([&](auto& call, const auto&, auto& answer) {
        ++asked;
        call.isAsking = true;
        *answer.mutable_game_info() = gameInfo();
    });
    enterGame(gameInfo());
    tellPhase(Phase::CPH_USER_ACTION, me);
    passTime(45);
    EXPECT_TRUE(until([&] { return asked == 1; }));
    EXPECT_TRUE(game.locks.state().isTouchable) << "he plays on meanwhile";
    loop.advance(100);
    EXPECT_TRUE(Combat::hasCurrent());
}

TEST_F(PlaybackTest, WhatIsNoDuelIsNotBegun) {
    const std::map<std::string, std::function<void(proto::combat::GameInfo&)>> damages{
        {"nobody", [](auto& info) { info.clear_players(); }},
        {"alone", [](auto& info) { info.mutable_players()->RemoveLast(); }},
        {"strangers", [](auto& info) { info.mutable_players(1)->set_user_id(7); }},
        {"myself twice", [this](auto& info) { info.mutable_players(0)->set_user_id(me); }},
        {"a crowd", [](auto& info) { info.add_players(); }},
        {"no field", [](auto& info) { info.clear_field(); }},
        {"a row too few", [](auto& info) { info.mutable_field()->mutable_rows()->RemoveLast(); }},
        {"a stone too many", [](auto& info) { info.mutable_field()->mutable_rows(2)->add_cells(); }},
    };
    for (const auto& [name, damage] : damages) {
        auto info = gameInfo();
        damage(info);
        EXPECT_FALSE(Combat::getCurrent()->moveToGameState(info)) << name;
    }
    auto odd = gameInfo(); // Strange things in a sound one are left out.
    odd.set_combat_id(12345);
    odd.mutable_players(1)->add_spells()->mutable_spell_key()->set_spell_id(98765);
    odd.mutable_players(1)->add_long_effects()->set_long_effect_id(1);
    enterGame(odd);
    const auto& model = *Combat::getCurrent()->model();
    EXPECT_TRUE(model.instantPlayers().leftPlayer().spells().pureSpells().empty());
    EXPECT_TRUE(model.lazyPlayers().leftPlayer().longEffects().effects().empty());
    EXPECT_FALSE(model.isSpellLocked(0));
}

} // namespace

} // namespace tests
