#pragma once

#include "game/ui/AnimatedAvatarView.h"

namespace game::combat {

/// The figure of a duellist. Its origin lies between the feet.
class PlayerAvatar : public toolkit::SmartDisplayObjectContainer {
public:
    void setAvatar(int avatarId);
    void playCastAnimation() { _figure->playAnimationState(ui::AnimatedAvatarView::STATE_CAST); }
    void playDamageAnimation() { _figure->playAnimationState(ui::AnimatedAvatarView::STATE_DAMAGE); }
    /// The figure turns grey and blows away. With nothing shown the callback comes inside this call.
    void disappearAvatar(platform::Callback<void()> completeHandler);

protected:
    PlayerAvatar() = default;
    void initInstance() override;
    void createChildren() override;

private:
    std::shared_ptr<ui::AnimatedAvatarView> _figure;
};

} // namespace game::combat
