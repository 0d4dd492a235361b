#include "game/screens/tournament/PlacesList.h"

#include <algorithm>

namespace game::screens {

void PlacesList::show(const std::vector<PlaceView::Entry>& entries) {
    showRows<PlaceView>(
        int(entries.size()), [&](PlaceView& row, int i) { row.show(entries[size_t(i)]); }, _scoreIconKey);
    const auto own = std::ranges::find_if(entries, &PlaceView::Entry::isPlayer);
    const int row = own == entries.end() ? -1 : int(own - entries.begin());
    const int former = std::exchange(_ownRow, row);
    if (row >= 0 && row != former && (former < 0 || isRowSeen(former, PlaceView::HEIGHT)))
        scrollToRow(row, PlaceView::HEIGHT);
}

} // namespace game::screens
