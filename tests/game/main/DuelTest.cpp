#include "game/combat/CombatView.h"
#include "game/combat/field/CombatField.h"
#include "game/combat/model/CheaterManager.h"
#include "game/combat/model/Combat.h"
#include "game/core/Core.h"
#include "game/core/ServerRequester.h"
#include "game/managers/UserManager.h"
#include "platform/Application.h"
#include "tests/game/main/DuelClient.h"

#include <map>

namespace tests {

using game::combat::Combat;
using game::combat::CombatField;
using game::combat::CombatGameModel;
using game::combat::CombatSkills;
using game::combat::CombatView;
using game::combat::FieldModel;
using game::managers::UserManager;

class DuelTest : public DuelClient {
protected:
    void SetUp() override {
        provoke("Error while downloading file"); // A tram's line breaks; what did not come is asked for again.
        start();
        ASSERT_TRUE(runToHome());
        pause();
    }

    /// When the player may act, he sees what he would see if he came just now: each stone, what he and his opponent
    /// have, what lies on them and what they can cast. And he can act.
    void expectTruth() {
        using Response = proto::combat::getGameInfo::Response;
        const auto truth = std::make_shared<Response>();
        game::ServerRequester::ask<proto::combat::getGameInfo>(
            {display.get(), [truth](Response& answer) { *truth = answer; }}, {}, {.isQuiet = true});
        runUntil([&] { return truth->has_game_info() || !isInGame(); });
        if (!isInGame() || truth->game_info().current_user_id() != UserManager::getInstance().userId())
            return;
        ++truthsSeen;
        const auto model = CombatGameModel::createIfSound(truth->game_info());
        const std::string held = model->field().toString() + describe(*model);
        EXPECT_TRUE(runUntil([&] { return describeShown() == held; }, 20)) << "shown:\n"
                                                                           << describeShown() << "held:\n"
                                                                           << held;
        EXPECT_TRUE(runUntil(
            [&] {
                const auto* field = findView<CombatField>(display->stage());
                return !field || !isOwnTurn() || field->canSwap() || field->fieldParalysis();
            },
            10))
            << "no stone can be moved";
    }
    int truthsSeen = 0;

    static bool isDecided() {
        const auto& players = Combat::getCurrent()->model()->instantPlayers();
        return std::min(players.leftPlayer().getUserSkillValue(CombatSkills::HEALTH),
                   players.rightPlayer().getUserSkillValue(CombatSkills::HEALTH)) <= 0;
    }

    /// Another avatar, rune and pet for each number, and all potions.
    void equip(int number) {
        for (auto& [id, player] : server->players()) {
            player.cultId = 1 + number % 6;
            player.belt = {{7, {6, 201, 3}}, {8, {7, 202, 2}}};
            player.wornItems = {
                {player.cultId, 1, {8, 301 + number % 6}}, {player.cultId, 23, {9, 401 + number % 3, 10, 2}}};
        }
    }

    /// Views of the duel, to find those that outlive it.
    void remember(const display::Container& container) {
        std::erase_if(_seen, [](const auto& view) { return view.first.expired(); }); // Each holds its memory.
        if (const auto* view = findView<CombatView>(container))
            rememberAll(*view);
    }
    std::string leftOvers() {
        std::map<std::string, int> names;
        for (const auto& [view, name] : std::exchange(_seen, {}))
            if (!view.expired())
                ++names[name];
        std::string text;
        for (const auto& [name, count] : names)
            text += name + " " + std::to_string(count) + "\n";
        return text;
    }

private:
    void rememberAll(const display::Container& container) {
        for (const auto& child : container.children()) {
            _seen.try_emplace(child, child->className());
            if (const auto* inner = dynamic_cast<const display::Container*>(child.get()))
                rememberAll(*inner);
        }
    }
    std::map<std::weak_ptr<display::DisplayObject>, std::string, std::owner_less<>> _seen;

