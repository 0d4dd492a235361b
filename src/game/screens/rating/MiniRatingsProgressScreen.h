#pragma once

#include "game/screens/rating/MiniRatingsNotice.h"
#include "game/screens/tournament/PlaceView.h"

namespace game::screens {

/// After a duel: where the player stands in the race now, and who is near him.
class MiniRatingsProgressScreen : public MiniRatingsNotice {
public:
    static constexpr const char* NAME = ScreenNames::MINI_RATINGS_PROGRESS;

protected:
    MiniRatingsProgressScreen() = default;
    void initInstance() override;
    void addContent(toolkit::VerticalGroup& column) override;

private:
    void handleMiniRatings();
    void showPlaces();
    void addPlace(int index);
    void updateTime();
    void updateNick();

    std::shared_ptr<toolkit::VerticalGroup> _places;
    std::shared_ptr<PlaceView> _playerView;
    std::shared_ptr<ui::GameTextField> _time;
};

} // namespace game::screens
