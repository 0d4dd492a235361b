#pragma once

#include "game/screens/rating/ChaosUserView.h"

#include <vector>

namespace game::screens {

/// The best of all, one below the other; a free place stands for those who are left out.
class ChaosUsersList : public toolkit::SmartDisplayObjectContainer {
public:
    static constexpr double ITEM_HEIGHT = 70;

    void showTop();
    /// The player's own; null when he is not among them.
    const std::shared_ptr<ChaosUserView>& playerView() const { return _playerView; }

    /// Puts the rows where they were when the player stood there, as far as the list reaches.
    void prepareAnimation(int oldPlace);
    /// Brings them to where they belong. Calls when they are there, also when nothing had to move.
    void startAnimation(platform::Callback<void()> completeHandler);

protected:
    ChaosUsersList() = default;

private:
    struct Row {
        std::shared_ptr<ChaosUserView> view;
        double y;
    };

    const Row* findRow(int place) const;
    int startPlace(int oldPlace) const;

    std::vector<Row> _rows;
    std::shared_ptr<ChaosUserView> _playerView;
};

} // namespace game::screens
