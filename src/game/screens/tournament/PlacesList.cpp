#include "game/screens/tournament/PlacesList.h"

#include <algorithm>

namespace game::screens {

void PlacesList::show(const std::vector<PlaceView::Entry>& entries) {
    showRows<PlaceView>(
        int(entries.size()), [&](PlaceView& row, int i) { row.show(entries[size_t(i)]); }, _scoreIconKey);
    const auto own = std::ranges::find_if(entries, &PlaceView::Entry::isPlayer);
    if (own != entries.end() && !std::exchange(_isPlayerShown, true))
        scrollToRow(int(own - entries.begin()), PlaceView::HEIGHT);
}

} // namespace game::screens
