#pragma once

#include "game/combat/players/PlayerDeathAnimationView.h"
#include "game/ui/AnimatedAvatarView.h"

namespace game::combat {

/// The figure of a duelist. Its origin lies between the feet.
class PlayerAvatar : public toolkit::SmartDisplayObjectContainer {
public:
    void setAvatar(int avatarId);
    void playCastAnimation() { _figure->playAnimationState(ui::AnimatedAvatarView::STATE_CAST); }
    void playDamageAnimation() { _figure->playAnimationState(ui::AnimatedAvatarView::STATE_DAMAGE); }
    /// The figure blows away. With nothing shown the callback comes inside this call.
    void disappearAvatar(platform::Callback<void()> completeHandler);

protected:
    PlayerAvatar() = default;
    void initInstance() override;
    void createChildren() override;
    void destroy() override;

private:
    int _avatarId = 0;
    std::shared_ptr<ui::AnimatedAvatarView> _figure;
    std::shared_ptr<PlayerDeathAnimationView> _deathAnimation;
};

} // namespace game::combat
