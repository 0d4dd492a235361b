#pragma once

#include "game/ui/RecordImage.h"
#include "game/ui/rewards/RewardEntry.h"
#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/HorizontalGroup.h"

namespace game::screens {

/// What has come out of a chest, in words.
class ChestItemInfo : public toolkit::SimpleGroup {
public:
    static constexpr double WIDTH = 832;

    void showReward(const ui::RewardEntry& reward);

protected:
    ChestItemInfo() = default;
    void createChildren() override;
    void initInstance() override;

private:
    std::shared_ptr<ui::GameTextField> _title;
    std::shared_ptr<toolkit::HorizontalGroup> _qualityRow;
    std::shared_ptr<ui::RecordImage> _qualityIcon;
    std::shared_ptr<ui::GameTextField> _qualityName;
    std::shared_ptr<ui::GameTextField> _description;
};

} // namespace game::screens
