#include "game/combat/CombatView.h"
#include "game/combat/field/CombatField.h"
#include "game/combat/model/Combat.h"
#include "game/core/Core.h"
#include "game/core/ServerRequester.h"
#include "game/managers/UserManager.h"
#include "platform/Application.h"
#include "proto/Amounts.h"
#include "tests/game/main/DuelClient.h"

#include <cstdlib>

namespace tests {

using game::combat::Combat;
using game::combat::CombatField;
using game::combat::CombatSkills;
using game::combat::CombatView;
using game::combat::FieldModel;
using game::managers::UserManager;

class DuelTest : public DuelClient {
protected:
    void SetUp() override {
        start();
        ASSERT_TRUE(runToHome());
        run(1);
    }

    /// When the player may act, he sees what the server holds: each stone, and what he and his opponent have.
    void expectTruth() {
        using Response = proto::combat::getGameInfo::Response;
        const auto truth = std::make_shared<Response>();
        game::ServerRequester::sendRequest<Response>(proto::combat::ModId::MODULE_ID,
                                                     proto::combat::CommandIds::GET_GAME_INFO,
                                                     {display.get(), [truth](Response& answer) { *truth = answer; }});
        runUntil([&] { return truth->has_game_info() || !isInGame(); });
        if (!isInGame() || truth->game_info().current_user_id() != UserManager::getInstance().userId())
            return;
        ++truthsSeen;
        const std::string held = describe(truth->game_info());
        EXPECT_TRUE(runUntil([&] { return describeShown() == held; }, 15)) << "shown:\n"
                                                                           << describeShown() << "held:\n"
                                                                           << held;
    }
    int truthsSeen = 0;

private:
    template <class Skills>
    static std::string describe(int userId, const Skills& skills) {
        std::string text = std::to_string(userId) + ":";
        for (int id = 1; id <= CombatSkills::PARALYSIS; ++id)
            text += " " + std::to_string(proto::Amounts::at(skills, id));
        return text + "\n";
    }
    static std::string describe(const proto::combat::GameInfo& info) {
        std::map<int, std::string> players;
        for (const auto& player : info.players())
            players[player.user_id()] = describe(player.user_id(), player.user_skills());
        return FieldModel(info.field()).toString() + players.begin()->second + players.rbegin()->second;
    }
    std::string describeShown() const {
        const auto* field = findView<CombatField>(display->stage());
        if (!field || !isInGame())
            return "no duel";
        std::string text;
        for (int y = FieldModel::NUM_LINES - 1; y >= 0; --y)
            for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x) {
                const auto cell = field->cells().getCellView({x, y});
                text += (x ? " " : "") + std::to_string(cell ? cell->cellId() : 0) +
                        (x + 1 == FieldModel::NUM_COLUMNS ? "\n" : "");
            }
        const auto& players = Combat::getCurrent()->model()->lazyPlayers();
        std::map<int, std::string> skills;
        for (const auto* player : {&players.leftPlayer(), &players.rightPlayer()})
            skills[player->userId()] = describe(player->userId(), player->userSkills());
        return text + skills.begin()->second + skills.rbegin()->second;
    }
};

/// Whatever happens to the line, the picture and the program. DUEL_COUNT=200 plays as many, every second in peace.
TEST_F(DuelTest, EndsOnTheResultThroughAllTroubles) {
    const std::vector<std::function<void()>> troubles{
        [this] { gameHost->cutLines(); },
        [this] { display->loseContext(); },
        [this] {
            stop();
            start();
            ASSERT_TRUE(runUntil([] { return game::core::Core::exists() && isInGame(); }));
        },
        [this] {
            platform::Application::getInstance().setActive(false);
            run(20);
            platform::Application::getInstance().setActive(true);
        },
    };
    const char* wished = std::getenv("DUEL_COUNT");
    for (int duel = 0; duel < (wished ? std::atoi(wished) : 1) && !HasFailure(); ++duel) {
        SCOPED_TRACE("duel " + std::to_string(duel));
        enterArena();
        int second = 0;
        int lastLook = -5;
        EXPECT_TRUE(playToTheEnd([&] {
            if (second >= lastLook + 5 && isInGame() && Combat::getCurrent()->controller()->isLeftPlayerTurn()) {
                expectTruth();
                lastLook = second;
            }
            if (second == 6)
                takePicture("combat");
            if (++second % 25 == 0 && duel % 2 == 0 && isInGame())
                troubles[size_t(second / 25 + duel / 2) % troubles.size()]();
        })) << screen();
        run(1);
        takePicture("result");
        leaveResult();
        EXPECT_EQ(findView<CombatView>(display->stage()), nullptr);
    }
    EXPECT_GT(truthsSeen, 0);
}

} // namespace tests
