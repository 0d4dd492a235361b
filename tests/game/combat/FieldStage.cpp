/*
 * Sets up a CombatField by itself on a stage, with a dictionary of five cells, and gives tests a
 * finger and a clock for it. Fields written as text or taken from the sandbox become a FieldModel
 * through the same protobuf message, so what is expected and what is shown can be compared.
 * startGame() comes before any gesture; the swaps the field then asks for pile up in a list that
 * the test reads and clears.
 */
#include "tests/game/combat/FieldStage.h"

#include "game/dictionary/DictionariesManager.h"
#include "sandbox/game/combats/CombatMessages.h"
#include "tests/proto/DictionaryContent.h"

#include <cmath>

namespace tests {

using game::combat::CellView;
using game::combat::FieldModel;
using game::combat::LazyPlayerModel;

namespace {

constexpr double SCALE = 1.4;
constexpr double FRAME = 1.0 / 60;

std::shared_ptr<const proto::Dictionary> fiveKinds() {
    Content content;
    for (int id = 1; id <= 5; ++id) {
        // Each cell has a group to itself, numbered like the cell.
        auto& cell = *content->add_cells();
        cell.set_cell_id(id);
        cell.add_cell_group(id);
    }
    return content.read().dictionary;
}

} // namespace

FieldStage::FieldStage() {
    game::dic().setDictionary(fiveKinds(), "en");
    proto::combat::PlayerInfo info;
    player = platform::create<LazyPlayerModel>(info, true);
    field = display->stage().add<CombatField>();
    field->setScale(SCALE);
    field->setPosition(400, 200);
}

FieldStage::~FieldStage() {
    // The dictionary is shared by the whole program, so an empty one takes its place before the
    // next test.
    game::dic().setDictionary(std::make_shared<proto::Dictionary>(), "");
}

FieldModel FieldStage::fieldOf(std::string_view rows) {
    sandbox::duel::Field field;
    int i = 0;
    for (const char cell : rows)
        if (cell == '.' || (cell >= '0' && cell <= '9')) {
            // Rows are written from the top but y counts from the bottom: character 0 goes to {0,
            // 5}, character 7 to {1, 4}. Other characters, such as line breaks, don't advance the
            // count. At most 36 places fit.
            field.set({i % 6, 5 - i / 6}, cell == '.' ? 0 : cell - '0');
            ++i;
        }
    return fieldOf(field);
}

FieldModel FieldStage::fieldOf(const sandbox::duel::Field& field) {
    proto::combat::Field message;
    sandbox::game::CombatMessages::fillField(field, message);
    return FieldModel(message);
}

FieldModel FieldStage::shownField() const {
    sandbox::duel::Field shown;
    // Views without a parent are not on the screen and don't count. Positions are rounded to the
    // nearest place, so a stone less than half a cell away still passes; tests that need more
    // compare x() and y().
    for (const auto& cell : field->cells().getCellViews())
        if (cell->parent())
            shown.set({int(std::lround(cell->x() / CellView::SIZE)), 5 - int(std::lround(cell->y() / CellView::SIZE))},
                cell->cellId());
    return fieldOf(shown);
}

void FieldStage::startGame(const FieldModel& model) {
    // The callback just notes the swap. Nobody answers it until the test does, for instance with
    // returnSwap().
    field->startGame(model, *player, nullptr, nullptr,
        {[this](Position moved, Position other) { swaps.emplace_back(moved, other); }});
    field->setActive(true);
    play(3);
}

void FieldStage::play(double seconds, const std::function<void()>& eachFrame) {
    // Time passes in whole frames, rounded up: 0.02 seconds are two frames. The callback sees the
    // state after each of them.
    for (double time = 0; time < seconds; time += FRAME) {
        run(FRAME);
        if (eachFrame)
            eachFrame();
    }
}

display::Point FieldStage::onStage(Position place, double right, double up) const {
    // Half a cell leads to the middle of the stone. Place {2, 2} without an offset is 2.5 cells
    // from the left and 3.5 from the top, as y turns round on the screen.
    return field->localToGlobal({(place.x + 0.5 + right) * CellView::SIZE, (5.5 - place.y - up) * CellView::SIZE});
}

void FieldStage::pressOn(Position place) {
    const auto point = onStage(place);
    press(point.x, point.y);
}

void FieldStage::dragTo(Position from, double right, double up) {
    const auto point = onStage(from, right, up);
    move(point.x, point.y);
}

void FieldStage::dragAndRelease(Position from, double right, double up) {
    pressOn(from);
    dragTo(from, right, up);
    const auto end = onStage(from, right, up);
    release(end.x, end.y);
}

void FieldStage::pointAt(std::string_view type, Position from, double right, double up) {
    // The event goes straight to the window, so the point has to be in the window's coordinates
    // and not in the stage's.
    const auto inWindow = display->toWindow(onStage(from, right, up));
    platform::PointerEvent event(type, inWindow.x, inWindow.y);
    event.isFinger = true;
    window->dispatchEvent(event);
}

void FieldStage::tapOn(Position place) {
    const auto point = onStage(place);
    tap(point.x, point.y);
}

} // namespace tests
