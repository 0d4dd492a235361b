#include "game/screens/tournament/PlacesList.h"

#include <algorithm>

namespace game::screens {

void PlacesList::show(const std::vector<PlaceView::Entry>& entries) {
    const bool isPlayerSeen = _ownRow < 0 || rows->childAt(_ownRow)->visible(); // The list hides what is scrolled away.
    rows->showRecords<PlaceView>(entries, &PlaceView::show, _scoreIconKey);
    const auto own = std::ranges::find_if(entries, &PlaceView::Entry::isPlayer);
    const int row = own == entries.end() ? -1 : int(own - entries.begin());
    if (std::exchange(_ownRow, row) != row && row >= 0 && isPlayerSeen)
        scrollToRow(row, PlaceView::HEIGHT);
}

} // namespace game::screens
