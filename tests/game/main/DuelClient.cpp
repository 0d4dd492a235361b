#include "tests/game/main/DuelClient.h"

#include "game/combat/CombatView.h"
#include "game/combat/field/CombatField.h"
#include "game/combat/model/Combat.h"
#include "game/managers/ScreenManager.h"
#include "game/ui/buttons/PlayButton.h"

namespace tests {

using game::combat::Combat;
using game::combat::CombatField;
using game::combat::CombatState;
using game::combat::FieldModel;
using game::combat::Position;
using game::managers::ScreenManager;

namespace {

constexpr int LONGEST_DUEL = 1'500; // Seconds.

bool makesLine(const FieldModel& field, Position at) {
    const int kind = field.cellId(at);
    const auto run = [&](int dx, int dy) {
        int length = 0;
        for (Position next{at.x + dx, at.y + dy}; kind && field.cellId(next) == kind; next.x += dx, next.y += dy)
            ++length;
        return length;
    };
    return run(-1, 0) + run(1, 0) >= 2 || run(0, -1) + run(0, 1) >= 2;
}

} // namespace

std::string DuelClient::screen() {
    return ScreenManager::getInstance().currentScreenName();
}

bool DuelClient::isInGame() {
    return Combat::getState().currentStateId() == CombatState::GAME;
}

void DuelClient::enterArena() {
    for (const char* next : {"user", "pvpMatcher"}) { // PLAY, and PLAY again.
        const auto* play = findView<game::ui::PlayButton>(display->stage());
        ASSERT_TRUE(play) << screen();
        const auto place = play->bounds(&display->stage());
        tap(place.x + place.width / 2, place.y + place.height / 2);
        ASSERT_TRUE(runUntil([&] { return screen() == next && isTouchable(); })) << screen();
    }
    ASSERT_TRUE(runUntil(isInGame)) << screen();
}

std::optional<DuelClient::Move> DuelClient::findMove(const FieldModel& field) {
    for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x)
        for (int y = 0; y < FieldModel::NUM_LINES; ++y)
            for (const Position other : {Position{x + 1, y}, Position{x, y + 1}}) {
                FieldModel after = field;
                after.swap({x, y}, other);
                if (FieldModel::contains(other) && (makesLine(after, {x, y}) || makesLine(after, other)))
                    return Move{{x, y}, other};
            }
    return {};
}

void DuelClient::makeMove() {
    const auto* field = findView<CombatField>(display->stage());
    if (!field || !isInGame() || !Combat::getCurrent()->controller()->isLeftPlayerTurn())
        return;
    const auto move = findMove(Combat::getCurrent()->model()->field());
    if (!move)
        return;
    const auto onStage = [&](Position place) {
        constexpr double SIZE = CombatField::SIZE / double(FieldModel::NUM_COLUMNS);
        return field->localToGlobal({(place.x + 0.5) * SIZE, (FieldModel::NUM_LINES - place.y - 0.5) * SIZE});
    };
    drag(onStage(move->first), onStage(move->second));
}

bool DuelClient::playToTheEnd(const std::function<void()>& eachSecond) {
    for (int second = 0; second < LONGEST_DUEL; ++second) {
        if (screen() == "combatResults" && !Combat::hasCurrent())
            return true;
        if (eachSecond)
            eachSecond();
        makeMove();
        run(1);
    }
    return false;
}

void DuelClient::leaveResult() {
    ASSERT_TRUE(runUntil([this] { return isTouchable(); }));
    tap(860, 540);
    ASSERT_TRUE(runToHome()) << screen();
}

} // namespace tests
