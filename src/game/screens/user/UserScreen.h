#pragma once

#include "game/screens/BaseScreen.h"
#include "game/ui/AnimatedAvatarView.h"

namespace game::screens {

/// The player's figure, and from here into the arena.
class UserScreen : public BaseScreen {
public:
    void prepareForShow() override;

protected:
    UserScreen();
    void createChildren() override;

private:
    static constexpr double AVATAR_SCALE = 1.5;

    std::shared_ptr<ui::AnimatedAvatarView> _avatarView;
};

} // namespace game::screens
