#pragma once

#include "game/screens/tournament/PlaceView.h"
#include "game/screens/tournament/TitledList.h"

namespace game::screens {

/// All who take part, the best first. It follows the player to his place, unless he looks at others.
class PlacesList : public TitledList {
public:
    void show(const std::vector<PlaceView::Entry>& entries);

protected:
    explicit PlacesList(std::string scoreIconKey, std::string titleKey = {})
        : TitledList(PlaceView::WIDTH, std::move(titleKey)), _scoreIconKey(std::move(scoreIconKey)) {}

private:
    std::string _scoreIconKey;
    int _ownRow = -1;
};

} // namespace game::screens
