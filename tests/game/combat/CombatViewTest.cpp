#include "game/combat/CombatView.h"

#include "game/combat/model/Combat.h"
#include "game/combat/model/PVPManager.h"
#include "game/combat/model/SpellModel.h"
#include "game/ui/windows/NoticeWindows.h"
#include "skeleton/Skeleton.h"
#include "tests/game/combat/DuelStage.h"
#include "tests/game/combat/model/WildEvents.h"
#include "tests/game/main/FindViews.h"
#include "toolkit/popup/PopupOrganizer.h"

namespace tests {

using game::combat::CellView;
using game::combat::Combat;
using game::combat::CombatSkills;
using game::combat::CombatState;
using game::combat::CombatView;
using game::combat::FieldModel;
using game::combat::FieldTemplatesManager;
using game::combat::Position;
using game::combat::PVPManager;

class CombatViewTest : public ClientTest {
protected:
    /// Until the stones lie there.
    void startDuel(int width = 1720, int height = 1080) {
        start(width, height);
        ASSERT_TRUE(runToHome());
        PVPManager::getInstance().startArenaCombat();
        ASSERT_TRUE(runUntil(Combat::isInGame));
        view = find(display->stage());
        ASSERT_TRUE(view);
    }

    static std::shared_ptr<CombatView> find(const display::Container& container) {
        for (const auto& child : container.children()) {
            if (const auto found = std::dynamic_pointer_cast<CombatView>(child))
                return found;
            if (const auto* inner = dynamic_cast<const display::Container*>(child.get()))
                if (const auto found = find(*inner))
                    return found;
        }
        return nullptr;
    }

    void pointer(std::string_view type, Position place, double right = 0, double up = 0) {
        const auto onStage = view->fieldView()->localToGlobal(
            {(place.x + 0.5 + right) * CellView::SIZE, (5.5 - place.y - up) * CellView::SIZE});
        const auto inWindow = display->toWindow(onStage);
        platform::PointerEvent event(type, inWindow.x, inWindow.y);
        event.isFinger = true;
        window->dispatchEvent(event);
        run(0.02);
    }

    std::shared_ptr<CombatView> view;
};

TEST_F(CombatViewTest, aFingerPlaysAgainstTheServer) {
    startDuel();
    const auto combat = Combat::getCurrent();
    const auto& field = view->fieldView();
    const auto isPlayersTurn = [&] { return combat->controller()->isLeftPlayerTurn() && field->canSwap(); };
    ASSERT_TRUE(runUntil([&] { return field->fieldFilled(); }));
    for (int turn = 0; turn < 2; ++turn) {
        ASSERT_TRUE(runUntil(isPlayersTurn));
        field->showHint();
        run(0.6);
        takePicture("hint");
        const auto move = field->cells().matches().findBestHint(1);
        ASSERT_TRUE(move);
        const FieldModel before = combat->model()->field();
        const double right = move->to.x - move->from.x, up = move->to.y - move->from.y;
        pointer(platform::PointerEvent::DOWN, move->from);
        pointer(platform::PointerEvent::MOVE, move->from, right * 0.6, up * 0.6);
        run(0.3);
        takePicture("drag");
        pointer(platform::PointerEvent::UP, move->from, right * 0.6, up * 0.6);
        ASSERT_TRUE(runUntil([&] { return combat->model()->field() != before; })) << "The server has taken it";
        run(0.4);
        takePicture("pop");
        ASSERT_TRUE(runUntil([&] { return !combat->controller()->isLeftPlayerTurn(); }));
        for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x)
            for (int y = 0; y < FieldModel::NUM_LINES; ++y)
                EXPECT_EQ(field->cells().getCellView({x, y})->cellId(), combat->model()->field().cellId({x, y}));
        run(0.6);
        takePicture("enemy_turn");
    }
}

