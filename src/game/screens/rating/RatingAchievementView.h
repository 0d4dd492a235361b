#pragma once

#include "game/ui/GameImage.h"
#include "game/ui/buttons/SmallGreenButton.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace proto::main::dictionaryData {
class RatingAchievement;
}

namespace game::screens {

/// A rating that brings something: its mark on the ladder, and beside it what is given to who has reached it.
class RatingAchievementView : public toolkit::HorizontalGroup {
public:
    using Achievement = std::shared_ptr<const proto::main::dictionaryData::RatingAchievement>;
    static constexpr double HEIGHT = 120;
    static constexpr double MARKER_SIZE = 60; ///< At its left end; the middle of it belongs on the ladder.

    void showCurrentState(int userRating);

protected:
    explicit RatingAchievementView(Achievement achievement);
    void createChildren() override;
    void initInstance() override;

private:
    void addRewards();
    void showButton();
    void showTaken();
    /// Plates in the same state are alike wide, unless their rewards need more.
    void settleWidth(double usualWidth, double endWidth = 0);
    void takeRewards(platform::Event& event);
    void handleTaken();

    Achievement _achievement;
    std::string _takenText; ///< Of the last reward.
    std::shared_ptr<ui::GameImage> _marker;
    std::shared_ptr<toolkit::SimpleGroup> _plate;
    std::shared_ptr<toolkit::HorizontalGroup> _rewards;
    std::shared_ptr<ui::SmallGreenTextButton> _button;
};

} // namespace game::screens