    /// All but the field.
    static std::string describe(const CombatGameModel& model) {
        std::string text;
        for (const bool isLeft : {true, false}) {
            const auto& shown = model.lazyPlayers().player(isLeft);
            for (int id = 1; id <= CombatSkills::PARALYSIS; ++id)
                text += std::to_string(shown.getUserSkillValue(id)) + " ";
            std::map<int, int> effects;
            for (const auto& effect : shown.longEffects().effects())
                effects[effect->long_effect_id()] = effect->turns_left();
            for (const auto& [id, turnsLeft] : effects)
                text += "\neffect " + std::to_string(id) + ": " + std::to_string(turnsLeft);
            const auto& spells = model.instantPlayers().player(isLeft).spells();
            for (const auto* kind : {&spells.pureSpells(), &spells.consumables(), &spells.runes()})
                for (const auto& spell : *kind)
                    text += "\nspell " + std::to_string(spell->spellKey().spell_id()) + ": " +
                            std::to_string(spell->state()) + " " + std::to_string(spell->cooldownTurnsLeft()) + " " +
                            std::to_string(spell->castCount());
            if (spells.pet())
                text += "\npet: " + std::to_string(spells.pet()->state());
            text += "\n";
        }
        return text;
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
        return text + describe(*Combat::getCurrent()->model());
    }
};

/// Whatever happens to the line, the picture, the program and the server. DUEL_COUNT=200 plays as many, every second in
/// peace, with the avatars of all cults; DUEL_SEED=7 plays others.
TEST_F(DuelTest, EndsOnTheResultThroughAllTroubles) {
    bool wasGone = false;
    int64_t serverLeftAt = -1'000'000;
    const std::vector<std::function<void()>> troubles{
        [this] { gameHost->cutLines(); },
        [this] { display->loseContext(); },
        [this, &wasGone] {
            wasGone = true;
            stop();
            start();
            ASSERT_TRUE(runUntil([this] { // The last blow may have fallen before.
                return game::core::Core::exists() && (isInGame() || screen() == "combatResults" || runToHome(0));
            }));
        },
        [this] {
            platform::Application::getInstance().setActive(false);
            run(20);
            platform::Application::getInstance().setActive(true);
        },
        [this, &wasGone, &serverLeftAt] {
            wasGone = wasGone || isDecided(); // The next session shows nobody falling.
            serverLeftAt = loop.now();
            stopServer();
            run(2);
            startServer();
        },
    };
    const int seed = wished("DUEL_SEED", 1);
    const int count = wished("DUEL_COUNT", 1);
    for (int duel = 0; duel < count && !HasFailure(); ++duel) {
        SCOPED_TRACE("duel " + std::to_string(duel));
        dice.seed(unsigned(seed * 1000 + duel));
        isPlayingWell = duel % 3 != 2;
        server->orders().at("seed").second(std::to_string(seed * 1000 + duel));
        equip(seed + duel);
        wasGone = false;
        enterArena();
        int second = 0;
        int lastLook = -5;
        EXPECT_TRUE(playToTheEnd([&] {
            if (second >= lastLook + 5 && isOwnTurn()) {
                expectTruth();
                lastLook = second;
            }
            if (second == 6)
                takePicture("combat");
            if (++second % 25 == 0 && duel % 2 == 0 && isInGame())
                troubles[size_t(second / 25 + duel / 2) % troubles.size()]();
            remember(display->stage());
        })) << screen();
        // The last blow may have been on its way when the server went.
        EXPECT_TRUE(wasGone || screen() == "combatResults" || loop.now() < serverLeftAt + 20'000) << screen();
        pause();
        takePicture("result");
        leaveResult();
        run(3);
        EXPECT_EQ(leftOvers(), "");
    }
    EXPECT_GT(truthsSeen, 0);
}

/// Whatever a broken line has swallowed for good, and at whatever moment: on the way of a move, while a spell is being
/// shown, in the opponent's turn, while a finger holds a stone. DUEL_COUNT=50 plays as many.
TEST_F(DuelTest, IsAsTheServerSaysAfterEachBrokenLine) {
    const int seed = wished("DUEL_SEED", 1);
    const int count = wished("DUEL_COUNT", 1);
    for (int duel = 0; duel < count && !HasFailure(); ++duel) {
        SCOPED_TRACE("duel " + std::to_string(duel));
        dice.seed(unsigned(seed * 1000 + duel));
        server->orders().at("seed").second(std::to_string(seed * 1000 + duel));
        equip(seed + duel);
        enterArena();
        int second = 0;
        EXPECT_TRUE(playToTheEnd([&] {
            if (++second % 4 != 0 || !isInGame())
                return;
            if (second > 40) { // The next one is another duel.
                using Action = proto::combat::adminCombatAction::request::ActionType;
                game::combat::CheaterManager::getInstance().requestAdminCombatAction(Action::WIN);
                return;
            }
            act();
            constexpr double MOMENTS[]{0.1, 0.2, 0.3, 0.5, 1, 3};
            run(MOMENTS[dice() % std::size(MOMENTS)]);
            const bool isHolding = second % 3 == 0;
            const display::Point stone{860 + double(dice() % 400) - 200, 500};
            if (isHolding)
                finger(platform::PointerEvent::DOWN, stone);
            constexpr double SECONDS[]{0, 3, 12, 25};
            missNews(SECONDS[dice() % std::size(SECONDS)]);
            runUntil([&] { return isTouchable() || !isInGame(); });
            if (isHolding)
                finger(platform::PointerEvent::UP, {stone.x + 60, stone.y});
            pause();
            expectTruth();
        })) << screen();
        leaveResult();
    }
    EXPECT_GT(truthsSeen, 0);
}

} // namespace tests