TEST_F(CombatViewTest, aSpellIsAimedWithTheFinger) {
    startDuel();
    const auto& field = view->fieldView();
    const auto& templates = view->fieldTemplates();
    ASSERT_TRUE(runUntil([&] { return field->canSwap(); }));
    std::vector<Position> pointedAt;
    int cancelled = 0;
    templates->addEventListener(FieldTemplatesManager::TEMPLATE_POINTED_EVENT,
        {[&](platform::Event& event) { pointedAt.push_back(*event.data<Position>()); }});
    templates->addEventListener(FieldTemplatesManager::TEMPLATE_CANCELED_EVENT, {[&] { ++cancelled; }});
    const game::combat::FieldTemplateData cross{1, 1, {{0, 0}, {1, 0}, {0, 1}, {-1, 0}, {0, -1}}};
    const auto isMarked = [&](int x, int y) { return field->cells().getCellView({x, y})->canAction(); };

    templates->showTemplate(cross);
    pointer(platform::PointerEvent::DOWN, {2, 2});
    pointer(platform::PointerEvent::MOVE, {5, 0});
    EXPECT_TRUE(isMarked(5, 0) && isMarked(4, 0) && isMarked(5, 1));
    EXPECT_FALSE(isMarked(2, 2));
    run(0.5);
    takePicture("template");
    pointer(platform::PointerEvent::MOVE, {6, 0});
    EXPECT_TRUE(isMarked(5, 0) && !isMarked(4, 0)) << "pushed out of the field";
    pointer(platform::PointerEvent::MOVE, {5, 0});
    templates->showTemplate(cross); // The stones below it have changed.
    pointer(platform::PointerEvent::UP, {5, 0});
    EXPECT_EQ(pointedAt, std::vector<Position>({{5, 0}}));

    templates->showTemplate(cross);
    const auto notice = platform::create<game::ui::InfoWindow>();
    notice->open();
    ASSERT_TRUE(runUntil([] { return toolkit::PopupOrganizer::hasOpenObjects(); }));
    run(1);
    pointer(platform::PointerEvent::DOWN, {2, 2});
    pointer(platform::PointerEvent::UP, {2, 2});
    EXPECT_EQ(pointedAt.size(), 1u) << "The window lies over the field";
    notice->close();
    run(1);
    pointer(platform::PointerEvent::DOWN, {2, 2});
    display->stop(); // In the background.
    display->start();
    pointer(platform::PointerEvent::UP, {2, 2});
    EXPECT_EQ(pointedAt.size(), 1u) << "Nobody has lifted the finger";
    pointer(platform::PointerEvent::DOWN, {6, 2});
    pointer(platform::PointerEvent::UP, {6, 2});
    EXPECT_EQ(pointedAt.size(), 1u) << "The next one has not been on the field";
    templates->showTemplate(cross);
    cancelled = 0;

    pointer(platform::PointerEvent::DOWN, {8, 2});
    pointer(platform::PointerEvent::MOVE, {6, 2});
    pointer(platform::PointerEvent::UP, {6, 2});
    EXPECT_EQ(cancelled, 1) << "Beside the field, however far the shape reaches";

    templates->setTutorialPosition({1, 1});
    templates->showTemplate(cross);
    for (const Position place : {Position{8, 2}, Position{2, 1}, Position{1, 1}}) {
        pointer(platform::PointerEvent::DOWN, place);
        pointer(platform::PointerEvent::UP, place);
    }
    EXPECT_EQ(pointedAt, std::vector<Position>({{5, 0}, {1, 1}})) << "Nothing else was asked for";
    EXPECT_EQ(cancelled, 1);
}

