#pragma once

#include "game/ui/text/GameTextField.h"
#include "proto/rating.pb.h"
#include "toolkit/component/groups/SimpleGroup.h"

namespace game::screens {

/// One of the best: place and name on both sides of the ladder. The player's own stands out.
class ChaosUserView : public toolkit::SimpleGroup {
public:
    int position() const { return int(_user.position()); }

protected:
    ChaosUserView(proto::rating::UserRating user, bool isPlayer) : _user(std::move(user)), _isPlayer(isPlayer) {}
    void createChildren() override;
    void initInstance() override;

private:
    void addPlate(double placeWidth, double nickWidth);

    proto::rating::UserRating _user;
    bool _isPlayer;
};

} // namespace game::screens
