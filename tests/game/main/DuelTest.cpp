#include "game/combat/CombatView.h"
#include "game/combat/field/CombatField.h"
#include "game/combat/model/Combat.h"
#include "game/core/Core.h"
#include "game/managers/ScreenManager.h"
#include "game/ui/buttons/PlayButton.h"
#include "platform/Application.h"
#include "tests/game/main/ClientTest.h"

#include <cstdlib>

namespace tests {

using game::combat::Combat;
using game::combat::CombatField;
using game::combat::CombatSkills;
using game::combat::CombatState;
using game::combat::CombatView;
using game::combat::FieldModel;
using game::combat::Position;
using game::core::Core;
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

template <class View>
View* findView(const display::Container& container) {
    for (const auto& child : container.children()) {
        if (auto* view = dynamic_cast<View*>(child.get()))
            return view;
        const auto* inner = dynamic_cast<const display::Container*>(child.get());
        if (View* view = inner ? findView<View>(*inner) : nullptr)
            return view;
    }
    return nullptr;
}

std::string screen() {
    return ScreenManager::getInstance().currentScreenName();
}

bool isInGame() {
    return Combat::getState().currentStateId() == CombatState::GAME;
}

} // namespace

/// Plays duels as a player does: by touches alone.
class DuelTest : public ClientTest {
protected:
    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome());
    }

    void enterArena() {
        ScreenManager::getInstance().openScreenByName("user");
        ASSERT_TRUE(runUntil([this] { return screen() == "user" && isTouchable(); }));
        const auto play = findView<game::ui::PlayButton>(display->stage())->bounds(&display->stage());
        tap(play.x + play.width / 2, play.y + play.height / 2);
        ASSERT_TRUE(runUntil(isInGame)) << screen();
    }

    /// Drags a stone to where it makes a line, if the field takes it now.
    void makeMove() {
        const auto* field = findView<CombatField>(display->stage());
        const auto move = field ? findMove(Combat::getCurrent()->model()->field()) : std::nullopt;
        if (!move)
            return;
        const auto onStage = [&](Position place) {
            const double size = CombatField::SIZE / double(FieldModel::NUM_COLUMNS);
            return field->localToGlobal({(place.x + 0.5) * size, (FieldModel::NUM_LINES - place.y - 0.5) * size});
        };
        drag(onStage(move->first), onStage(move->second));
    }

    /// What the player sees is what the server holds, whenever all has been shown.
    void expectTruth() const {
        const auto& model = *Combat::getCurrent()->model();
        for (const int skill : {CombatSkills::HEALTH, CombatSkills::MANA, CombatSkills::SHIELD})
            for (const auto* known : {&model.instantPlayers().leftPlayer(), &model.instantPlayers().rightPlayer()})
                EXPECT_EQ(model.lazyPlayers().getPlayerByUserId(known->userId())->getUserSkillValue(skill),
                          known->getUserSkillValue(skill))
                    << "skill " << skill;
    }

    void playToTheEnd(const std::function<void()>& meanwhile = [] {}) {
        for (int second = 0; second < 1500 && screen() != "combatResults"; ++second) {
            if (isInGame() && Combat::getCurrent()->controller()->isLeftPlayerTurn())
                makeMove();
            meanwhile();
            run(1);
        }
        ASSERT_EQ(screen(), "combatResults");
        run(1);
        EXPECT_FALSE(Combat::hasCurrent());
    }

    void leaveResult() {
        ASSERT_TRUE(runUntil([this] { return isTouchable(); }));
        tap(860, 540);
        ASSERT_TRUE(runToHome()) << screen();
        EXPECT_EQ(findView<CombatView>(display->stage()), nullptr);
    }
};

TEST_F(DuelTest, LeadsFromTheHomeScreenThroughTheArenaAndBack) {
    enterArena();
    run(8);
    takePicture("combat");
    playToTheEnd();
    takePicture("result");
    leaveResult();
}

/// Whatever happens to the line, the picture and the program. DUEL_COUNT=200 plays as many.
TEST_F(DuelTest, EndsOnTheResultThroughAllTroubles) {
    const char* wished = std::getenv("DUEL_COUNT");
    const int count = wished ? std::atoi(wished) : 1;
    const std::vector<std::function<void()>> troubles{
        [this] { gameHost->cutLines(); },
        [this] { display->loseContext(); },
        [this] {
            stop();
            start();
            ASSERT_TRUE(runUntil([] { return Core::exists() && (isInGame() || screen() == "main"); })) << screen();
        },
        [this] {
            platform::Application::getInstance().setActive(false);
            run(20);
            platform::Application::getInstance().setActive(true);
        },
    };
    for (int duel = 0; duel < count; ++duel) {
        SCOPED_TRACE("duel " + std::to_string(duel));
        enterArena();
        int second = 0;
        playToTheEnd([&] {
            if (++second % 25 == 0 && duel % 2 == 0 && isInGame())
                troubles[size_t(second / 25 + duel / 2) % troubles.size()]();
        });
        leaveResult();
        if (HasFailure())
            return;
    }
}

} // namespace tests
