#include "game/screens/tournament/PlacesList.h"

#include <algorithm>

namespace game::screens {

void PlacesList::show(const std::vector<PlaceView::Entry>& entries) {
    const bool isPlayerSeen = _ownRow < 0 || rows->childAt(_ownRow)->visible(); // The list hides what is scrolled away.
    showRows<PlaceView>(
        int(entries.size()), [&](PlaceView& row, int i) { row.show(entries[size_t(i)]); }, _scoreIconKey);
    const auto own = std::ranges::find_if(entries, &PlaceView::Entry::isPlayer);
    const int row = own == entries.end() ? -1 : int(own - entries.begin());
    if (std::exchange(_ownRow, row) != row && row >= 0 && isPlayerSeen)
        scrollToRow(row, PlaceView::HEIGHT);
}

} // namespace game::screens
