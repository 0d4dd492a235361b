#pragma once

#include "game/animation/AnimationManager.h"
#include "toolkit/component/SmartImage.h"
#include "toolkit/display/SmartDisplayObjectContainer.h"

namespace proto::main::dictionaryData {
class Avatar;
}

namespace game::ui {

/// An avatar as it stands there: its animation, or its picture when it has none. Our origin lies between its feet, and
/// for layouts we have no size.
class AnimatedAvatarView : public toolkit::SmartDisplayObjectContainer {
public:
    using AvatarPtr = std::shared_ptr<const proto::main::dictionaryData::Avatar>;

    // The box that every avatar fills.
    static constexpr int AVATAR_WIDTH = 460;
    static constexpr int AVATAR_HEIGHT = 540;

    static constexpr const char* STATE_IDLE = "idle";
    static constexpr const char* STATE_DAMAGE = "hit";
    static constexpr const char* STATE_CAST = "cast";

    void setAvatar(AvatarPtr avatar);
    const AvatarPtr& avatar() const { return _avatar; }

    /// Once, then it rests again. Pictures don't move.
    void playAnimationState(const std::string& state);

    /// What the figure covers, with room for what an animation swings around; empty while nothing is shown.
    display::Rectangle localBounds() const;
    /// Back to the origin, in full size and full colour.
    void reset();

protected:
    AnimatedAvatarView() = default;
    void initInstance() override;
    void destroy() override;
    void handleChildSizeChanged() override;

private:
    void clear();
    void applyAnimation(const animation::AnimationPtr& animation);
    void rest();
    void addPicture();

    AvatarPtr _avatar;
    std::shared_ptr<toolkit::SmartImage> _image;
    animation::AnimationPtr _animation;
};

} // namespace game::ui
