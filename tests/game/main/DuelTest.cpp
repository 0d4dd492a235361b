#include "game/combat/model/Combat.h"
#include "game/combat/model/CombatManager.h"
#include "game/managers/ScreenManager.h"
#include "tests/game/main/ClientTest.h"

namespace tests {

using game::combat::Combat;
using game::combat::CombatManager;
using game::combat::CombatState;
using game::combat::FieldModel;
using game::combat::Position;
using game::managers::ScreenManager;

namespace {

/// A swap that makes a line of three.
std::optional<std::pair<Position, Position>> findMove(const FieldModel& field) {
    const auto makesLine = [](const FieldModel& after, Position at) {
        const int kind = after.cellId(at);
        const auto run = [&](int dx, int dy) {
            int length = 0;
            for (Position next{at.x + dx, at.y + dy}; kind && after.cellId(next) == kind; next.x += dx, next.y += dy)
                ++length;
            return length;
        };
        return run(-1, 0) + run(1, 0) >= 2 || run(0, -1) + run(0, 1) >= 2;
    };
    for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x)
        for (int y = 0; y < FieldModel::NUM_LINES; ++y)
            for (const Position other : {Position{x + 1, y}, Position{x, y + 1}}) {
                if (!FieldModel::contains(other))
                    continue;
                FieldModel after = field;
                after.swap({x, y}, other);
                if (makesLine(after, {x, y}) || makesLine(after, other))
                    return std::pair(Position{x, y}, other);
            }
    return {};
}

} // namespace

class DuelTest : public ClientTest {
protected:
    static std::string screen() { return ScreenManager::getInstance().currentScreenName(); }
};

TEST_F(DuelTest, leadsFromTheHomeScreenThroughTheArenaAndBack) {
    start();
    ASSERT_TRUE(runToHome());
    ScreenManager::getInstance().openScreenByName("user");
    run(1);
    takePicture("user");
    tap(1500, 1000);
    ASSERT_TRUE(runUntil([] { return screen() == "pvpMatcher"; }));
    run(2);
    takePicture("matcher");
    ASSERT_TRUE(runUntil([] { return Combat::getState().currentStateId() == CombatState::GAME; }));
    run(2);
    takePicture("combat");
    const auto combat = Combat::getCurrent();
    for (int turn = 0; turn < 200 && Combat::getState().currentStateId() == CombatState::GAME; ++turn) {
        if (combat->controller()->isLeftPlayerTurn())
            if (const auto move = findMove(combat->model()->field()))
                CombatManager::getInstance().requestDoTurn(move->first, move->second, {});
        run(2);
    }
    EXPECT_EQ(screen(), "combatResults");
    takePicture("result");
    tap(860, 540);
    EXPECT_TRUE(runToHome());
}

} // namespace tests
