#pragma once

#include "game/screens/user/runes/AvatarsList.h"

namespace game::screens {

/// All avatars that can take a pet along, with theirs and with those that would fit.
class PetsAvatarsList : public AvatarsList {
public:
    /// False: it stays as it is while a pet changes its place.
    void setAutoUpdate(bool isFollowing);

protected:
    PetsAvatarsList() : AvatarsList(934) {}
    void initInstance() override;
    std::shared_ptr<AvatarRow> createRow(int cultId) const override;
};

} // namespace game::screens
