/*
 * Checks how the field of a duel answers to fingers, to refused swaps and to the changes a server
 * sends. The gesture tests play on one fixed field and read two results: the swaps that were asked
 * for and the stones that are shown. The playback tests let a sandbox duel make the moves, turn
 * its results into messages, and compare the field with the duel or with a field it is told to
 * settle on. A swap that was asked for has to be answered before the next one can be made, which
 * is why so many steps end with returnSwap().
 */
#include "sandbox/game/combats/CombatMessages.h"
#include "tests/game/combat/FieldStage.h"
#include "tests/sandbox/duel/DuelFixture.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <random>

namespace tests {

using game::combat::CellView;
using game::combat::FieldModel;
using game::combat::FieldSwap;
using game::combat::PlaybackStep;
using game::combat::Position;
using sandbox::game::CombatMessages;

namespace {

// The last line is y = 0, so {2, 2} is the 4 in "234512". Equal stones touch at corners alone,
// which means the field holds no line that would fall by itself.
constexpr std::string_view STONES = "512345"
                                    "451234"
                                    "345123"
                                    "234512"
                                    "123451"
                                    "512345";

/// By the true rules, on a field of chance.
sandbox::duel::Duel newDuel() {
    using namespace sandbox::duel;
    Duel duel(rules(), rules()->duelist(VALOR, ME), rules()->duelist(JOY, YOU), 7);
    duel.start();
    return duel;
}

} // namespace

class FieldTest : public FieldStage {
protected:
    // The place is looked up once, and the reference then stays with that stone wherever it moves.
    // There must be a stone at the place.
    CellView& stone(int x, int y) { return *field->cells().getCellView({x, y}); }