TEST_F(CombatViewTest, aWindowThatHasGoneLeavesTheAimToTheFinger) {
    startDuel();
    const auto& templates = view->fieldTemplates();
    ASSERT_TRUE(runUntil([&] { return view->fieldView()->canSwap(); }));
    int casts = 0;
    templates->addEventListener(FieldTemplatesManager::TEMPLATE_POINTED_EVENT, {[&] { ++casts; }});
    const auto openNotice = [&] {
        templates->showTemplate({1, 1, {{0, 0}}});
        const auto notice = platform::create<game::ui::InfoWindow>();
        notice->open();
        run(1);
        return notice;
    };
    const auto touchField = [&](Position place) {
        pointer(platform::PointerEvent::DOWN, place);
        pointer(platform::PointerEvent::UP, place);
    };
    openNotice();
    touchField({0, 0});
    run(0.32);
    touchField({0, 0});
    EXPECT_EQ(casts, 0) << "the second tap of two that close a window";
    run(1);
    openNotice()->close();
    run(0.1);
    touchField({3, 3});
    EXPECT_EQ(casts, 1) << "who goes on elsewhere at once";
}

class WildDuelTest : public DuelStage {};

/// What no server should tell is left out, and all else is still shown.
TEST_F(WildDuelTest, showsWhatIsTrueAfterAllThatIsNot) {
    using proto::combat::EventIds;
    provoke();
    start();
    ASSERT_TRUE(runToHome());
    auto info = gameInfo();
    const int me = info.players(0).user_id(), him = info.players(1).user_id();
    for (auto& player : *info.mutable_players()) {
        for (const int spellId : {11, 22, 33, 44, 55})
            addSpell(player, spellId);
        addRunes(player);
        addLongEffect(player, 1, 130, 2);
        player.set_state(proto::combat::playerInfo::State::NOT_READY_TO_COMBAT);
    }
    server->misbehave<proto::combat::readyToCombat>({.errorCode = 0});
    server->on<proto::combat::getGameInfo>(
        [info](auto&, const auto&, auto& answer) { *answer.mutable_game_info() = info; });
    const auto tell = [&](int eventId, const google::protobuf::Message& event) {
        server->tell(me, proto::combat::ModId::MODULE_ID, eventId, &event);
    };
    showDuel(info);
    const auto& field = *view->fieldView();
    run(3);
    EXPECT_FALSE(field.started());
    EXPECT_TRUE(findView<skeleton::Skeleton>(*findView<game::combat::CombatStateTimer>(*view))) << "the hourglass";

    gameHost->cutLines(); // The coin falls while nobody listens.
    proto::combat::PlayersAreReadyEvent ready;
    ready.set_turn_owner_user_id(me);
    tell(EventIds::PLAYERS_ARE_READY, ready);
    clock->advance(10'000);
    EXPECT_TRUE(runUntil([&] { return field.started(); }));

    WildEvents wild(7, me, him);
    for (int i = 0; i < 20; ++i) {
        const auto event = wild.next();
        tell(event.id, *event.message);
        run(wild.below(10) / 10.0);
    }
    takePicture("wild");

    proto::combat::SpellCastedEvent cured; // Neither stunned nor paralysed.
    auto& changes = *cured.add_user_changes();
    changes.set_user_id(me);
    for (int id = 1; id <= CombatSkills::PARALYSIS; ++id)
        changes.add_delta_skills(int(-unsigned(model().instantPlayers().leftPlayer().getUserSkillValue(id))));
    tell(EventIds::SPELL_CASTED, cured);
    proto::combat::CombatPhaseEvent turn;
    turn.set_turn_owner_user_id(me);
    turn.set_combat_phase_id(proto::combat::CombatPhase::CPH_USER_ACTION);
    turn.set_next_turn_backtimer(30'000);
    tell(EventIds::COMBAT_PHASE, turn);
    ASSERT_TRUE(runUntil([&] { return field.canSwap(); }, 120));
    for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x)
        for (int y = 0; y < FieldModel::NUM_LINES; ++y) {
            const auto cell = field.cells().getCellView({x, y});
            EXPECT_EQ(cell ? cell->cellId() : 0, model().field().cellId({x, y}));
        }
    takePicture("tame");
}

} // namespace tests
