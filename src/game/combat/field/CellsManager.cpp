/*
 * Keeps the shown stones in a matrix indexed column first, and keeps the position each stone holds
 * in step with its slot. Stones are looked up through that position, so slot and position have to
 * change together. Marks for a swap or spell and marks for the hint are two lists of weak pointers
 * to the same stones, and clearing one list consults the other.
 */
#include "game/combat/field/CellsManager.h"

#include "corelib/Logger.h"
#include "game/combat/model/CombatManager.h"

#include <algorithm>

namespace game::combat {

std::vector<std::shared_ptr<CellView>> CellsManager::init(const FieldModel& model) {
    _cellsMatrix = {};
    // A cell id of 0 is an empty place and leaves its slot null.
    for (int y = 0; y < FieldModel::NUM_LINES; ++y)
        for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x)
            if (const int cellId = model.cellId({x, y}))
                createCellView(cellId, {x, y});
    logCellsMatrix("after start");
    return getCellViews();
}

std::shared_ptr<CellView> CellsManager::getCellView(Position place) const {
    return FieldModel::contains(place) ? _cellsMatrix[size_t(place.x)][size_t(place.y)] : nullptr;
}

std::vector<std::shared_ptr<CellView>> CellsManager::getCellViews() const {
    std::vector<std::shared_ptr<CellView>> cells;
    for (const auto& column : _cellsMatrix)
        for (const auto& cell : column)
            if (cell)
                cells.push_back(cell);
    return cells;
}

// The place must lie on the field, since slot does not check it. A stone already there is
// replaced.
std::shared_ptr<CellView> CellsManager::createCellView(int cellId, Position place) {
    return slot(place) = platform::create<CellView>(cellId, place);
}

// The matrix drops its reference here, so a caller who still needs the stone must hold one of his
// own.
void CellsManager::freeCellView(const CellView& cell) {
    slot(cell.position()) = nullptr;
}

void CellsManager::exchange(CellView& one, CellView& other) {
    // The slots go first, while both positions still tell where the stones stand.
    std::swap(slot(one.position()), slot(other.position()));
    const Position place = one.position();
    one.takePosition(other.position());
    other.takePosition(place);
}

void CellsManager::updateCellPositionsAfterPop() {
    for (auto& column : _cellsMatrix) {
        // Stones move towards y = 0 and keep their order: a column of 5, -, 7, -, 2, 3 becomes 5,
        // 7, 2, 3, -, -.
        std::stable_partition(column.begin(), column.end(), [](const auto& cell) { return cell != nullptr; });
        for (int y = 0; y < FieldModel::NUM_LINES; ++y)
            if (const auto& cell = column[size_t(y)])
                cell->takePosition({int(&column - _cellsMatrix.data()), y});
    }
}

CellMatches CellsManager::matches() const {
    return CellMatches([this](Position place) {
        const auto cell = getCellView(place);
        return cell ? cell->cellId() : 0;
    });
}

void CellsManager::setCellsEnabled(bool areEnabled) {
    for (const auto& cell : getCellViews())
        cell->setTouchable(areEnabled);
}

void CellsManager::mark(Marks& marks, Position place) {
    const auto cell = getCellView(place);
    if (!cell)
        return;
    // Held weakly, so a mark does not keep a stone alive once the matrix has let it go.
    marks.push_back(cell);
    cell->setCanAction(true);
}

/// A stone that others have marked too stays marked.
void CellsManager::clear(Marks& marks, const Marks& others) {
    for (const auto& marked : std::exchange(marks, {}))
        if (const auto cell = marked.lock())
            cell->setCanAction(
                std::any_of(others.begin(), others.end(), [&](const auto& other) { return other.lock() == cell; }));
}

bool CellsManager::exciteSwap(const CellView& one, const CellView& other) {
    clearExcitation();
    for (const Position place : matches().findForSwap(one.position(), other.position()))
        mark(_excitedCells, place);
    return !_excitedCells.empty();
}

bool CellsManager::exciteTemplate(Position aimedAt, const std::vector<Position>& offsets) {
    clearExcitation();
    // Offsets may lead beyond the field, where mark does nothing: aimed at {0, 2}, the offset {-1,
    // 0} gives {-1, 2} and is passed over.
    for (const Position offset : offsets)
        mark(_excitedCells, {aimedAt.x + offset.x, aimedAt.y + offset.y});
    return !_excitedCells.empty();
}

void CellsManager::clearExcitation() {
    clear(_excitedCells, _excitedCellsForHint);
}

void CellsManager::exciteHint(const std::vector<Position>& places) {
    clearHintExcitation();
    for (const Position place : places)
        mark(_excitedCellsForHint, place);
}

void CellsManager::clearHintExcitation() {
    clear(_excitedCellsForHint, _excitedCells);
}

void CellsManager::logCellsMatrix(const char* label) const {
    if (!CombatManager::getInstance().debugFieldMatrix())
        return;
    // 15 is the width of a row of six one-digit ids: 2 for the left edge, 6 * 2 for the stones, 1
    // for the right edge.
    const std::string rule = "\n" + std::string(15, '-');
    std::string text = label + rule;
    for (int y = 0; y < FieldModel::NUM_LINES; ++y) {
        text += "\n| ";
        for (int x = 0; x < FieldModel::NUM_COLUMNS; ++x) {
            const auto cell = getCellView({x, y});
            text += (cell ? std::to_string(cell->cellId()) : "-") + " ";
        }
        text += "|";
    }
    corelib::Logger::logInfo(this, text + rule);
}

} // namespace game::combat