    void showChanges(const proto::combat::FieldChanges& changes, const std::function<void()>& shown) {
        const auto message = std::make_shared<const proto::combat::FieldChanges>(changes);
        // One plain step for each action, and a last one that reports the end to the test. The
        // message is a copy, so the field may keep it longer than the caller keeps his.
        field->showFieldChanges(
            message, std::vector<PlaybackStep>(size_t(changes.actions_size())), PlaybackStep("test", shown));
    }
};

TEST_F(FieldTest, stoneFollowsTheFingerAndItsNeighbourMakesRoom) {
    startGame(fieldOf(STONES));
    const auto& moved = stone(2, 2);
    const auto& neighbour = stone(3, 2);

    pressOn({2, 2});
    dragTo({2, 2}, 0.02, 0);
    EXPECT_NEAR(moved.x(), 2.02 * CellView::SIZE, 0.01) << "From the first pixel on";
    // At 0.4 of a cell the neighbour still stands; at 0.7, further down, it has given way. The 0.1
    // upwards must not show, as the drag is along the row. Row 2 is drawn at 3 cells from the top,
    // because 5 - 2 = 3.
    dragTo({2, 2}, 0.4, 0.1);
    EXPECT_NEAR(moved.x(), 2.4 * CellView::SIZE, 0.01);
    EXPECT_EQ(moved.y(), 3 * CellView::SIZE) << "It keeps to its row";
    EXPECT_EQ(neighbour.x(), 3 * CellView::SIZE);

    dragTo({2, 2}, 0.7, 0.1);
    play(0.3);
    EXPECT_EQ(neighbour.x(), 2 * CellView::SIZE);
    EXPECT_TRUE(swaps.empty());

    // Where the finger is lifted doesn't matter here: the last drag, to 0.7, has chosen the
    // neighbour.
    release(0, 0);
    ASSERT_EQ(swaps.size(), 1u);
    EXPECT_EQ(swaps[0], std::pair(Position(2, 2), Position(3, 2)));
    play(0.3);
    EXPECT_EQ(moved.x(), 3 * CellView::SIZE) << "Shown before anybody has answered";

    field->returnSwap();
    play(0.5);
    EXPECT_EQ(shownField(), fieldOf(STONES)) << "Refused";
    // Two taps on neighbours ask for a swap as well. It gets through because returnSwap() has
    // ended the wait for the first one.
    tapOn({0, 0});
    tapOn({0, 1});
    EXPECT_EQ(swaps.size(), 2u) << "And he may try another one";
}

TEST_F(FieldTest, swapsAreMadeByDragsAndTaps) {
    struct Case {
        const char* what;
        std::function<void()> gestures;
        std::vector<std::pair<Position, Position>> expected;
    };
    // Most cases expect one swap, the touched stone first and its neighbour second. The others
    // expect an empty list.
    const auto swapped = [](Position moved, Position other) { return std::vector{std::pair(moved, other)}; };
    startGame(fieldOf(STONES));
    for (const auto& [what, gestures, expected] : std::vector<Case>{
             {"down",
                 [&] {
                     dragAndRelease({2, 2}, 0, -1);
                 },
                 swapped({2, 2}, {2, 1})},
             {"too short",
                 [&] {
                     dragAndRelease({2, 2}, 0.4, 0);
                 },
                 {}},
             {"over the edge",
                 [&] {
                     dragAndRelease({5, 2}, 1, 0);
                 },
                 {}},
             {"far beyond",
                 [&] {
                     // Three cells to the right still mean one step, and the larger offset decides
                     // the direction.
                     dragAndRelease({1, 4}, 3, 0.2);
                 },
                 swapped({1, 4}, {2, 4})},
             {"two taps",
                 [&] {
                     tapOn({3, 3}), tapOn({3, 4});
                 },
                 swapped({3, 3}, {3, 4})},
             {"fingers don't rest",
                 [&] {
                     // A drag of a few hundredths of a cell counts as a tap, so it completes the
                     // pair that the first tap began.
                     tapOn({3, 3}), dragAndRelease({3, 4}, 0.04, 0.02);
                 },
                 swapped({3, 3}, {3, 4})},
             {"a tap on one, then another one is dragged",
                 [&] {
                     // A real drag wins over the earlier tap: {3, 3} is forgotten and the dragged
                     // stone goes with the one above it.
                     tapOn({3, 3}), dragAndRelease({3, 4}, 0, 1);
                 },
                 swapped({3, 4}, {3, 5})},
             {"a tap on one, then another one is dragged over the edge",
                 [&] {
                     tapOn({5, 3}), dragAndRelease({5, 2}, 1, 0);
                 },
                 {}},
             {"not neighbours",
                 [&] {
                     tapOn({3, 3}), tapOn({4, 4});
                 },
                 {}},
             {"short drag, then a tap",
                 [&] {
                     // A drag that is too short leaves its stone selected, and the tap on its
                     // neighbour finishes the swap.
                     dragAndRelease({2, 2}, 0.4, 0), tapOn({2, 3});
                 },
                 swapped({2, 2}, {2, 3})},
         }) {
        // Each case begins with nothing selected and nothing asked for. Without deselect() a stone
        // left over from "too short" would pair up with the next touch.
        swaps.clear();
        field->deselect();
        gestures();
        EXPECT_EQ(swaps, expected) << what;
        play(0.5);
        // A swap is handed back only where one was made. The pauses before and after let the
        // stones arrive, so the next case starts from the same field.
        if (!swaps.empty())
            field->returnSwap();
        play(0.5);
        EXPECT_EQ(shownField(), fieldOf(STONES)) << what;
    }
}

// Frame by frame: the stone is where the finger is, all others slide, whatever way the finger takes. In a corner it can
// go beyond the field on both axes.
TEST_F(FieldTest, nothingJumpsUnderTheFinger) {
    startGame(fieldOf(STONES));
    const auto& dragged = stone(5, 0);
    const auto place = [](const CellView& cell) { return display::Point{cell.x(), cell.y()}; };
    std::map<const CellView*, display::Point> before;
    const auto expectSliding = [&](const std::string& when) {
        for (const auto& cell : field->cells().getCellViews()) {
            const auto now = place(*cell);
            // A stone seen for the first time is entered with its present place, so its way is 0.
            // After that the way is measured from one frame to the next.
            const auto known = before.try_emplace(cell.get(), now).first;
            const double way = std::hypot(now.x - known->second.x, now.y - known->second.y);
            // The limit is in the field's own units, before its scale. The dragged stone is
            // exempt, since it has to jump along with the finger.
            EXPECT_TRUE(cell.get() == &dragged || way < 8) << cell->toString() << " by " << way << when;
            known->second = now;
        }
    };
    const auto slide = [&](double seconds, const std::string& when) { play(seconds, [&] { expectSliding(when); }); };

    pressOn({5, 0});
    double right = 0;
    for (const double turn : {-0.8, -0.45, -0.55, 0.6, -1.6, 0.3, -0.7})
        while (right != turn) {
            // The finger goes at most 0.1 of a cell at a time. max and min make it land exactly on
            // the turn, and without that the comparison in the loop might miss its end.
            right = turn < right ? std::max(turn, right - 0.1) : std::min(turn, right + 0.1);
            // No frame runs within the move itself, so the frames that follow it are all measured.
            pointAt(platform::PointerEvent::MOVE, {5, 0}, right, -0.02);
            const std::string when = " with the finger at " + std::to_string(right);
            slide(0.02, when);
            // Column 5 has no neighbour on its right, so at 0.6 the stone stays at 5. At -1.6 it
            // stops one cell to the left, at 4.
            EXPECT_NEAR(dragged.x(), (5 + std::clamp(right, -1.0, 0.0)) * CellView::SIZE, 0.01) << when;
            EXPECT_EQ(dragged.y(), 5 * CellView::SIZE) << when;
        }
    pointAt(platform::PointerEvent::UP, {5, 0}, right, 0);
    slide(0.5, " when it is released");
    // The last turn is -0.7, which is far enough for a swap with the left neighbour, whatever the
    // finger did before.
    EXPECT_EQ(swaps, std::vector({std::pair(Position(5, 0), Position(4, 0))}));
    EXPECT_EQ(dragged.x(), 4 * CellView::SIZE);
    field->returnSwap();
    slide(0.5, " when the swap is refused");
    EXPECT_EQ(shownField(), fieldOf(STONES));
}

TEST_F(FieldTest, onlyAFingerThatIsLiftedDecides) {
    startGame(fieldOf(STONES));
    // Beyond the lack of a swap, this proves that the field is free again: a fresh drag must lead
    // to exactly one. That swap is then returned, so the next interruption meets a field at rest.
    const auto expectNothing = [&](const char* what) {
        EXPECT_TRUE(swaps.empty()) << what;
        play(0.3);
        EXPECT_EQ(shownField(), fieldOf(STONES)) << what;
        dragAndRelease({2, 2}, 1, 0);
        EXPECT_EQ(swaps.size(), 1u) << "And the next one is followed; " << what;
        swaps.clear();
        play(0.3);
        field->returnSwap();
        play(0.5);
    };
    // The finger stays down at 0.8 of a cell. Lifted there it would make a swap, so each
    // interruption below has something to prevent.
    const auto drag = [&] {
        pressOn({2, 2});
        dragTo({2, 2}, 0.8, 0);
    };

    drag();
    display->stop();
    display->start();
    expectNothing("the program goes to the background");

    drag();
    pressOn({4, 4});
    release(0, 0);
    // Whatever the second finger has selected must not take part in the drag that expectNothing()
    // makes.
    field->deselect();
    expectNothing("another finger comes");

    drag();
    // The corner of the stage is outside the field, which begins at 400, 200.
    press(0, 0);
    release(0, 0);
    expectNothing("another finger comes beside the field");

    drag();
    field->setActive(false);
    play(1);
    field->setActive(true);
    play(1);
    // The finger has been down through the other's turn. Its next move must not pick the stone up
    // again, nor may lifting it ask for a swap.
    dragTo({2, 2}, 0.9, 0);
    release(0, 0);
    expectNothing("it has stayed there since his last turn");
}

TEST_F(FieldTest, onlyTheOneWhoseTurnItIsMoves) {
    startGame(fieldOf(STONES));
    int touchesOnEnemyTurn = 0;
    field->addEventListener(CombatField::EVENT_TOUCHED_ON_ENEMY_TURN, {[&] { ++touchesOnEnemyTurn; }});

    pressOn({2, 2});
    dragTo({2, 2}, 0.8, 0);
    // No frame runs between this and the check, so the stone has to be put back within the call.
    field->setActive(false);
    EXPECT_EQ(shownField(), fieldOf(STONES)) << "What was dragged is back at once";
    play(1);
    dragAndRelease({2, 2}, 1, 0);
    EXPECT_TRUE(swaps.empty());
    // Press, move and release together count once, and the drag that was cut short above doesn't
    // count.
    EXPECT_EQ(touchesOnEnemyTurn, 1);

    field->setActive(true);
    play(1);
    proto::combat::PlayerChanges changes;
    // Skill 21 is the last of 21 entries, twenty zeros and a 1. Below, index 20 of the same
    // message is set to -1, which takes the skill away again.
    for (int skill = 1; skill <= 21; ++skill)
        changes.add_delta_skills(skill == 21 ? 1 : 0);
    player->applyChanges(changes);
    dragAndRelease({2, 2}, 1, 0);
    EXPECT_TRUE(swaps.empty()) << "Paralysed";
    changes.set_delta_skills(20, -1);
    // setActive() isn't called in between: the field goes by the state of the player it was given
    // in startGame() when the finger comes.
    player->applyChanges(changes);
    dragAndRelease({2, 2}, 1, 0);
    EXPECT_EQ(swaps.size(), 1u) << "It ends in his idle turn";
}

TEST_F(FieldTest, theTruthLetsHimMoveOn) {
    startGame(fieldOf(STONES));
    pressOn({2, 2});
    dragTo({2, 2}, 1, 0);
    // The field is told what it already holds, in the middle of a drag. The drag has to survive
    // that, and the release then makes the swap.
    field->settle(fieldOf(STONES));
    pointAt(platform::PointerEvent::UP, {2, 2}, 1, 0);
    play(1);
    EXPECT_EQ(swaps.size(), 1u) << "It is nothing new: who holds a stone still holds it";
    dragAndRelease({2, 2}, 1, 0);
    EXPECT_EQ(swaps.size(), 1u) << "He waits for what comes of it";

    field->settle(fieldOf(STONES)); // A broken line has swallowed that.
    // No time has passed since settle(), so the stones must stand in their places at once and not
    // slide there.
    EXPECT_EQ(shownField(), fieldOf(STONES));
    dragAndRelease({2, 2}, 1, 0);
    EXPECT_EQ(swaps.size(), 2u);
}

// Whole duels by the true rules: at their end the field shows what the server holds, and on the way no stone lies on
// another one of its column.
TEST_F(FieldTest, cascadesFallWithoutOverlapAndEndAsTheServerSays) {
    // The seed is fixed, so the same moves are picked on each run.
    std::mt19937 random(7);
    auto duel = newDuel();
    startGame(fieldOf(duel.field()));
    // Neighbours at rest are one cell apart, so the least distance starts there and can only
    // shrink.
    double least = CellView::SIZE;
    const auto measure = [&] {
        for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x)
            for (int y = 1; y < FieldModel::NUM_LINES; ++y) {
                const auto upper = field->cells().getCellView({x, y});
                const auto lower = field->cells().getCellView({x, y - 1});
                // y grows downwards on the screen, so the lower stone has the greater one. Places
                // that are empty while stones fall are passed over.
                if (upper && lower)
                    least = std::min(least, lower->y() - upper->y());
            }
    };
    for (int turn = 0; turn < 30 && !duel.isOver(); ++turn) {
        duel.startTurn();
        if (duel.canAct()) {
            const auto moves = duel.field().findEffectiveSwaps();
            const auto [moved, other] = moves[random() % moves.size()];
            // The swap is shown first, as if a player had made it, and the changes that come of it
            // follow 0.4 seconds later.
            field->addFieldAction(FieldSwap{{moved.x, moved.y}, {other.x, other.y}, false});
            play(0.4);
            int completed = 0;
            // swap() also moves the duel itself on, so duel.field() is from here the end that the
            // playback has to reach.
            showChanges(CombatMessages::turn(duel.swap(moved, other)).field_changes(), [&] { ++completed; });
            // 0.016 seconds are a single frame, so this measures after each one and gives up after
            // 1800 frames, which is 30 seconds.
            for (int frames = 0; !completed && frames < 60 * 30; ++frames)
                play(0.016, measure);
            ASSERT_EQ(completed, 1);
            ASSERT_EQ(shownField(), fieldOf(duel.field())) << shownField().toString();
        }
        duel.endTurn();
    }
    EXPECT_GT(least, CellView::SIZE - 1.0);
}

