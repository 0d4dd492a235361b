#include "game/combat/CombatView.h"
#include "game/combat/model/Combat.h"
#include "game/combat/model/PveManager.h"
#include "game/combat/tutorial/CombatPveTutorialView.h"
#include "game/combat/tutorial/TutorialHintCastSpell.h"
#include "game/combat/tutorial/TutorialHintSwapCells.h"
#include "game/dictionary/DictionariesManager.h"
#include "proto/dictionary/campaign.pb.h"
#include "proto/dictionary/duel.pb.h"
#include "tests/game/main/ClientTest.h"

#include <optional>

namespace tests {

using game::combat::CellView;
using game::combat::Combat;
using game::combat::CombatPveTutorialView;
using game::combat::CombatState;
using game::combat::CombatView;
using game::combat::Position;
using game::combat::PveManager;
using game::combat::TutorialHint;
using game::combat::TutorialHintCastSpell;
using game::combat::TutorialHintSwapCells;
using platform::PointerEvent;

class TutorialTest : public ClientTest {
protected:
    template <class View>
    static std::shared_ptr<View> find(const display::Container& container) {
        for (const auto& child : container.children()) {
            if (const auto found = std::dynamic_pointer_cast<View>(child))
                return found;
            if (const auto* inner = dynamic_cast<const display::Container*>(child.get()))
                if (const auto found = find<View>(*inner))
                    return found;
        }
        return nullptr;
    }
    template <class View>
    std::shared_ptr<View> find() const {
        return find<View>(display->stage());
    }

    display::Point middleOf(Position place) const {
        return find<CombatView>()->fieldView()->localToGlobal(
            {(place.x + 0.5) * CellView::SIZE, (5.5 - place.y) * CellView::SIZE});
    }
    void pointer(std::string_view type, display::Point onStage) {
        const auto place = display->toWindow(onStage);
        PointerEvent event(type, place.x, place.y);
        event.isFinger = true;
        window->dispatchEvent(event);
        run(0.05);
    }
    void swap(Position moved, Position other) {
        pointer(PointerEvent::DOWN, middleOf(moved));
        pointer(PointerEvent::MOVE, middleOf(other));
        run(0.3);
        pointer(PointerEvent::UP, middleOf(other));
    }
    void tapOnMiddle(const display::DisplayObject& object) {
        const auto area = object.bounds(nullptr);
        const auto middle = object.localToGlobal({area.x + area.width / 2, area.y + area.height / 2});
        tap(middle.x, middle.y);
    }

    /// What somebody does who has never seen the game, and does only what he is told.
    void follow(const TutorialHint& hint, const proto::main::dictionaryData::PveHint& record) {
        const auto view = find<CombatView>();
        if (dynamic_cast<const TutorialHintSwapCells*>(&hint)) {
            swap({record.parameters(1), record.parameters(2)}, {record.parameters(3), record.parameters(4)});
        } else if (dynamic_cast<const TutorialHintCastSpell*>(&hint)) {
            tapOnMiddle(*view->spellsView()->getSpellView(record.parameters(1)));
            run(1);
            takePicture("tutorial_cast_" + std::to_string(record.hint_id()));
            if (view->combatHintContainer()->spellModel()->fieldTemplateData()) {
                const auto target = middleOf({record.parameters(2), record.parameters(3)});
                tap(target.x, target.y);
            } else {
                tapOnMiddle(*view->combatHintContainer()->castButton());
            }
        } else {
            tap(860, 700);
        }
    }
};

TEST_F(TutorialTest, firstCombatsAreWonByTheirHints) {
    start();
    ASSERT_TRUE(runToHome());
    for (const int combatId : {1, 2}) {
        PveManager::getInstance().startPveCombat(combatId);
        ASSERT_TRUE(runUntil([] { return Combat::getState().currentStateId() == CombatState::GAME; }));
        std::optional<display::Point> fieldPlace;
        const auto inGame = [] { return Combat::getState().currentStateId() == CombatState::GAME; };
        int lessons = 0;
        for (int step = 0; step < 200 && inGame(); ++step) {
            const auto view = find<CombatView>();
            if (const auto hint = view ? find<TutorialHint>(*view) : nullptr) {
                run(0.5);
                const auto record = hint->record();
                const auto place = middleOf({0, 0});
                EXPECT_NEAR(place.x, fieldPlace.value_or(place).x, 2) << "Lifted, not moved: " << record->hint_id();
                EXPECT_NEAR(place.y, fieldPlace.value_or(place).y, 2) << "Lifted, not moved: " << record->hint_id();
                fieldPlace = place;
                takePicture("tutorial_" + std::to_string(record->hint_id()));
                follow(*hint, *record);
                ++lessons;
                EXPECT_TRUE(runUntil([&] { return hint->isDisposed(); }, 5)) << "hint " << record->hint_id();
            } else if (view && view->fieldView() && view->fieldView()->canSwap()) {
                if (const auto move = view->fieldView()->cells().matches().findBestHint(4))
                    swap(move->from, move->to);
            }
            run(0.5);
        }
        EXPECT_FALSE(inGame());
        EXPECT_GE(lessons, 3) << "combat " << combatId;
        ASSERT_TRUE(runUntil([] { return !Combat::hasCurrent(); }, 20));
        run(1);
    }
}

} // namespace tests
