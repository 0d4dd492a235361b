#pragma once

#include "game/ui/text/GameTextField.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// How far the player has climbed: a line from the ladder's foot, and his rating at its upper end.
class UserRatingProgress : public toolkit::SimpleGroup {
public:
    void setRating(int rating) { _rating->setText(std::to_string(rating)); }

protected:
    UserRatingProgress() = default;
    void createChildren() override;
    void initInstance() override;

private:
    std::shared_ptr<ui::GameTextField> _rating;
};

} // namespace game::screens