TEST_F(FieldTest, skippedPlaybackLeavesNobodyWaiting) {
    auto duel = newDuel();
    startGame(fieldOf(duel.field()));
    duel.startTurn();
    const auto [moved, other] = duel.field().findEffectiveSwaps().front();
    const auto changes = CombatMessages::turn(duel.swap(moved, other)).field_changes();
    // One action that replaces the whole field, as a second sort of playback to interrupt.
    proto::combat::FieldChanges refill;
    CombatMessages::fillField(duel.field(), *refill.add_actions()->mutable_refill_field()->mutable_new_field());
    // The times reach from before the first frame to well into the playback. From the second round
    // on the changes run over STONES and not over the duel's field, so the test looks at the
    // completion and at what settle() leaves.
    for (const auto& [when, shown] : std::vector<std::pair<double, proto::combat::FieldChanges>>{
             {0.0, changes}, {0.2, changes}, {0.4, changes}, {0.7, changes}, {1.1, changes}, {0.9, refill}}) {
        int completed = 0;
        field->addFieldAction(FieldSwap{{moved.x, moved.y}, {other.x, other.y}, false});
        showChanges(shown, [&] { ++completed; });
        play(when);
        field->skipPlayback();
        // Exactly one: skipping has to report the end if the playback hasn't, and must not report
        // it twice if it has.
        EXPECT_EQ(completed, 1) << when;
        field->settle(fieldOf(STONES));
        EXPECT_EQ(shownField(), fieldOf(STONES)) << when;
        // The second look, two seconds later, would catch an animation that outlived the skip and
        // still moves stones.
        play(2);
        EXPECT_EQ(shownField(), fieldOf(STONES)) << when;
        swaps.clear();
        dragAndRelease({2, 2}, 1, 0);
        EXPECT_EQ(swaps.size(), 1u) << when;
        field->returnSwap();
        play(1);
    }
}

} // namespace tests
