#pragma once

#include "game/combat/field/CellView.h"
#include "game/combat/model/CellMatches.h"

#include <array>
#include <optional>
#include <vector>

namespace game::combat {

/// Which stone stands where on the shown field, and which of them are marked. The field moves them and owns them.
class CellsManager : public platform::Object {
public:
    /// All stones of a field, new and not yet placed in any layer. Empty places get none.
    std::vector<std::shared_ptr<CellView>> init(const FieldModel& model);

    /// Null for an empty place and beyond the field.
    std::shared_ptr<CellView> getCellView(Position place) const;
    std::vector<std::shared_ptr<CellView>> getCellViews() const;
    std::shared_ptr<CellView> createCellView(int cellId, Position place);
    /// It stands nowhere any more.
    void freeCellView(const CellView& cell);
    void exchange(CellView& one, CellView& other);
    /// Stones above gaps get the places below them; what moves is the field's to show.
    void updateCellPositionsAfterPop();

    /// What swaps would match as the stones stand now.
    CellMatches matches() const;

    /// For steps of the tutorial that allow only some.
    void setCellsEnabled(bool areEnabled);

    // Marks: what a swap or a spell would take, and what the hint shows. A stone may have both.
    /// True when the swap would match.
    bool exciteSwap(const CellView& one, const CellView& other);
    /// True when the spell would take at least one stone. Offsets are seen from the cell that is aimed at.
    bool exciteTemplate(Position aimedAt, const std::vector<Position>& offsets);
    void clearExcitation();
    void exciteHint(const std::vector<Position>& places);
    void clearHintExcitation();

    /// What the log shows of the field; only if the developer asked for it.
    void logCellsMatrix(const char* label) const;

protected:
    CellsManager() = default;

private:
    using Marks = std::vector<std::weak_ptr<CellView>>;

    void mark(Marks& marks, Position place);
    static void clear(Marks& marks, const Marks& others);
    std::shared_ptr<CellView>& slot(Position place) { return _cellsMatrix[size_t(place.x)][size_t(place.y)]; }

    std::array<std::array<std::shared_ptr<CellView>, FieldModel::NUM_LINES>, FieldModel::NUM_COLUMNS> _cellsMatrix;
    Marks _excitedCells;
    Marks _excitedCellsForHint;
};

} // namespace game::combat
