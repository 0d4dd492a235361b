#include "game/screens/rating/ChaosUsersList.h"

#include "display/Tween.h"
#include "game/managers/RatingManager.h"
#include "game/managers/UserManager.h"
#include "game/screens/rating/LadderLayers.h"

#include <algorithm>

namespace game::screens {

using display::FrameClock;
using managers::RatingManager;
using Sizes = LadderSizes;

namespace {

constexpr double DELAY = 0.5;
constexpr double DURATION = 1;
constexpr double DESCRIPTION_HEIGHT = 200;

} // namespace

void ChaosUsersList::showTop() {
    removeAllChildren(true);
    _rows.clear();
    _playerView = nullptr;
    int slot = 0;
    for (const auto& user : RatingManager::getInstance().top()) {
        if (!_rows.empty() && _rows.back().view->position() + 1 != int(user.position()))
            ++slot;
        const bool isPlayer = user.user_id() == managers::UserManager::getInstance().userId();
        const auto view = add<ChaosUserView>(user, isPlayer);
        _rows.push_back({view, slot++ * ITEM_HEIGHT});
        view->setY(_rows.back().y);
        if (isPlayer)
            _playerView = view;
    }
    if (_rows.empty()) {
        const auto text =
            add<ui::GameTextField>(ui::BitmapTextFormats::MEDIUM_36_WHITE, "rating.chaos_top_description");
        text->setPosition(Sizes::CENTER + 60, (DESCRIPTION_HEIGHT - text->height()) / 2);
        text->onLayer(LadderLayers::NUMBERS);
    }
    setSize(Sizes::WIDTH, _rows.empty() ? DESCRIPTION_HEIGHT : slot * ITEM_HEIGHT);
}

const ChaosUsersList::Row* ChaosUsersList::findRow(int place) const {
    const auto found = std::ranges::find_if(_rows, [place](const Row& row) { return row.view->position() == place; });
    return found == _rows.end() ? nullptr : &*found;
}

/// The old place, or the last one toward it that is listed without a gap.
int ChaosUsersList::startPlace(int oldPlace) const {
    int place = _playerView->position();
    const int step = place < oldPlace ? 1 : -1;
    while (place != oldPlace && findRow(place + step))
        place += step;
    return place;
}

void ChaosUsersList::prepareAnimation(int oldPlace) {
    const int place = _playerView->position();
    const int start = startPlace(oldPlace);
    for (const auto& row : _rows) {
        const int each = row.view->position();
        if (each > place && each <= start)
            row.view->setY(row.y - ITEM_HEIGHT); // Who has been overtaken.
        else if (each < place && each >= start)
            row.view->setY(row.y + ITEM_HEIGHT);
    }
    _playerView->setY(findRow(start)->y);
}

void ChaosUsersList::startAnimation(platform::Callback<void()> completeHandler) {
    for (const auto& row : _rows)
        if (row.view->y() != row.y)
            FrameClock::game()
                .tween(row.view, DURATION, display::TransitionFunctions::quadInOut)
                .moveTo(row.view->x(), row.y)
                .delay(DELAY);
    FrameClock::game().delayCall(std::move(completeHandler), DELAY + DURATION);
}

} // namespace game::screens
